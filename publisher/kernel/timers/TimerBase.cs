using Quenza.Core.ErrorHandling;

namespace Quenza.Core.Util;

/// <summary>Base class of timers that run one action. Constructors of derived classes must start the timer.</summary>
public abstract class TimerBase : ITimer, IDisposable
{
    private volatile bool _isDisposed;

    protected TimerBase(TimeSpan delay, Action action) => TimerAction = action;

    protected Action TimerAction { get; }

    protected bool IsDisposed => _isDisposed;

    public virtual void Cancel() => Preconditions.False(_isDisposed, "disposed");

    public void RestartWithTime(TimeSpan newTime)
    {
        if (Preconditions.False(_isDisposed, "disposed"))
        {
            Cancel();
            StartTimer(newTime);
        }
    }

    /// <summary>Restarts the timer with a new delay in seconds.</summary>
    public void RestartWithTime(float newTime)
    {
        if (Preconditions.False(_isDisposed, "disposed"))
        {
            RestartWithTime(TimeSpan.FromSeconds(newTime));
        }
    }

    public virtual void Dispose()
    {
        Dispose(true);
        GC.SuppressFinalize(this);
    }

    protected abstract void StartTimer(TimeSpan newDelay);

    protected virtual void Dispose(bool disposing)
    {
        if (_isDisposed)
        {
            return;
        }

        if (disposing)
        {
            Cancel();
        }

        _isDisposed = true;
    }
}
