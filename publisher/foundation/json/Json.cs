using System.Collections;
using System.Globalization;
using System.Runtime.CompilerServices;
using System.Text;
using Quenza.Core.Util;

namespace Quenza.Core.JsonUtil;

/// <summary>
/// Turns trees of maps, lists, texts, numbers, flags and nothing into JSON and back. The text is pure ASCII and keeps the order of members.
/// </summary>
public static class Json
{
    /// <summary>The JSON of a value; one of an unknown type becomes its text.</summary>
    /// <param name="indented">With line breaks and tabs, for people.</param>
    public static string Serialize(object? value, bool indented = false)
    {
        var text = new StringBuilder();
        Write(new AsciiWriter(new StringWriter(text, CultureInfo.InvariantCulture), indented), value);
        return text.ToString();
    }

    /// <summary>
    /// Reads one value: objects as ordered maps (the last of repeated keys counts), arrays as lists, whole numbers as 64-bit integers
    /// and all others as doubles. Nothing when the text is malformed or nested too deeply.
    /// </summary>
    public static object? Deserialize(string? text) => text != null && new JsonParser(text).TryParse(out var value) ? value : null;

    private static void Write(JsonWriter json, object? value)
    {
        RuntimeHelpers.EnsureSufficientExecutionStack();
        switch (value)
        {
            case null:
                json.WriteNull();
                break;
            case string text:
                json.Write(Mend(text));
                break;
            case bool flag:
                json.Write(flag);
                break;
            case int or long or short or byte or sbyte or ushort or uint:
                json.Write(ConvertInvariant.ToInt64(value));
                break;
            case double or float when !double.IsFinite(ConvertInvariant.ToDouble(value)):
                json.WriteNull();
                break;
            case double number:
                json.Write(number);
                break;
            case float number:
                json.Write(number);
                break;
            case ulong or decimal:
                json.WriteSerialized(ConvertInvariant.ToString(value));
                break;
            case IDictionary dictionary:
                WriteObject(json, dictionary);
                break;
            case IEnumerable sequence:
                WriteArray(json, sequence);
                break;
            default:
                json.Write(ConvertInvariant.ToString(value));
                break;
        }
    }

    /// <summary>Half a character, as a name that was cut may hold, would make all unreadable that is sent with it.</summary>
    private static string Mend(string text) =>
        text.AsSpan().ContainsAnyInRange('\ud800', '\udfff') ? Encoding.UTF8.GetString(Encoding.UTF8.GetBytes(text)) : text;

    private static void WriteObject(JsonWriter json, IDictionary dictionary)
    {
        json.ObjectBegin(dictionary.Count);
        foreach (DictionaryEntry entry in dictionary)
        {
            json.ObjectKey(Mend(ConvertInvariant.ToString(entry.Key)));
            Write(json, entry.Value);
        }

        json.ObjectEnd();
    }

    private static void WriteArray(JsonWriter json, IEnumerable sequence)
    {
        json.ArrayBegin();
        foreach (var element in sequence)
        {
            Write(json, element);
        }

        json.ArrayEnd();
    }

    /// <summary>Escapes everything that is not plain ASCII.</summary>
    private sealed class AsciiWriter(TextWriter writer, bool prettyPrint) : JsonWriter(writer, prettyPrint)
    {
        protected override int FindEscaped(ReadOnlySpan<char> text)
        {
            var outside = text.IndexOfAnyExceptInRange(' ', '~');
            var quoted = (outside < 0 ? text : text[..outside]).IndexOfAny('"', '\\');
            return quoted >= 0 ? quoted : outside;
        }

        protected override void WriteEscaped(TextWriter sink, char c)
        {
            if (ShortEscapeOf(c) != null)
            {
                base.WriteEscaped(sink, c);
            }
            else
            {
                sink.Write(string.Create(CultureInfo.InvariantCulture, $"\\u{(int)c:x4}"));
            }
        }
    }
}

/// <summary>A tree that becomes readable JSON only when somebody asks for its text, as an argument of a log line may never do.</summary>
public readonly struct JsonToStringWrapper(IDictionary<string, object?> json)
{
    private readonly IDictionary<string, object?> _json = json;

    public override string ToString() => Json.Serialize(_json, true);
}
