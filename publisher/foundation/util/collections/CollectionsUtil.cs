using System.Diagnostics.CodeAnalysis;
using System.Runtime.CompilerServices;
using Quenza.Core.ErrorHandling;

namespace Quenza.Core.Util;

/// <summary>Reads loosely typed data, such as parsed JSON responses.</summary>
/// <remarks>
/// Methods whose name ends with "OrThrow" throw if an entry is missing or invalid; the others return a default value. A null key is logged
/// and never throws.
/// </remarks>
public static partial class CollectionsUtil
{
    private static readonly Dictionary<Type, Func<object?, object>> Conversions = new()
    {
        [typeof(int)] = static value => ConvertInvariant.ToInt32(value),
        [typeof(long)] = static value => ConvertInvariant.ToInt64(value),
        [typeof(bool)] = static value => ConvertInvariant.ToBoolean(value),
        [typeof(double)] = static value => ConvertInvariant.ToDouble(value),
        [typeof(float)] = static value => ConvertInvariant.ToSingle(value),
        [typeof(string)] = ConvertInvariant.ToString,
    };

    /// <summary>Copies a dictionary and all dictionaries and lists that it contains. Other values are shared with the original.</summary>
    public static Dictionary<string, object?> CloneDictionary(IDictionary<string, object?> dict)
    {
        RuntimeHelpers.EnsureSufficientExecutionStack();
        var copy = new Dictionary<string, object?>(dict.Count);
        foreach (var (key, value) in dict)
        {
            copy[key] = Clone(value);
        }

        return copy;
    }

    /// <summary>Copies a list and all dictionaries and lists that it contains. Other values are shared with the original.</summary>
    public static List<object?> CloneList(IList<object?> list)
    {
        RuntimeHelpers.EnsureSufficientExecutionStack();
        var copy = new List<object?>(list.Count);
        foreach (var value in list)
        {
            copy.Add(Clone(value));
        }

        return copy;
    }

    /// <summary>Calls an action for each entry whose value is a <typeparamref name="T"/> or can be converted to it.</summary>
    public static void SafeForEach<T>(IDictionary<string, object?> dict, Action<string, T> predicate)
    {
        if (!Preconditions.NotNull(predicate))
        {
            return;
        }

        foreach (var (key, value) in dict)
        {
            if (value != null && ConvertValue<T>(value, throwOnError: false, out var converted))
            {
                predicate(key, converted);
            }
        }
    }

    /// <summary>Calls an action for each entry whose value is not null.</summary>
    public static void SafeForEach<T>(IDictionary<string, T> dict, Action<string, T> predicate)
    {
        if (!Preconditions.NotNull(predicate))
        {
            return;
        }

        foreach (var (key, value) in dict)
        {
            if (value != null)
            {
                predicate(key, value);
            }
        }
    }

    /// <summary>Calls an action for each element that is a <typeparamref name="T"/> or can be converted to it.</summary>
    public static void SafeForEach<T>(IList<object?> list, Action<T> predicate)
    {
        if (!Preconditions.NotNull(predicate))
        {
            return;
        }

        foreach (var value in list)
        {
            if (value != null && ConvertValue<T>(value, throwOnError: false, out var converted))
            {
                predicate(converted);
            }
        }
    }

    /// <summary>Calls an action for each element that is not null.</summary>
    public static void SafeForEach<T>(IList<T> list, Action<T> predicate)
    {
        if (!Preconditions.NotNull(predicate))
        {
            return;
        }

        foreach (var value in list)
        {
            if (value != null)
            {
                predicate(value);
            }
        }
    }

    private static object? Clone(object? value) => value switch
    {
        IDictionary<string, object?> dictionary => CloneDictionary(dictionary),
        IList<object?> list => CloneList(list),
        _ => value,
    };

    /// <summary>
    /// Converts each element to <typeparamref name="T"/>, and omits the elements for which <see cref="ConvertValue{T}"/> returns false.
    /// </summary>
    private static List<T> ListObjectToListT<T>(List<object?> source, bool throwOnError)
    {
        var convertedValues = new List<T>(source.Count);
        foreach (var value in source)
        {
            if (ConvertValue<T>(value, throwOnError, out var converted))
            {
                convertedValues.Add(converted);
            }
        }

        return convertedValues;
    }

    /// <summary>Converts a value to <typeparamref name="T"/>. Returns false if this is not possible.</summary>
    /// <remarks>
    /// Values are only converted to numbers, booleans and strings. For any other <typeparamref name="T"/>, the value must already have this
    /// type.
    /// </remarks>
    /// <param name="throwOnError">
    /// Whether to throw an exception, instead of returning false, if a conversion to a number or a boolean fails.
    /// </param>
    private static bool ConvertValue<T>(object? obj, bool throwOnError, [MaybeNullWhen(false)] out T result)
    {
        result = default;
        if (typeof(T) == typeof(object))
        {
            result = (T)obj!;
            return true;
        }

        if (Conversions.TryGetValue(typeof(T), out var convert))
        {
            try
            {
                result = (T)convert(obj);
                return true;
            }
            catch (Exception) when (!throwOnError)
            {
                return false;
            }
        }

        if (obj is not T value)
        {
            return false;
        }

        result = value;
        return true;
    }
}
