namespace Quenza.Core.Net.NexoWebRequestImplementation;

/// <summary>Tells of a connection that failed, before the caller hears of it.</summary>
public class InternalWebErrorEventArgs(WebRequestBase request, string? error, bool willRetry) : EventArgs
{
    public WebRequestBase Request { get; } = request;

    /// <summary>The engine's own words.</summary>
    public string? Error { get; } = error;

    public bool WillRetry { get; } = willRetry;
}
