namespace Quenza.Core.Net;

/// <summary>Knows whether the device is online.</summary>
public abstract class NetStatusBase : IDisposable
{
    public abstract event EventHandler? WentOnline;

    public abstract event EventHandler? WentOffline;

    /// <summary>Raised after either of the two.</summary>
    public abstract event EventHandler? StatusChanged;

    /// <summary>Raised whenever the status is found out, also when it is the same as before.</summary>
    public abstract event EventHandler? ConnectionUpdated;

    /// <summary>Raised when the status is found out for the first time.</summary>
    public abstract event EventHandler? FirstCheckPerformed;

    /// <summary>False until something else is known.</summary>
    public abstract bool IsOnline { get; set; }

    /// <summary>Whether a request takes suspiciously long, or the last one did.</summary>
    public abstract bool IsLagging { get; }

    public virtual void Dispose()
    {
        Dispose(true);
        GC.SuppressFinalize(this);
    }

    public abstract Task WaitUntilOnline();

    /// <summary>Calls back with true once the device is online, or with false when the time is over.</summary>
    public abstract Task RunWhenOnline(Action<bool> action, TimeSpan timeout);

    public abstract Task WaitForFirstCheck();

    public abstract void StartPeriodicCheck();

    public abstract void StopPeriodicCheck();

    public abstract void NotifyRequestStarted(TimeSpan timeout);

    public abstract void NotifyRequestSuccess();

    public abstract void NotifyRequestSuccess(WebRequestEventArgs args);

    public abstract void NotifyRequestError();

    protected abstract void Dispose(bool disposing);
}
