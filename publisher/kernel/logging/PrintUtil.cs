using System.Collections;
using System.Globalization;
using System.Text;

namespace Quenza.Core.QLogger;

/// <summary>Converts any value to text for the log. Never throws, even if the value throws an exception.</summary>
public static class PrintUtil
{
    public const string NullResult = "(null)";
    public const string EmptyDictionary = "[  ]";
    public const string Exception = "(exceptionThrown)";

    private const int MaxDepth = 32;

    /// <summary>The length of the text, in characters, after which the remaining elements of a collection are left out.</summary>
    private const int MaxLength = 1 << 15;

    private const string More = "...";

    public static string ConvertToString(object? obj)
    {
        if (obj is string text)
        {
            return text;
        }

        var builder = new StringBuilder();
        Append(builder, obj, null);
        return builder.ToString();
    }

    public static string CollectionToStringNonGeneric(IEnumerable? sequence) => Render(sequence, AppendSequence);

    public static string CollectionToStringNonGeneric(IDictionary? dictionary) => Render(dictionary, AppendDictionary);

    public static string CollectionToString<T>(IEnumerable<T>? sequence) => Render(sequence, AppendSequence);

    public static string CollectionToString<TKey, TValue>(IDictionary<TKey, TValue>? dictionary) =>
        Render(dictionary, static (text, entries, path) =>
            AppendEntries(text, entries.Select(static entry => ((object?)entry.Key, (object?)entry.Value)), path));

    private static string Render<T>(T? collection, Action<StringBuilder, T, Path> append)
        where T : class
    {
        if (collection == null)
        {
            return NullResult;
        }

        var builder = new StringBuilder();
        Guarded(builder, collection, null, append);
        return builder.ToString();
    }

    private static void Append(StringBuilder text, object? value, Path? around)
    {
        switch (value)
        {
            case null:
                text.Append(NullResult);
                break;
            case string own:
                text.Append(own);
                break;
            case IDictionary dictionary:
                Guarded(text, dictionary, around, AppendDictionary);
                break;
            case IEnumerable sequence:
                Guarded(text, sequence, around, AppendSequence);
                break;
            default:
                Guarded(text, value, around, static (t, v, _) => t.Append(Convert.ToString(v, CultureInfo.InvariantCulture)));
                break;
        }
    }

    /// <summary>Appends a value. If the value throws, contains itself or is nested too deeply, appends only an error marker.</summary>
    private static void Guarded<T>(StringBuilder text, T value, Path? around, Action<StringBuilder, T, Path> append)
        where T : class
    {
        var start = text.Length;
        var path = new Path(value, around);
        try
        {
            if (path.Depth <= MaxDepth && around?.Contains(value) != true)
            {
                append(text, value, path);
                return;
            }
        }
        catch (Exception)
        {
            text.Length = start;
        }

        text.Append(Exception);
    }

    private static void AppendSequence(StringBuilder text, IEnumerable sequence, Path path)
    {
        text.Append("[ ");
        foreach (var element in sequence)
        {
            if (text.Length > MaxLength)
            {
                text.Append(More);
                break;
            }

            text.Append("{ ");
            Append(text, element, path);
            text.Append(" } ");
        }

        text.Append(']');
    }

    private static void AppendDictionary(StringBuilder text, IDictionary dictionary, Path path) =>
        AppendEntries(text, EntriesOf(dictionary), path);

    private static IEnumerable<(object? Key, object? Value)> EntriesOf(IDictionary dictionary)
    {
        foreach (DictionaryEntry entry in dictionary)
        {
            yield return (entry.Key, entry.Value);
        }
    }

    private static void AppendEntries(StringBuilder text, IEnumerable<(object? Key, object? Value)> entries, Path path)
    {
        text.Append("[ ");
        var separator = "";
        foreach (var (key, value) in entries)
        {
            if (text.Length > MaxLength)
            {
                text.Append(More);
                break;
            }

            text.Append(separator).Append("{ ");
            Append(text, key, path);
            text.Append('=');
            Append(text, value, path);
            text.Append(" }");
            separator = ", ";
        }

        text.Append(" ]");
    }

    /// <summary>The collections that contain the current value, from the innermost to the outermost.</summary>
    private sealed class Path(object value, Path? around)
    {
        public int Depth { get; } = around == null ? 1 : around.Depth + 1;

        public bool Contains(object other) => ReferenceEquals(value, other) || around?.Contains(other) == true;
    }
}
