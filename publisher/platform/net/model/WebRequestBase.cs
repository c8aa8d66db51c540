namespace Quenza.Core.Net;

/// <summary>One exchange with a server: set up, sent once and disposed by its owner.</summary>
public abstract class WebRequestBase : IDisposable
{
    /// <summary>Raised once as sending begins, without a result.</summary>
    public abstract event EventHandler<WebRequestEventArgs>? OnRequestStarted;

    public abstract event EventHandler<WebRequestEventArgs>? OnError;

    public abstract event EventHandler<WebRequestEventArgs>? OnSuccess;

    public abstract string Url { get; set; }

    public abstract WebMethod Method { get; set; }

    /// <summary>Sent as they are; callers fill them before sending.</summary>
    public abstract Dictionary<string, string> Headers { get; }

    /// <summary>The form fields that the body holds already.</summary>
    public virtual Dictionary<string, string>? Parameters { get; set; }

    /// <summary>How long ago sending began.</summary>
    public abstract TimeSpan AgeTimeSpan { get; }

    /// <summary>How long the request may take in all; zero for no limit.</summary>
    public abstract TimeSpan TimeoutTimeSpan { get; set; }

    /// <summary>How long nothing may be sent or received; zero for no limit.</summary>
    public abstract TimeSpan ProgressTimeoutTimeSpan { get; set; }

    /// <summary>Whether each attempt gets the whole time-out, whatever went before it.</summary>
    public abstract bool TimeoutExcludesPreparationTasks { get; set; }

    /// <summary>The body.</summary>
    public abstract byte[]? Bytes { get; set; }

    /// <summary>The body as UTF-8 text.</summary>
    public abstract string? Text { get; set; }

    /// <summary>Keeps a finished request open, for tests of slow servers.</summary>
    public abstract bool HoldCompletion { get; set; }

    /// <summary>How much of the answer has arrived, from 0 to 1.</summary>
    public abstract float Progress { get; }

    /// <summary>How much of the body has been sent, from 0 to 1.</summary>
    public abstract float UploadProgress { get; }

    public virtual void Dispose()
    {
        Dispose(true);
        GC.SuppressFinalize(this);
    }

    /// <summary>Sends the request; a failure is a result, not an exception.</summary>
    public abstract Task<WebResult> Send();

    public abstract bool HasSent();

    protected abstract void Dispose(bool disposing);
}
