namespace Quenza.Core.Net.NexoWebRequestImplementation;

/// <summary>Event data for a failed connection. The event is raised before the request is retried or reported as failed.</summary>
public class InternalWebErrorEventArgs(WebRequestBase request, string? error, bool willRetry) : EventArgs
{
    public WebRequestBase Request { get; } = request;

    /// <summary>The engine's error message, if there is one.</summary>
    public string? Error { get; } = error;

    public bool WillRetry { get; } = willRetry;
}
