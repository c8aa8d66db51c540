namespace Quenza.Core.Net;

/// <summary>Makes web requests and tells of the start and the end of each of them.</summary>
public abstract class WebClientBase : IDisposable
{
    /// <summary>Raised as a request begins, without a result.</summary>
    public abstract event EventHandler<WebRequestEventArgs>? OnRequestStarted;

    public abstract event EventHandler<WebRequestEventArgs>? OnError;

    public abstract event EventHandler<WebRequestEventArgs>? OnSuccess;

    /// <summary>Called just before a request is sent; it may change the address and the headers.</summary>
    public abstract Action<WebRequestBase>? RewriteHook { get; set; }

    /// <summary>Given to each new request.</summary>
    public abstract bool HoldCompletion { get; set; }

    public virtual void Dispose()
    {
        Dispose(true);
        GC.SuppressFinalize(this);
    }

    /// <summary>A new POST whose body is the form encoding of the parameters; none when the client is disposed or has no address.</summary>
    public abstract WebRequestBase? CreateRequest(string url, Dictionary<string, string>? parameters);

    /// <summary>A new request; none when the client is disposed or has no address.</summary>
    public abstract WebRequestBase? CreateRequest(WebMethod method, string url, byte[]? payload);

    protected abstract void Dispose(bool disposing);
}
