using Quenza.Core.QLogger;

namespace Quenza.Core.Util;

/// <summary>Runs actions one after another on worker threads, in call order.</summary>
/// <remarks>
/// An action invoked by another action of the same dispatcher runs immediately. New actions are dropped while the queue is full.
/// </remarks>
public class SingleThreadDispatcher : PortableThreadDispatcher<SingleThreadDispatcher>
{
    public const int DefaultMaxQueueSize = 1000;

    private readonly Lock _lock = new();
    private readonly int _maxQueueSize;
    private int _queueSize;
    private Task _lastTask = Task.CompletedTask;
    private volatile int _runningThreadId;

    public SingleThreadDispatcher(
        int maxQueueSize = DefaultMaxQueueSize, ITimerFactory? timerFactory = null, IHeartBeatFactory? heartBeatFactory = null)
        : base(timerFactory, heartBeatFactory) => _maxQueueSize = maxQueueSize;

    private bool IsRunningOnThisThread => _runningThreadId == Environment.CurrentManagedThreadId;

    /// <summary>Blocks until the most recently queued action has finished.</summary>
    /// <remarks>Returns immediately if called by an action of this dispatcher, because the action would wait for itself.</remarks>
    public virtual void WaitToFinish()
    {
        if (IsRunningOnThisThread)
        {
            return;
        }

        Task lastTask;
        lock (_lock)
        {
            lastTask = _lastTask;
        }

        // Task.Wait could run the action on this thread, but waiting for the handle cannot.
        ((IAsyncResult)lastTask).AsyncWaitHandle.WaitOne();

        if (lastTask.Exception is { } exception)
        {
            var innerException = exception.InnerException;
            Log<SingleThreadDispatcher>.Error(
                exception,
                "Exception thrown during lastTask.Wait().  {0} {1}",
                innerException?.Message ?? "",
                innerException?.StackTrace ?? "Unknown");
        }
    }

    protected override void Dispose(bool disposing)
    {
        if (IsDisposed)
        {
            return;
        }

        if (disposing)
        {
            // Once disposed, the dispatcher would reject the actions that a running action invokes.
            WaitToFinish();
        }

        IsDisposed = true;
    }

    /// <summary>Queues an action. Accepted actions always run, so <paramref name="onDropped"/> is never called.</summary>
    internal override bool TryInvoke(Action action, Action? onDropped = null)
    {
        if (IsDisposed)
        {
            return false;
        }

        if (IsRunningOnThisThread)
        {
            Run(action);
            return true;
        }

        lock (_lock)
        {
            if (_queueSize >= _maxQueueSize)
            {
                return false;
            }

            _queueSize++;
            _lastTask = _lastTask.ContinueWith(
                (_, queuedAction) => RunQueuedAction((Action)queuedAction!),
                action,
                CancellationToken.None,
                TaskContinuationOptions.None,
                TaskScheduler.Default);
        }

        return true;
    }

    private void RunQueuedAction(Action action)
    {
        _runningThreadId = Environment.CurrentManagedThreadId;
        try
        {
            Run(action);
        }
        finally
        {
            _runningThreadId = 0;
            lock (_lock)
            {
                _queueSize--;
            }
        }
    }
}
