using System.Text;

namespace Vrelworks.Framework.Core.Common;

/// <summary>Checks which characters a string contains, and encodes strings as Base64.</summary>
public static class StringExtensions
{
    /// <summary>Returns whether the string consists of one or more ASCII letters.</summary>
    public static bool IsAlpha(this string text) => text.Length > 0 && text.All(char.IsAsciiLetter);

    public static bool IsAlphaNumeric(this string text) => text.Length > 0 && text.All(char.IsAsciiLetterOrDigit);

    public static bool IsAlphaNumericWithUnderscore(this string text) =>
        text.Length > 0 && text.All(static letter => letter == '_' || char.IsAsciiLetterOrDigit(letter));

    public static string ToBase64(this string text) => Convert.ToBase64String(Encoding.UTF8.GetBytes(text));

    /// <summary>Converts Base64 to its URL-safe form without padding.</summary>
    public static string Base64ToUrl(this string text) =>
        text.Replace('+', '-').Replace('/', '_').Replace("=", "", StringComparison.Ordinal);
}
