using System.Globalization;

namespace Quenza.Core.Util;

/// <summary>Formats and parses values independently of the device's language. Parsing never throws.</summary>
public static class StringUtil
{
    private const NumberStyles FloatStyles = NumberStyles.Float | NumberStyles.AllowThousands;
    private static readonly CultureInfo Culture = CultureInfo.InvariantCulture;

    public static string ToStringInvariant(object? o) => ConvertInvariant.ToString(o);

    public static string ToStringInvariant(IFormattable formattable, string format)
    {
        ArgumentNullException.ThrowIfNull(formattable);
        return formattable.ToString(format, Culture);
    }

    public static int ParseInt(string? s, int defaultValue) => TryParseInvariant(s, out int result) ? result : defaultValue;

    public static bool ParseBool(string? s, bool defaultValue) => bool.TryParse(s, out var result) ? result : defaultValue;

    public static float ParseFloat(string? s, float defaultValue) =>
        float.TryParse(s, NumberStyles.Any, Culture, out var result) && IsInRange(s, result) ? result : defaultValue;

    public static bool TryParseInvariant(string? s, out byte result) => byte.TryParse(s, Culture, out result);

    public static bool TryParseInvariant(string? s, out sbyte result) => sbyte.TryParse(s, Culture, out result);

    public static bool TryParseInvariant(string? s, out short result) => short.TryParse(s, Culture, out result);

    public static bool TryParseInvariant(string? s, out ushort result) => ushort.TryParse(s, Culture, out result);

    public static bool TryParseInvariant(string? s, out int result) => int.TryParse(s, Culture, out result);

    public static bool TryParseInvariant(string? s, out uint result) => uint.TryParse(s, Culture, out result);

    public static bool TryParseInvariant(string? s, out long result) => long.TryParse(s, Culture, out result);

    public static bool TryParseInvariant(string? s, out ulong result) => ulong.TryParse(s, Culture, out result);

    public static bool TryParseInvariant(string? s, out float result)
    {
        if (float.TryParse(s, FloatStyles, Culture, out result) && IsInRange(s, result))
        {
            return true;
        }

        result = 0;
        return false;
    }

    public static bool TryParseInvariant(string? s, out double result)
    {
        if (double.TryParse(s, FloatStyles, Culture, out result) && IsInRange(s, result))
        {
            return true;
        }

        result = 0;
        return false;
    }

    public static bool TryParseInvariant(string? s, out decimal result) => decimal.TryParse(s, Culture, out result);

    private static bool IsInRange(string? text, double number) => double.IsFinite(number) || ConvertInvariant.IsNonFiniteName(text!);
}

/// <summary>Finds cultures by name.</summary>
public static class CultureUtil
{
    /// <summary>Returns the cached culture with a name such as "fr" or "pt-BR". Throws if the name is unknown.</summary>
    public static CultureInfo GetCultureInfo(string languageCode) => CultureInfo.GetCultureInfo(languageCode, true);
}
