namespace Quenza.Core.Util;

/// <summary>Determines on which thread and in which order callbacks run. All members can be called from any thread.</summary>
public abstract class ThreadDispatcherBase : IDisposable
{
    private volatile bool _isDisposed;

    public bool IsDisposed
    {
        get => _isDisposed;
        set => _isDisposed = value;
    }

    /// <summary>Runs an action on the thread determined by the dispatcher, either immediately or later.</summary>
    /// <remarks>If the dispatcher has been disposed, logs a message and does not run the action.</remarks>
    public abstract void Invoke(Action action);

    /// <summary>Starts a timer that runs an action once. Returns null if the dispatcher has been disposed.</summary>
    public abstract ITimer? StartTimer(TimeSpan delay, Action action);

    /// <summary>Returns an object that raises an event periodically, or null if the dispatcher has been disposed.</summary>
    public abstract IHeartBeat? GenerateHeartBeat();

    public virtual void Dispose()
    {
        Dispose(true);
        GC.SuppressFinalize(this);
    }

    protected abstract void Dispose(bool disposing);

    /// <summary>Runs an action like <see cref="Invoke"/>, and returns whether the dispatcher accepted the action.</summary>
    /// <param name="onDropped">
    /// Called if the action was accepted, but the dispatcher was disposed before the action ran. If another queued action disposes the
    /// dispatcher, this action can still run afterwards.
    /// </param>
    internal virtual bool TryInvoke(Action action, Action? onDropped = null)
    {
        if (IsDisposed)
        {
            return false;
        }

        Invoke(action);
        return true;
    }
}
