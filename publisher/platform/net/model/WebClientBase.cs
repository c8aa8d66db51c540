namespace Quenza.Core.Net;

/// <summary>Base class of clients that create web requests and raise events when the requests start and end.</summary>
public abstract class WebClientBase : IDisposable
{
    /// <summary>Raised when a request starts. The event data contains no result.</summary>
    public abstract event EventHandler<WebRequestEventArgs>? OnRequestStarted;

    public abstract event EventHandler<WebRequestEventArgs>? OnError;

    public abstract event EventHandler<WebRequestEventArgs>? OnSuccess;

    /// <summary>Called just before a request is sent. Can change its URL and headers.</summary>
    public abstract Action<WebRequestBase>? RewriteHook { get; set; }

    /// <summary>The value of <see cref="WebRequestBase.HoldCompletion"/> for new requests.</summary>
    public abstract bool HoldCompletion { get; set; }

    public virtual void Dispose()
    {
        Dispose(true);
        GC.SuppressFinalize(this);
    }

    /// <summary>
    /// Creates a POST request with form-encoded parameters. Returns null if the client has been disposed or the URL is null.
    /// </summary>
    public abstract WebRequestBase? CreateRequest(string url, Dictionary<string, string>? parameters);

    /// <summary>Creates a request. Returns null if the client has been disposed or the URL is null.</summary>
    public abstract WebRequestBase? CreateRequest(WebMethod method, string url, byte[]? payload);

    protected abstract void Dispose(bool disposing);
}
