namespace Quenza.Core.Net;

/// <summary>Base class of services that determine whether the device is online.</summary>
public abstract class NetStatusBase : IDisposable
{
    public abstract event EventHandler? WentOnline;

    public abstract event EventHandler? WentOffline;

    /// <summary>Raised after <see cref="WentOnline"/> or <see cref="WentOffline"/>.</summary>
    public abstract event EventHandler? StatusChanged;

    /// <summary>Raised whenever the device's online status has been determined, even if it has not changed.</summary>
    public abstract event EventHandler? ConnectionUpdated;

    /// <summary>Raised when the device's online status has been determined for the first time.</summary>
    public abstract event EventHandler? FirstCheckPerformed;

    /// <summary>Whether the device is online. False until the status has been determined.</summary>
    public abstract bool IsOnline { get; set; }

    /// <summary>Whether a running request is unusually slow, or the last request was.</summary>
    public abstract bool IsLagging { get; }

    public virtual void Dispose()
    {
        Dispose(true);
        GC.SuppressFinalize(this);
    }

    public abstract Task WaitUntilOnline();

    /// <summary>Calls the action with true when the device is online, or with false after the timeout.</summary>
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
