namespace Quenza.Core.Net;

/// <summary>Detects connection errors that have no <see cref="WebError"/> value of their own.</summary>
public static class WebErrorExtensions
{
    /// <summary>Returns whether the message of an unclassified error indicates that no server could be reached.</summary>
    public static bool IsServerUnreachable(this WebError error, string? message) =>
        error == WebError.UnknownError
        && message != null
        && (message.Contains("Cannot connect to destination host", StringComparison.Ordinal)
            || message.Contains("No Internet Connection", StringComparison.Ordinal));
}
