using System.Diagnostics.CodeAnalysis;
using Quenza.Core.ErrorHandling;

namespace Quenza.Core.Util;

/// <content>Getters that throw if the entry is missing, null or of another type.</content>
public static partial class CollectionsUtil
{
    public static T GetObjectOrThrow<T>(IDictionary<string, object?> dict, string? key)
    {
        if (!TryGetRequiredValue(dict, key, out var value))
        {
            // The key is null. This has already been logged.
            return default!;
        }

        if (value is not T typed)
        {
            throw new InvalidOperationException(
                $"The value for {key} is not of type {typeof(T).FullName}: {StringUtil.ToStringInvariant(value)}, "
                + $"actual type: {value.GetType().FullName}");
        }

        return typed;
    }

    public static long GetLongOrThrow(IDictionary<string, object?> dict, string? key) =>
        TryGetRequiredValue(dict, key, out var value) ? ConvertInvariant.ToInt64(value) : 0;

    public static int GetIntOrThrow(IDictionary<string, object?> dict, string? key) =>
        TryGetRequiredValue(dict, key, out var value) ? ConvertInvariant.ToInt32(value) : 0;

    public static double GetDoubleOrThrow(IDictionary<string, object?> dict, string? key) =>
        TryGetRequiredValue(dict, key, out var value) ? ConvertInvariant.ToDouble(value) : 0;

    public static float GetFloatOrThrow(IDictionary<string, object?> dict, string? key) => (float)GetDoubleOrThrow(dict, key);

    public static bool GetBoolOrThrow(IDictionary<string, object?> dict, string? key) =>
        TryGetRequiredValue(dict, key, out var value) && ConvertInvariant.ToBoolean(value);

    public static decimal GetDecimalOrThrow(IDictionary<string, object?> dict, string? key) =>
        TryGetRequiredValue(dict, key, out var value) ? ConvertInvariant.ToDecimal(value) : 0;

    public static string GetStringOrThrow(IDictionary<string, object?> dict, string? key) =>
        TryGetRequiredValue(dict, key, out var value) ? StringUtil.ToStringInvariant(value) : "";

    /// <summary>Returns the dictionary stored under a key, without copying it. Throws if there is none.</summary>
    public static Dictionary<string, object?> GetDictionaryOrThrow(IDictionary<string, object?> dict, string? key) =>
        GetObjectOrThrow<Dictionary<string, object?>>(dict, key);

    /// <summary>Returns the list stored under a key, with its elements converted to <typeparamref name="T"/>.</summary>
    /// <remarks>
    /// Elements are only converted to numbers, booleans and strings. Throws if a conversion to a number or a boolean fails. For any other
    /// <typeparamref name="T"/>, elements that do not have this type are omitted.
    /// </remarks>
    public static List<T> GetListOrThrow<T>(IDictionary<string, object?> dict, string? key)
    {
        var list = GetObjectOrThrow<List<object?>>(dict, key);
        return list == null ? null! : ListObjectToListT<T>(list, throwOnError: true);
    }

    public static T GetObjectOrThrow<T>(IDictionary<string, T> dict, string? key) =>
        TryGetRequiredValue(dict, key, out var value) ? value : default!;

    public static long GetLongOrThrow(IDictionary<string, long> dict, string? key) => GetObjectOrThrow(dict, key);

    public static int GetIntOrThrow(IDictionary<string, int> dict, string? key) => GetObjectOrThrow(dict, key);

    public static double GetDoubleOrThrow(IDictionary<string, double> dict, string? key) => GetObjectOrThrow(dict, key);

    public static float GetFloatOrThrow(IDictionary<string, float> dict, string? key) => GetObjectOrThrow(dict, key);

    public static bool GetBoolOrThrow(IDictionary<string, bool> dict, string? key) => GetObjectOrThrow(dict, key);

    public static decimal GetDecimalOrThrow(IDictionary<string, decimal> dict, string? key) => GetObjectOrThrow(dict, key);

    public static string GetStringOrThrow(IDictionary<string, string> dict, string? key) => GetObjectOrThrow(dict, key) ?? "";

    public static List<T> GetListOrThrow<T>(IDictionary<string, List<T>> dict, string? key) => GetObjectOrThrow(dict, key);

    /// <summary>Looks up the value of a key. Throws an exception if the dictionary does not contain the key or its value is null.</summary>
    /// <returns>False only if <paramref name="key"/> is null, which is logged.</returns>
    private static bool TryGetRequiredValue<T>(IDictionary<string, T> dict, string? key, [NotNullWhen(true)] out T? value)
    {
        value = default;
        if (!Preconditions.NotNull(key))
        {
            return false;
        }

        if (!dict.TryGetValue(key!, out value))
        {
            throw new InvalidOperationException($"The given dictionary does not have an entry for {key}");
        }

        if (value == null)
        {
            throw new InvalidOperationException($"The value for {key} in the dictionary was null.");
        }

        return true;
    }
}
