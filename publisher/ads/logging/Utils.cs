using Nexo;

namespace Quenza.Ads;

public static class Utils
{
    public static string? EmptyStringToNull(string? value) => string.IsNullOrEmpty(value) ? null : value;
}

/// <summary>Distinguishes the reasons why a web request has failed.</summary>
public static class NexoWebRequestHelper
{
    public static bool IsConnectionError(WebRequest? request) => request?.Result == WebResult.ConnectionError;

    /// <summary>Returns whether the server has responded with an error status.</summary>
    public static bool IsProtocolError(WebRequest? request) => request?.Result == WebResult.ProtocolError;
}
