using Nexo;

namespace Quenza.Ads;

public static class Utils
{
    public static string? EmptyStringToNull(string? value) => string.IsNullOrEmpty(value) ? null : value;
}

/// <summary>Determines why a web request failed.</summary>
public static class NexoWebRequestHelper
{
    public static bool IsConnectionError(WebRequest? request) => request?.Result == WebResult.ConnectionError;

    /// <summary>Returns whether the server responded with an error status.</summary>
    public static bool IsProtocolError(WebRequest? request) => request?.Result == WebResult.ProtocolError;
}
