using System.Collections;
using System.Collections.ObjectModel;
using System.Runtime.CompilerServices;
using System.Text;

namespace Quenza.Core.Util;

/// <content>Formats collections as text and queries sequences.</content>
public static partial class CollectionsUtil
{
    /// <summary>Formats a dictionary on one line for logs, for example "{ a = 1, b = [ x ] }".</summary>
    public static string GetContentsAsString(IDictionary dict)
    {
        var text = new StringBuilder();
        AppendValue(text, dict);
        return text.ToString();
    }

    /// <summary>Formats a sequence on one line for logs, for example "[ 1, x ]".</summary>
    public static string GetCollectionAsString(IEnumerable collection)
    {
        var text = new StringBuilder();
        AppendValue(text, collection);
        return text.ToString();
    }

    /// <summary>Returns a read-only view, which reflects later changes to the dictionary.</summary>
    public static ReadOnlyDictionary<TKey, TValue> AsReadOnly<TKey, TValue>(IDictionary<TKey, TValue> dictionary)
        where TKey : notnull => new(dictionary);

    public static int CountElements<T>(IEnumerable<T>? enumerable) => enumerable?.Count() ?? 0;

    public static bool IsEmpty<T>(IEnumerable<T>? enumerable) => enumerable?.Any() != true;

    public static T[] ToArrayNoLinq<T>(IEnumerable<T> source) => [.. source ?? throw new ArgumentNullException(nameof(source))];

    public static Dictionary<TKey, TResultValue> MapValues<TKey, TSourceValue, TResultValue>(
        IDictionary<TKey, TSourceValue> source, Func<TSourceValue, TResultValue> lambda, IEqualityComparer<TKey>? comparer)
        where TKey : notnull
    {
        ArgumentNullException.ThrowIfNull(source);
        ArgumentNullException.ThrowIfNull(lambda);
        var mapped = new Dictionary<TKey, TResultValue>(source.Count, comparer);
        foreach (var (key, value) in source)
        {
            mapped[key] = lambda(value);
        }

        return mapped;
    }

    /// <summary>Returns the smallest element, or the first of several equal ones.</summary>
    public static Option<T> MinNoLinq<T>(IEnumerable<T> source, Comparison<T> comparison)
    {
        ArgumentNullException.ThrowIfNull(source);
        ArgumentNullException.ThrowIfNull(comparison);
        var smallest = Option<T>.None();
        foreach (var element in source)
        {
            if (smallest.IsEmpty || comparison(element, smallest.Value) < 0)
            {
                smallest = Option<T>.Some(element);
            }
        }

        return smallest;
    }

    /// <summary>
    /// Returns a range of elements. If the sequence is too short, a <see cref="List{T}"/> causes an exception, and any other sequence
    /// returns only the elements that exist.
    /// </summary>
    public static IEnumerable<T> GetRange<T>(IEnumerable<T> enumerable, int index, int count)
    {
        if (enumerable is List<T> list)
        {
            return list.GetRange(index, count);
        }

        // The end is a long because index + count may exceed the range of int.
        var end = (long)index + count;
        return [.. enumerable.Where((_, position) => position >= index && position < end)];
    }

    /// <summary>Returns a sequence with a single element.</summary>
    public static IEnumerable<T> Yield<T>(T value)
    {
        yield return value;
    }

    public static bool SameContents<TKey, TValue>(IDictionary<TKey, TValue>? dict1, IDictionary<TKey, TValue>? dict2)
    {
        if (dict1 == null || dict2 == null)
        {
            return dict1 == dict2;
        }

        if (dict1.Count != dict2.Count)
        {
            return false;
        }

        return dict1.All(entry => dict2.TryGetValue(entry.Key, out var otherValue) && Equals(entry.Value, otherValue));
    }

    public static bool SequenceEqual<T>(IEnumerable<T> seq1, IEnumerable<T> seq2) => Enumerable.SequenceEqual(seq1, seq2);

    private static void AppendValue(StringBuilder text, object? value)
    {
        RuntimeHelpers.EnsureSufficientExecutionStack();
        switch (value)
        {
            case null:
                text.Append("null");
                break;
            case string str:
                text.Append(str);
                break;
            case IDictionary dictionary:
                AppendEntries(text, dictionary);
                break;
            case IEnumerable sequence:
                AppendElements(text, sequence);
                break;
            default:
                text.Append(StringUtil.ToStringInvariant(value));
                break;
        }
    }

    private static void AppendEntries(StringBuilder text, IDictionary dictionary)
    {
        text.Append("{ ");
        var separator = "";
        foreach (DictionaryEntry entry in dictionary)
        {
            text.Append(separator).Append(StringUtil.ToStringInvariant(entry.Key)).Append(" = ");
            AppendValue(text, entry.Value);
            separator = ", ";
        }

        text.Append(" }");
    }

    private static void AppendElements(StringBuilder text, IEnumerable sequence)
    {
        text.Append("[ ");
        var separator = "";
        foreach (var element in sequence)
        {
            text.Append(separator);
            AppendValue(text, element);
            separator = ", ";
        }

        text.Append(" ]");
    }
}
