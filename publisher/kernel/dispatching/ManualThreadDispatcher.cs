using Quenza.Core.ErrorHandling;

namespace Quenza.Core.Util;

/// <summary>Queues actions until <see cref="ProcessQueue"/> is called.</summary>
public class ManualThreadDispatcher : PortableThreadDispatcher<ManualThreadDispatcher>
{
    private readonly Lock _lock = new();
    private readonly Queue<QueuedAction> _queuedActions = new();
    private readonly Thread? _ownerThread;

    /// <param name="invokeOnThisThread">Whether actions invoked on the thread that creates the dispatcher run immediately.</param>
    /// <param name="timerFactory">Creates the timers, or null to use thread pool timers.</param>
    /// <param name="heartBeatFactory">Creates the heartbeats, or null to use thread pool heartbeats.</param>
    public ManualThreadDispatcher(
        bool invokeOnThisThread, ITimerFactory? timerFactory = null, IHeartBeatFactory? heartBeatFactory = null)
        : base(timerFactory, heartBeatFactory) => _ownerThread = invokeOnThisThread ? Thread.CurrentThread : null;

    public bool HasQueuedActions => _queuedActions.Count > 0;

    /// <summary>
    /// Runs the queued actions on the calling thread until the queue is empty. This includes actions added in the meantime.
    /// </summary>
    public void ProcessQueue()
    {
        if (!Preconditions.False(IsDisposed, "disposed"))
        {
            return;
        }

        while (TryDequeue(out var queued))
        {
            Run(queued.Run);
        }
    }

    protected override void Dispose(bool disposing)
    {
        QueuedAction[] droppedActions;
        lock (_lock)
        {
            if (IsDisposed)
            {
                return;
            }

            IsDisposed = true;
            droppedActions = [.. _queuedActions];
        }

        foreach (var queued in droppedActions)
        {
            queued.OnDropped?.Invoke();
        }
    }

    internal override bool TryInvoke(Action action, Action? onDropped = null)
    {
        if (_ownerThread == Thread.CurrentThread && !IsDisposed)
        {
            Run(action);
            return true;
        }

        lock (_lock)
        {
            if (IsDisposed)
            {
                return false;
            }

            _queuedActions.Enqueue(new QueuedAction(action, onDropped));
            return true;
        }
    }

    private bool TryDequeue(out QueuedAction queued)
    {
        lock (_lock)
        {
            return _queuedActions.TryDequeue(out queued);
        }
    }
}
