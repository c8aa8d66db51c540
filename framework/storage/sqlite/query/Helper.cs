using System.Globalization;
using System.Numerics;
using System.Text;
using System.Text.RegularExpressions;

namespace Vrelworks.Framework.Services.SQLite;

/// <summary>Formats names and values for SQL statements.</summary>
public static partial class Helper
{
    public static string ApplyAsAlias(string expression, string? alias) =>
        string.IsNullOrEmpty(alias) ? expression : $"{expression} AS {alias}";

    public static string ApplyFieldAlias(string expression, string? alias) =>
        string.IsNullOrEmpty(alias) ? expression : $"{alias}.{expression}";

    public static string ApplyTableAlias(string expression, string? alias) =>
        string.IsNullOrEmpty(alias) ? expression : $"{expression} {alias}";

    /// <summary>
    /// Returns a value as an SQL literal, escaped against SQL injection. A null string becomes an empty string, and other nulls become
    /// NULL.
    /// </summary>
    public static string ApplyLiteral<T>(T value) => value switch
    {
        null => typeof(T) == typeof(string) ? "''" : "NULL",
        string text => QuoteText(text),
        DateTime time => QuoteText(time.ToString("yyyy-MM-dd HH:mm:ss", CultureInfo.InvariantCulture)),
        bool flag => flag ? "1" : "0",

        // The database stores a float as a double, and could not find it by the shorter text of the float.
        float number => FormatNumber(number),
        double number => FormatNumber(number),
        sbyte or byte or short or ushort or int or uint or long or ulong or decimal or BigInteger =>
            Convert.ToString(value, CultureInfo.InvariantCulture)!,
        _ => QuoteText(Convert.ToString(value, CultureInfo.InvariantCulture) ?? ""),
    };

    public static string[] ApplyLiteralList<T>(IEnumerable<T> value) => [.. value.Select(ApplyLiteral)];

    public static object?[] ToObjectArray<T>(IEnumerable<T> value) => [.. value];

    /// <summary>Removes a leading AND or OR from a condition.</summary>
    public static string LeftLogicalOprTrim(string token) => LeadingLogicalOperator().Replace(token.Trim(), "");

    internal static bool StartsWithLogicalOperator(string token) => LeadingLogicalOperator().IsMatch(token);

    private static string FormatNumber(double number) => number switch
    {
        double.NaN => "NULL",
        double.PositiveInfinity => "9e999",
        double.NegativeInfinity => "-9e999",
        _ => number.ToString(CultureInfo.InvariantCulture),
    };

    // An SQL statement ends at its first null character, so a string that contains one is written as hexadecimal digits.
    private static string QuoteText(string text) => text.Contains('\0')
        ? $"CAST(X'{Convert.ToHexString(Encoding.UTF8.GetBytes(text))}' AS TEXT)"
        : $"'{text.Replace("'", "''", StringComparison.Ordinal)}'";

    [GeneratedRegex(@"\A(AND|OR)\s+")]
    private static partial Regex LeadingLogicalOperator();
}
