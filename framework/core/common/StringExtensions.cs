using System.Text;

namespace Vrelworks.Framework.Core.Common;

/// <summary>Simple questions about texts, and their forms in Base64.</summary>
public static class StringExtensions
{
    /// <summary>Whether the text is one or more ASCII letters and nothing else.</summary>
    public static bool IsAlpha(this string text) => text.Length > 0 && text.All(char.IsAsciiLetter);

    public static bool IsAlphaNumeric(this string text) => text.Length > 0 && text.All(char.IsAsciiLetterOrDigit);

    public static bool IsAlphaNumericWithUnderscore(this string text) =>
        text.Length > 0 && text.All(static letter => letter == '_' || char.IsAsciiLetterOrDigit(letter));

    public static string ToBase64(this string text) => Convert.ToBase64String(Encoding.UTF8.GetBytes(text));

    /// <summary>Turns Base64 into its form for addresses, without padding.</summary>
    public static string Base64ToUrl(this string text) => text.Replace('+', '-').Replace('/', '_').Replace("=", "", StringComparison.Ordinal);
}
