using System.Diagnostics.CodeAnalysis;

namespace Vrelworks.Framework.Core.Common;

/// <summary>Converts enum values to their names and back.</summary>
public static class EnumUtils
{
    [return: NotNullIfNotNull(nameof(value))]
    public static string? ToString(Enum? value, bool toLower) => toLower ? value?.ToString().ToLowerInvariant() : value?.ToString();

    /// <summary>Returns the enum value with the given name, ignoring case.</summary>
    public static T Parse<T>(string text)
        where T : struct, Enum => Enum.Parse<T>(text, ignoreCase: true);
}
