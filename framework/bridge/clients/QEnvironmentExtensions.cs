using System.Diagnostics.CodeAnalysis;

namespace Vrelworks.Framework.Services.Qdk;

public static class QEnvironmentExtensions
{
    /// <summary>Returns the name of an enum value in lower case, as the publisher expects, or null if the number has no name.</summary>
    [SuppressMessage("Globalization", "CA1308:Normalize strings to uppercase", Justification = "The publisher uses lower case.")]
    public static string? ToStringValue<T>(this T value)
        where T : struct, Enum => Enum.GetName(value)?.ToLowerInvariant();
}
