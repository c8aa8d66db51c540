using Nexo;

namespace Quenza.Core.Util;

/// <summary>Raises an event periodically, for the first time as soon as the heartbeat has been created.</summary>
/// <remarks>Subscribers are called through the dispatcher that is passed to the constructor.</remarks>
public class TimerHeartBeat : IHeartBeat
{
    private readonly ThreadDispatcherBase _threadDispatcher;
    private readonly Action _raiseHeartBeat;
    private readonly Action _markAsNotQueued;
    private readonly IDisposable _timer;
    private int _isQueued;
    private bool _isDisposed;

    public TimerHeartBeat(ThreadDispatcherBase threadDispatcher, TimeSpan delay)
    {
        _threadDispatcher = threadDispatcher;
        _raiseHeartBeat = RaiseHeartBeat;
        _markAsNotQueued = () => _isQueued = 0;
        _timer = Clock.Source.CreateTimer(static self => ((TimerHeartBeat)self!).QueueHeartBeat(), this, TimeSpan.Zero, delay);
    }

    public event Action? HeartBeat;

    public virtual void Dispose()
    {
        Dispose(true);
        GC.SuppressFinalize(this);
    }

    protected virtual void Dispose(bool disposing)
    {
        if (_isDisposed)
        {
            return;
        }

        if (disposing)
        {
            _timer.Dispose();
        }

        _isDisposed = true;
    }

    /// <summary>Queues a heartbeat unless one is already queued, so that heartbeats never fill the dispatcher's queue.</summary>
    private void QueueHeartBeat()
    {
        if (_threadDispatcher.IsDisposed)
        {
            // This does not run the action, but logs that the dispatcher has been disposed.
            _threadDispatcher.Invoke(_raiseHeartBeat);
            return;
        }

        var isAlreadyQueued = Interlocked.Exchange(ref _isQueued, 1) == 1;
        if (isAlreadyQueued)
        {
            return;
        }

        var isAccepted = _threadDispatcher.TryInvoke(_raiseHeartBeat, onDropped: _markAsNotQueued);
        if (!isAccepted)
        {
            _isQueued = 0;
        }
    }

    private void RaiseHeartBeat()
    {
        _isQueued = 0;
        HeartBeat?.Invoke();
    }
}

/// <summary>Creates heartbeats that are driven by a timer of the thread pool, and therefore need no engine.</summary>
public class TimerHeartBeatFactory : IHeartBeatFactory
{
    public IHeartBeat CreateTimerHeartBeat(ThreadDispatcherBase threadDispatcher, TimeSpan delay) =>
        new TimerHeartBeat(threadDispatcher, delay);
}
