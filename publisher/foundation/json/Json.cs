using System.Collections;
using System.Globalization;
using System.Runtime.CompilerServices;
using System.Text;
using Quenza.Core.Util;

namespace Quenza.Core.JsonUtil;

/// <summary>Converts dictionaries, lists, strings, numbers, booleans and null to JSON and back.</summary>
/// <remarks>The JSON contains only ASCII characters and keeps the order of members.</remarks>
public static class Json
{
    /// <summary>Converts a value to JSON. Values of unsupported types are written as strings.</summary>
    /// <param name="indented">Whether to add line breaks and tabs.</param>
    public static string Serialize(object? value, bool indented = false)
    {
        var text = new StringBuilder();
        Write(new AsciiWriter(new StringWriter(text, CultureInfo.InvariantCulture), indented), value);
        return text.ToString();
    }

    /// <summary>Parses a JSON value. Returns null if the text is malformed or nested too deeply.</summary>
    /// <remarks>
    /// Objects become dictionaries, and arrays become lists. Numbers without a fraction or exponent become <see cref="long"/> values if
    /// they are in range, and all other numbers become <see cref="double"/> values. If a key occurs several times, its last value is used.
    /// </remarks>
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
                json.Write(ReplaceUnpairedSurrogates(text));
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

    /// <summary>Replaces unpaired surrogates, which truncated names may contain. They would make the whole request unreadable.</summary>
    private static string ReplaceUnpairedSurrogates(string text)
    {
        var hasSurrogates = text.AsSpan().ContainsAnyInRange('\ud800', '\udfff');
        return hasSurrogates ? Encoding.UTF8.GetString(Encoding.UTF8.GetBytes(text)) : text;
    }

    private static void WriteObject(JsonWriter json, IDictionary dictionary)
    {
        json.ObjectBegin(dictionary.Count);
        foreach (DictionaryEntry entry in dictionary)
        {
            json.ObjectKey(ReplaceUnpairedSurrogates(ConvertInvariant.ToString(entry.Key)));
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

    /// <summary>Writes JSON that contains only ASCII characters.</summary>
    private sealed class AsciiWriter(TextWriter writer, bool prettyPrint) : JsonWriter(writer, prettyPrint)
    {
        protected override int IndexOfCharacterToEscape(ReadOnlySpan<char> text)
        {
            var nonPrintableIndex = text.IndexOfAnyExceptInRange(' ', '~');
            var printableText = nonPrintableIndex < 0 ? text : text[..nonPrintableIndex];
            var quoteOrBackslashIndex = printableText.IndexOfAny('"', '\\');
            return quoteOrBackslashIndex >= 0 ? quoteOrBackslashIndex : nonPrintableIndex;
        }

        protected override void WriteEscaped(TextWriter output, char c)
        {
            if (GetShortEscape(c) != null)
            {
                base.WriteEscaped(output, c);
                return;
            }

            output.Write(string.Create(CultureInfo.InvariantCulture, $"\\u{(int)c:x4}"));
        }
    }
}

/// <summary>
/// Converts a dictionary to indented JSON when <see cref="ToString"/> is called, so that disabled log messages cost nothing.
/// </summary>
public readonly struct JsonToStringWrapper(IDictionary<string, object?> json)
{
    private readonly IDictionary<string, object?> _json = json;

    public override string ToString() => Json.Serialize(_json, indented: true);
}
