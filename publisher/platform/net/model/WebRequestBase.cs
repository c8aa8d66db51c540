namespace Quenza.Core.Net;

/// <summary>Base class of web requests. A request can be sent once, and must be disposed by its owner.</summary>
public abstract class WebRequestBase : IDisposable
{
    /// <summary>Raised once when the request starts. The event data contains no result.</summary>
    public abstract event EventHandler<WebRequestEventArgs>? OnRequestStarted;

    public abstract event EventHandler<WebRequestEventArgs>? OnError;

    public abstract event EventHandler<WebRequestEventArgs>? OnSuccess;

    public abstract string Url { get; set; }

    public abstract WebMethod Method { get; set; }

    /// <summary>The headers, which are sent unchanged. Must be set before the request is sent.</summary>
    public abstract Dictionary<string, string> Headers { get; }

    /// <summary>The form fields contained in the request body.</summary>
    public virtual Dictionary<string, string>? Parameters { get; set; }

    /// <summary>The time since the request was sent.</summary>
    public abstract TimeSpan AgeTimeSpan { get; }

    /// <summary>The time limit for the whole request, or zero for no limit.</summary>
    public abstract TimeSpan TimeoutTimeSpan { get; set; }

    /// <summary>The maximum time that the request may go without sending or receiving data. Zero means no limit.</summary>
    public abstract TimeSpan ProgressTimeoutTimeSpan { get; set; }

    /// <summary>Whether the timeout applies to each attempt separately, instead of to all attempts together.</summary>
    public abstract bool TimeoutExcludesPreparationTasks { get; set; }

    /// <summary>The request body.</summary>
    public abstract byte[]? Bytes { get; set; }

    /// <summary>The request body as UTF-8 text.</summary>
    public abstract string? Text { get; set; }

    /// <summary>Whether to treat a finished request as still running, to test slow servers.</summary>
    public abstract bool HoldCompletion { get; set; }

    /// <summary>The fraction of the response that has been received, from 0 to 1.</summary>
    public abstract float Progress { get; }

    /// <summary>The fraction of the request body that has been sent, from 0 to 1.</summary>
    public abstract float UploadProgress { get; }

    public virtual void Dispose()
    {
        Dispose(true);
        GC.SuppressFinalize(this);
    }

    /// <summary>Sends the request. Failures are returned as results, not thrown.</summary>
    public abstract Task<WebResult> Send();

    public abstract bool HasSent();

    protected abstract void Dispose(bool disposing);
}
