using System.Diagnostics.CodeAnalysis;
using Quenza.Core.ErrorHandling;

namespace Quenza.Core.Util;

/// <content>Getters that return a default value if the entry is missing, null or cannot be converted.</content>
public static partial class CollectionsUtil
{
    public static object? GetObject(IDictionary<string, object?> dict, string? key, object? defaultValue) =>
        TryFindValue(dict, key, out var value) ? value : defaultValue;

    /// <summary>
    /// Returns the value of a key, or the default value if the key is missing or its value has another type. Does not convert the value.
    /// </summary>
    [return: NotNullIfNotNull(nameof(defaultValue))]
    public static T? GetOrDefault<T>(IDictionary<string, object?> dict, string? key, T? defaultValue) =>
        TryFindValue(dict, key, out var value) && value is T typed ? typed : defaultValue;

    public static long GetLong(IDictionary<string, object?> dict, string? key, long defaultValue) =>
        ConvertOrDefault(dict, key, ConvertInvariant.ToInt64, defaultValue);

    public static int GetInt(IDictionary<string, object?> dict, string? key, int defaultValue) =>
        ConvertOrDefault(dict, key, ConvertInvariant.ToInt32, defaultValue);

    public static double GetDouble(IDictionary<string, object?> dict, string? key, double defaultValue) =>
        ConvertOrDefault(dict, key, ConvertInvariant.ToDouble, defaultValue);

    public static float GetFloat(IDictionary<string, object?> dict, string? key, float defaultValue) =>
        (float)GetDouble(dict, key, defaultValue);

    public static bool GetBool(IDictionary<string, object?> dict, string? key, bool defaultValue) =>
        ConvertOrDefault(dict, key, ConvertInvariant.ToBoolean, defaultValue);

    public static decimal GetDecimal(IDictionary<string, object?> dict, string? key, decimal defaultValue) =>
        ConvertOrDefault(dict, key, ConvertInvariant.ToDecimal, defaultValue);

    public static long? GetNullableLong(IDictionary<string, object?> dict, string? key, long? defaultValue) =>
        ConvertOrDefault(dict, key, static value => ConvertInvariant.ToInt64(value), defaultValue);

    public static int? GetNullableInt(IDictionary<string, object?> dict, string? key, int? defaultValue) =>
        ConvertOrDefault(dict, key, static value => ConvertInvariant.ToInt32(value), defaultValue);

    public static bool? GetNullableBool(IDictionary<string, object?> dict, string? key, bool? defaultValue) =>
        ConvertOrDefault(dict, key, static value => ConvertInvariant.ToBoolean(value), defaultValue);

    /// <summary>Returns the dictionary stored under a key, or the default value if there is none. The dictionary is not copied.</summary>
    [return: NotNullIfNotNull(nameof(defaultValue))]
    public static Dictionary<string, object?>? GetDictionary(
        IDictionary<string, object?> dict, string? key, Dictionary<string, object?>? defaultValue) =>
        GetOrDefault(dict, key, defaultValue);

    public static Dictionary<string, object?> GetDictionaryOrDefault(IDictionary<string, object?> dict, string? key) =>
        GetDictionary(dict, key, null) ?? [];

    /// <summary>
    /// Returns a copy of the dictionary stored under a key, or an empty dictionary if there is none. Throws if one of its values is not a
    /// <typeparamref name="T"/>.
    /// </summary>
    public static Dictionary<string, T> GetDictionaryOrDefault<T>(IDictionary<string, object?> dict, string? key) =>
        GetDictionaryOrDefault(dict, key).ToDictionary(static entry => entry.Key, static entry => Cast<T>(entry.Value));

    /// <summary>Returns the list stored under a key, or the default value if there is none. The list is not copied.</summary>
    [return: NotNullIfNotNull(nameof(defaultValue))]
    public static List<object?>? GetList(IDictionary<string, object?> dict, string? key, List<object?>? defaultValue) =>
        GetOrDefault(dict, key, defaultValue);

    /// <summary>
    /// Returns the list stored under a key, with its elements converted to <typeparamref name="T"/>. Elements that cannot be converted are
    /// omitted.
    /// </summary>
    [return: NotNullIfNotNull(nameof(defaultValue))]
    public static List<T>? GetList<T>(IDictionary<string, object?> dict, string? key, List<T>? defaultValue)
    {
        var list = GetList(dict, key, (List<object?>?)null);
        return list == null ? defaultValue : ListObjectToListT<T>(list, throwOnError: false);
    }

    public static List<T> GetListOrDefault<T>(IDictionary<string, object?> dict, string? key) => GetList<T>(dict, key, null) ?? [];

    [return: NotNullIfNotNull(nameof(defaultValue))]
    public static T? GetObject<T>(IDictionary<string, T> dict, string? key, T? defaultValue) =>
        TryFindValue(dict, key, out var value) ? value : defaultValue;

    [return: NotNullIfNotNull(nameof(defaultValue))]
    public static T? GetOrDefault<T>(IDictionary<string, T> dict, string? key, T? defaultValue) => GetObject(dict, key, defaultValue);

    public static long GetLong(IDictionary<string, long> dict, string? key, long defaultValue) => GetObject(dict, key, defaultValue);

    public static int GetInt(IDictionary<string, int> dict, string? key, int defaultValue) => GetObject(dict, key, defaultValue);

    public static double GetDouble(IDictionary<string, double> dict, string? key, double defaultValue) =>
        GetObject(dict, key, defaultValue);

    public static float GetFloat(IDictionary<string, float> dict, string? key, float defaultValue) => GetObject(dict, key, defaultValue);

    public static bool GetBool(IDictionary<string, bool> dict, string? key, bool defaultValue) => GetObject(dict, key, defaultValue);

    public static decimal GetDecimal(IDictionary<string, decimal> dict, string? key, decimal defaultValue) =>
        GetObject(dict, key, defaultValue);

    /// <summary>Returns the value of a key, which may be null, or the default value if the key is missing.</summary>
    public static long? GetNullableLong(IDictionary<string, long?> dict, string? key, long? defaultValue) =>
        GetNullable(dict, key, defaultValue);

    /// <inheritdoc cref="GetNullableLong(IDictionary{string, long?}, string?, long?)"/>
    public static int? GetNullableInt(IDictionary<string, int?> dict, string? key, int? defaultValue) =>
        GetNullable(dict, key, defaultValue);

    /// <inheritdoc cref="GetNullableLong(IDictionary{string, long?}, string?, long?)"/>
    public static bool? GetNullableBool(IDictionary<string, bool?> dict, string? key, bool? defaultValue) =>
        GetNullable(dict, key, defaultValue);

    [return: NotNullIfNotNull(nameof(defaultValue))]
    public static List<T>? GetList<T>(IDictionary<string, List<T>> dict, string? key, List<T>? defaultValue) =>
        GetObject(dict, key, defaultValue);

    public static List<T> GetListOrDefault<T>(IDictionary<string, List<T>> dict, string? key) => GetObject(dict, key, null) ?? [];

    /// <summary>Returns the value of a key, converted to a string, or the default value if the key is missing.</summary>
    [return: NotNullIfNotNull(nameof(defaultValue))]
    public static string? GetString<T>(IDictionary<string, T> dict, string? key, string? defaultValue) =>
        TryFindValue(dict, key, out var value) ? StringUtil.ToStringInvariant(value) : defaultValue;

    private static T ConvertOrDefault<T>(IDictionary<string, object?> dict, string? key, Func<object?, T> convert, T defaultValue)
    {
        if (!TryFindValue(dict, key, out var value))
        {
            return defaultValue;
        }

        try
        {
            return convert(value);
        }
        catch (Exception)
        {
            return defaultValue;
        }
    }

    private static T? GetNullable<T>(IDictionary<string, T?> dict, string? key, T? defaultValue)
        where T : struct
    {
        if (!Preconditions.NotNull(key) || !dict.TryGetValue(key!, out var value))
        {
            return defaultValue;
        }

        return value;
    }

    private static bool TryFindValue<T>(IDictionary<string, T> dict, string? key, [NotNullWhen(true)] out T? value)
    {
        value = default;
        return Preconditions.NotNull(key) && dict.TryGetValue(key!, out value) && value != null;
    }

    private static T Cast<T>(object? value)
    {
        var isNullable = default(T) == null;
        if (value == null && !isNullable)
        {
            throw new InvalidCastException($"Null is not a {typeof(T).FullName}.");
        }

        return (T)value!;
    }
}
