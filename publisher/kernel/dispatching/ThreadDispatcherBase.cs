namespace Quenza.Core.Util;

/// <summary>Decides on which thread, and in which order, callbacks run. All members may be called from any thread.</summary>
public abstract class ThreadDispatcherBase : IDisposable
{
    private volatile bool _isDisposed;

    public bool IsDisposed
    {
        get => _isDisposed;
        set => _isDisposed = value;
    }

    /// <summary>Runs an action by this dispatcher's rule; a disposed dispatcher refuses it with a log line.</summary>
    public abstract void Invoke(Action action);

    /// <summary>Starts a timer that runs an action once; none when the dispatcher is disposed.</summary>
    public abstract ITimer? StartTimer(TimeSpan delay, Action action);

    /// <summary>A periodic beat; none when the dispatcher is disposed.</summary>
    public abstract IHeartBeat? GenerateHeartBeat();

    public virtual void Dispose()
    {
        Dispose(true);
        GC.SuppressFinalize(this);
    }

    protected abstract void Dispose(bool disposing);

    /// <summary>
    /// Runs an action that somebody waits for. False when it is refused; <paramref name="lost"/> is called when it was
    /// accepted and the dispatcher ends before its turn. Both may happen to an action that runs at that very moment.
    /// </summary>
    internal virtual bool TryInvoke(Action action, Action? lost = null)
    {
        if (IsDisposed)
        {
            return false;
        }

        Invoke(action);
        return true;
    }
}
