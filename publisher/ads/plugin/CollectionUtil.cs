using System.Diagnostics.CodeAnalysis;
using System.Globalization;
using Quenza.Core.Util;

namespace Quenza.Ads;

/// <summary>Reads values from JSON dictionaries. Returns the default value if a value is missing or cannot be converted.</summary>
public static class CollectionUtil
{
    [return: NotNullIfNotNull(nameof(defaultValue))]
    public static string? GetString(IDictionary<string, object?>? map, string? key, string? defaultValue = null) =>
        GetObject(map, key) is { } value ? ConvertInvariant.ToString(value) : defaultValue;

    [return: NotNullIfNotNull(nameof(defaultValue))]
    public static object? GetObject(IDictionary<string, object?>? map, string? key, object? defaultValue = null) =>
        key != null && map != null && map.TryGetValue(key, out var value) && value != null ? value : defaultValue;

    /// <summary>
    /// Returns the value of a key, or the default value if the key is missing or its value has another type. Does not convert the value.
    /// </summary>
    [return: NotNullIfNotNull(nameof(defaultValue))]
    public static T? GetOrDefault<T>(IDictionary<string, object?>? map, string? key, T? defaultValue) =>
        GetObject(map, key) is T value ? value : defaultValue;

    public static bool GetBool(IDictionary<string, object?>? map, string? key, bool defaultValue) => Get(map, key, defaultValue);

    public static long GetLong(IDictionary<string, object?>? map, string? key, long defaultValue) => Get(map, key, defaultValue);

    public static long? GetOptLong(IDictionary<string, object?>? map, string? key, long? defaultValue) =>
        ConvertValue<long>(GetObject(map, key), throwOnError: false, out var value) ? value : defaultValue;

    public static int GetInt(IDictionary<string, object?>? map, string? key, int defaultValue) => Get(map, key, defaultValue);

    public static int? GetOptInt(IDictionary<string, object?>? map, string? key, int? defaultValue) =>
        ConvertValue<int>(GetObject(map, key), throwOnError: false, out var value) ? value : defaultValue;

    public static double GetDouble(IDictionary<string, object?>? map, string? key, double defaultValue) => Get(map, key, defaultValue);

    public static float GetFloat(IDictionary<string, object?>? map, string? key, float defaultValue) =>
        (float)GetDouble(map, key, defaultValue);

    [return: NotNullIfNotNull(nameof(defaultValue))]
    public static List<object?>? GetList(IDictionary<string, object?>? map, string? key, List<object?>? defaultValue) =>
        GetOrDefault(map, key, defaultValue);

    /// <summary>
    /// Returns the list stored under a key, with its elements converted to <typeparamref name="T"/>. Elements that cannot be converted are
    /// omitted.
    /// </summary>
    [return: NotNullIfNotNull(nameof(defaultValue))]
    public static List<T>? GetList<T>(IDictionary<string, object?>? map, string? key, List<T>? defaultValue) =>
        GetObject(map, key) is List<object?> list ? ListObjectToListT<T>(list, throwOnError: false)! : defaultValue;

    [return: NotNullIfNotNull(nameof(defaultValue))]
    public static Dictionary<string, object?>? GetDictionary(
        IDictionary<string, object?>? map, string? key, Dictionary<string, object?>? defaultValue = null) => GetOrDefault(map, key, defaultValue);

    public static Dictionary<string, object?> GetDictionaryOrDefault(IDictionary<string, object?>? map, string? key) =>
        GetDictionary(map, key) ?? [];

    /// <summary>Converts the elements of a list to <typeparamref name="T"/>.</summary>
    /// <param name="throwOnError">
    /// Whether to throw an exception if an element cannot be converted. Otherwise, such elements are skipped.
    /// </param>
    public static List<T>? ListObjectToListT<T>(List<object?>? list, bool throwOnError)
    {
        if (list == null)
        {
            return null;
        }

        var converted = new List<T>(list.Count);
        foreach (var element in list)
        {
            if (ConvertValue<T>(element, throwOnError, out var value))
            {
                converted.Add(value!);
            }
        }

        return converted;
    }

    /// <summary>Converts a value to <typeparamref name="T"/>. Returns whether the conversion succeeded.</summary>
    /// <param name="throwOnError">Whether to throw an exception instead of returning false.</param>
    public static bool ConvertValue<T>(object? value, bool throwOnError, out T? result)
    {
        result = default;
        if (value is T || typeof(T) == typeof(object))
        {
            result = (T?)value;
            return true;
        }

        var isConvertibleType = typeof(T).IsPrimitive || typeof(T) == typeof(string);
        if (value == null || !isConvertibleType)
        {
            if (throwOnError)
            {
                throw new InvalidCastException($"'{value}' cannot be converted to {typeof(T).Name}.");
            }

            return false;
        }

        try
        {
            result = (T)Convert.ChangeType(value, typeof(T), CultureInfo.InvariantCulture);
            return true;
        }
        catch (Exception e) when (!throwOnError && e is (FormatException or InvalidCastException or OverflowException))
        {
            return false;
        }
    }

    private static T Get<T>(IDictionary<string, object?>? map, string? key, T defaultValue)
        where T : struct => ConvertValue<T>(GetObject(map, key), throwOnError: false, out var value) ? value : defaultValue;
}

public static class EnumUtil
{
    /// <summary>
    /// Parses the name (in any case) or the number of an enum value. Returns the default value if the text does not match any value.
    /// </summary>
    public static T ToEnum<T>(string? text, T defaultValue)
        where T : struct, Enum => Enum.TryParse<T>(text, ignoreCase: true, out var value) && Enum.IsDefined(value) ? value : defaultValue;
}
