using System.Diagnostics.CodeAnalysis;

namespace Vrelworks.Framework.Services.Qdk;

public static class QEnvironmentExtensions
{
    /// <summary>The name of a value as the publisher writes it; null for a number without one.</summary>
    [SuppressMessage("Globalization", "CA1308:Normalize strings to uppercase", Justification = "The publisher uses lower case.")]
    public static string? ToStringValue<T>(this T value)
        where T : struct, Enum => Enum.GetName(value)?.ToLowerInvariant();
}
