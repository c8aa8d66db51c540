using Nexo;

namespace Quenza.Ads;

public static class Utils
{
    public static string? EmptyStringToNull(string? value) => string.IsNullOrEmpty(value) ? null : value;
}

/// <summary>Tells the failures of a request apart.</summary>
public static class NexoWebRequestHelper
{
    public static bool IsConnectionError(WebRequest? request) => request?.Result == WebResult.ConnectionError;

    /// <summary>Whether the server has answered with an error status.</summary>
    public static bool IsProtocolError(WebRequest? request) => request?.Result == WebResult.ProtocolError;
}
