using System.Globalization;

namespace Vrelworks.Framework.Services.Advertising;

/// <summary>Puts together what is said of advertisements.</summary>
public static class AdsExtension
{
    /// <summary>The text with the values in place of "{0}", "{1}" and so on.</summary>
    public static string SetAdParams(this string formatStr, params ReadOnlySpan<object?> args) => string.Format(CultureInfo.InvariantCulture, formatStr, args);
}
