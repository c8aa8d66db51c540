using Nexo;

namespace Quenza.Core.Util;

/// <summary>A heartbeat that is raised immediately and then periodically. The dispatcher calls the subscribers.</summary>
public class TimerHeartBeat : IHeartBeat
{
    private readonly ThreadDispatcherBase _threadDispatcher;
    private readonly Action _raise;
    private readonly Action _forget;
    private readonly IDisposable _timer;
    private int _isWaiting;
    private bool _isDisposed;

    public TimerHeartBeat(ThreadDispatcherBase threadDispatcher, TimeSpan delay)
    {
        _threadDispatcher = threadDispatcher;
        _raise = Raise;
        _forget = () => _isWaiting = 0;
        _timer = Clock.Source.CreateTimer(static self => ((TimerHeartBeat)self!).Tick(), this, TimeSpan.Zero, delay);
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
    private void Tick()
    {
        if (_threadDispatcher.IsDisposed)
        {
            // Does not run the action, but logs that the dispatcher is disposed.
            _threadDispatcher.Invoke(_raise);
            return;
        }

        var isAlreadyQueued = Interlocked.Exchange(ref _isWaiting, 1) == 1;
        if (isAlreadyQueued)
        {
            return;
        }

        var isAccepted = _threadDispatcher.TryInvoke(_raise, lost: _forget);
        if (!isAccepted)
        {
            _isWaiting = 0;
        }
    }

    private void Raise()
    {
        _isWaiting = 0;
        HeartBeat?.Invoke();
    }
}

/// <summary>Creates heartbeats that use the thread pool.</summary>
public class TimerHeartBeatFactory : IHeartBeatFactory
{
    public IHeartBeat CreateTimerHeartBeat(ThreadDispatcherBase threadDispatcher, TimeSpan delay) =>
        new TimerHeartBeat(threadDispatcher, delay);
}
