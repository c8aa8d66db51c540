using System.Globalization;

namespace Quenza.Core.Util;

/// <summary>Converts values independently of the device's language. Null becomes 0, false or an empty string.</summary>
public static class ConvertInvariant
{
    private static readonly CultureInfo Culture = CultureInfo.InvariantCulture;

    public static bool ToBoolean(object? value) => Convert.ToBoolean(value, Culture);

    public static bool ToBoolean(string? value) => Convert.ToBoolean(value, Culture);

    public static byte ToByte(object? value) => Convert.ToByte(value, Culture);

    public static byte ToByte(string? value) => Convert.ToByte(value, Culture);

    public static sbyte ToSByte(object? value) => Convert.ToSByte(value, Culture);

    public static sbyte ToSByte(string? value) => value == null ? (sbyte)0 : Convert.ToSByte(value, Culture);

    public static short ToInt16(object? value) => Convert.ToInt16(value, Culture);

    public static short ToInt16(string? value) => Convert.ToInt16(value, Culture);

    public static ushort ToUInt16(object? value) => Convert.ToUInt16(value, Culture);

    public static ushort ToUInt16(string? value) => Convert.ToUInt16(value, Culture);

    public static int ToInt32(object? value) => Convert.ToInt32(value, Culture);

    public static int ToInt32(string? value) => Convert.ToInt32(value, Culture);

    public static uint ToUInt32(object? value) => Convert.ToUInt32(value, Culture);

    public static uint ToUInt32(string? value) => Convert.ToUInt32(value, Culture);

    public static long ToInt64(object? value) => Convert.ToInt64(value, Culture);

    public static long ToInt64(string? value) => Convert.ToInt64(value, Culture);

    public static ulong ToUInt64(object? value) => Convert.ToUInt64(value, Culture);

    public static ulong ToUInt64(string? value) => Convert.ToUInt64(value, Culture);

    public static float ToSingle(object? value)
    {
        if (value is string text)
        {
            return ToSingle(text);
        }

        var number = Convert.ToSingle(value, Culture);

        // A double can be too large for a float.
        if (!float.IsFinite(number) && value is double original && double.IsFinite(original))
        {
            throw CreateOverflowException(ToString(original));
        }

        return number;
    }

    public static float ToSingle(string? value)
    {
        var number = Convert.ToSingle(value, Culture);
        if (!float.IsFinite(number) && !IsNonFiniteName(value!))
        {
            throw CreateOverflowException(value!);
        }

        return number;
    }

    public static double ToDouble(object? value) => value is string text ? ToDouble(text) : Convert.ToDouble(value, Culture);

    public static double ToDouble(string? value)
    {
        var number = Convert.ToDouble(value, Culture);
        if (!double.IsFinite(number) && !IsNonFiniteName(value!))
        {
            throw CreateOverflowException(value!);
        }

        return number;
    }

    public static decimal ToDecimal(object? value) => Convert.ToDecimal(value, Culture);

    public static decimal ToDecimal(string? value) => Convert.ToDecimal(value, Culture);

    public static char ToChar(object? value) => Convert.ToChar(value, Culture);

    public static char ToChar(string value) => Convert.ToChar(value, Culture);

    public static DateTime ToDateTime(object? value) => Convert.ToDateTime(value, Culture);

    public static DateTime ToDateTime(string? value) => Convert.ToDateTime(value, Culture);

    public static string ToString(bool value) => value.ToString();

    public static string ToString(byte value) => value.ToString(Culture);

    public static string ToString(char value) => value.ToString();

    public static string ToString(DateTime value) => value.ToString(Culture);

    public static string ToString(decimal value) => value.ToString(Culture);

    /// <summary>Formats a number with fifteen significant digits, so that 0.1 + 0.2 becomes "0.3".</summary>
    public static string ToString(double value) => value.ToString("G15", Culture);

    public static string ToString(short value) => value.ToString(Culture);

    public static string ToString(int value) => value.ToString(Culture);

    public static string ToString(long value) => value.ToString(Culture);

    public static string ToString(object? value) => value switch
    {
        double number => ToString(number),
        float number => ToString(number),
        _ => Convert.ToString(value, Culture) ?? "",
    };

    public static string ToString(sbyte value) => value.ToString(Culture);

    /// <summary>Formats a number with seven significant digits.</summary>
    public static string ToString(float value) => value.ToString("G7", Culture);

    public static string ToString(ushort value) => value.ToString(Culture);

    public static string ToString(uint value) => value.ToString(Culture);

    public static string ToString(ulong value) => value.ToString(Culture);

    // Convert returns infinity for numbers that are too large, so infinity is valid only if the text says so ("Infinity", "NaN").
    internal static bool IsNonFiniteName(string text) => text.AsSpan().ContainsAny('n', 'N');

    private static OverflowException CreateOverflowException(string text) => new($"'{text}' is too large for the type.");
}
