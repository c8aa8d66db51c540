namespace Quenza.Core.Net;

/// <summary>Tells failures apart that share an error value.</summary>
public static class WebErrorExtensions
{
    /// <summary>Whether an unclassified error says by its message that no server could be reached.</summary>
    public static bool MeansNoConnection(this WebError error, string? message) =>
        error == WebError.UnknownError
        && message != null
        && (message.Contains("Cannot connect to destination host", StringComparison.Ordinal)
            || message.Contains("No Internet Connection", StringComparison.Ordinal));
}
