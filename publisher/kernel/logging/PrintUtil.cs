/*
 * Turns a value into log text by recursive descent over one shared StringBuilder. AppendValue
 * picks the format by runtime type, and the collection writers call it again for each element.
 * Collections and other objects pass through AppendSafely, which adds a ParentChain link and turns
 * a failure into a marker at that spot only. The CollectionToString overloads skip the type choice
 * and enter AppendSafely directly.
 */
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

    /// <summary>
    /// The outermost value has depth 1. Objects such as numbers also take a level, so an int inside
    /// 32 nested lists has depth 33 and becomes the error marker, while a string or null there is
    /// still printed.
    /// </summary>
    private const int MaxDepth = 32;

    /// <summary>The text length, in characters, after which the remaining elements of a collection are omitted.</summary>
    private const int MaxCollectionLength = 1 << 15;

    private const string Ellipsis = "...";

    public static string ConvertToString(object? obj)
    {
        if (obj is string text)
        {
            return text;
        }

        var builder = new StringBuilder();
        AppendValue(builder, obj, parents: null);
        return builder.ToString();
    }

    public static string CollectionToStringNonGeneric(IEnumerable? sequence) => ConvertCollection(sequence, AppendSequence);

    public static string CollectionToStringNonGeneric(IDictionary? dictionary) => ConvertCollection(dictionary, AppendDictionary);

    public static string CollectionToString<T>(IEnumerable<T>? sequence) => ConvertCollection(sequence, AppendSequence);

    /// <summary>
    /// Select is lazy, so the dictionary is enumerated inside AppendSafely's try block. The chain
    /// holds the dictionary itself rather than the Select wrapper, so a dictionary that contains
    /// itself is detected.
    /// </summary>
    public static string CollectionToString<TKey, TValue>(IDictionary<TKey, TValue>? dictionary) =>
        ConvertCollection(dictionary, static (text, entries, path) =>
            AppendEntries(text, entries.Select(static entry => ((object?)entry.Key, (object?)entry.Value)), path));

    private static string ConvertCollection<T>(T? collection, Action<StringBuilder, T, ParentChain> append)
        where T : class
    {
        if (collection == null)
        {
            return NullResult;
        }

        var builder = new StringBuilder();
        AppendSafely(builder, collection, parents: null, append);
        return builder.ToString();
    }

    private static void AppendValue(StringBuilder text, object? value, ParentChain? parents)
    {
        switch (value)
        {
            case null:
                text.Append(NullResult);
                break;
            case string str:
                text.Append(str);
                break;
            // Must stay before the IEnumerable case, because an IDictionary is also enumerable and
            // would print as a plain sequence. Strings come earlier for the same reason.
            case IDictionary dictionary:
                AppendSafely(text, dictionary, parents, AppendDictionary);
                break;
            case IEnumerable sequence:
                AppendSafely(text, sequence, parents, AppendSequence);
                break;
            default:
                AppendSafely(
                    text, value, parents, static (output, other, _) => output.Append(Convert.ToString(other, CultureInfo.InvariantCulture)));
                break;
        }
    }

    /// <summary>Appends a value. If the value throws, contains itself or is nested too deeply, appends only an error marker.</summary>
    private static void AppendSafely<T>(StringBuilder text, T value, ParentChain? parents, Action<StringBuilder, T, ParentChain> append)
        where T : class
    {
        var originalLength = text.Length;
        var chain = new ParentChain(value, parents);
        try
        {
            // Compares only with enclosing values, so one object may appear twice side by side.
            // With no parents the lookup yields null, which passes.
            if (chain.Depth <= MaxDepth && parents?.Contains(value) != true)
            {
                append(text, value, chain);
                return;
            }
        }
        catch (Exception)
        {
            // Drops the partial output of the failed value but keeps what came before it. A list
            // of 1 and a throwing object gives "[ { 1 } { (exceptionThrown) } ]".
            text.Length = originalLength;
        }

        text.Append(Exception);
    }

    private static void AppendSequence(StringBuilder text, IEnumerable sequence, ParentChain parents)
    {
        text.Append("[ ");
        foreach (var element in sequence)
        {
            // Measures the whole shared builder, including text of the enclosing collections. The
            // check runs before an element is written, so one long element can still exceed the
            // limit.
            if (text.Length > MaxCollectionLength)
            {
                text.Append(Ellipsis);
                break;
            }

            text.Append("{ ");
            AppendValue(text, element, parents);
            text.Append(" } ");
        }

        text.Append(']');
    }

    private static void AppendDictionary(StringBuilder text, IDictionary dictionary, ParentChain parents) =>
        AppendEntries(text, GetEntries(dictionary), parents);

    private static IEnumerable<(object? Key, object? Value)> GetEntries(IDictionary dictionary)
    {
        foreach (DictionaryEntry entry in dictionary)
        {
            yield return (entry.Key, entry.Value);
        }
    }

    private static void AppendEntries(StringBuilder text, IEnumerable<(object? Key, object? Value)> entries, ParentChain parents)
    {
        text.Append("[ ");
        // Stays empty until the first entry is written, so a=1 and b=2 give "[ { a=1 }, { b=2 }
        // ]". No entries give the text of EmptyDictionary.
        var separator = "";
        foreach (var (key, value) in entries)
        {
            if (text.Length > MaxCollectionLength)
            {
                text.Append(Ellipsis);
                break;
            }

            text.Append(separator).Append("{ ");
            AppendValue(text, key, parents);
            text.Append('=');
            AppendValue(text, value, parents);
            text.Append(" }");
            separator = ", ";
        }

        text.Append(" ]");
    }

    /// <summary>The collections that contain the current value, from innermost to outermost.</summary>
    private sealed class ParentChain(object value, ParentChain? parent)
    {
        public int Depth { get; } = parent == null ? 1 : parent.Depth + 1;

        public bool Contains(object item) => ReferenceEquals(value, item) || parent?.Contains(item) == true;
    }
}
