using System.Globalization;

namespace Vrelworks.Framework.Services.Advertising;

/// <summary>Formats strings related to advertising.</summary>
public static class AdsExtension
{
    /// <summary>Replaces the placeholders <c>{0}</c>, <c>{1}</c> and so on with the given values.</summary>
    public static string SetAdParams(this string formatStr, params ReadOnlySpan<object?> args) =>
        string.Format(CultureInfo.InvariantCulture, formatStr, args);
}
