using System.Diagnostics.CodeAnalysis;

namespace Vrelworks.Framework.Core.Common;

/// <summary>Names of enumeration values, and the way back.</summary>
public static class EnumUtils
{
    [return: NotNullIfNotNull(nameof(value))]
    public static string? ToString(Enum? value, bool toLower) => toLower ? value?.ToString().ToLowerInvariant() : value?.ToString();

    /// <summary>The value of that name, without regard to case.</summary>
    public static T Parse<T>(string text)
        where T : struct, Enum => Enum.Parse<T>(text, ignoreCase: true);
}
