using System.Collections;
using Nexo;
using Quenza.Core.Util;
using ITimer = Quenza.Core.Util.ITimer;

namespace Quenza.Core.NexoUtil;

/// <summary>Runs the actions of a <see cref="NexoThreadDispatcher"/> in each engine frame.</summary>
/// <remarks>Other threads only add actions to a queue. They never wait for an action to run.</remarks>
public class NexoThreadDispatcherScript : Component
{
    private readonly Lock _lock = new();
    private Queue<QueuedAction> _writeQueue = new();
    private Queue<QueuedAction> _readQueue = new();
    private volatile bool _isDestroyed;

    public bool IsDestroyed => _isDestroyed;

    /// <summary>The heartbeat, which raises its event once per frame, after the actions queued for this frame have run.</summary>
    public ManualHeartBeat? HeartBeat { get; set; }

    /// <summary>The thread on which actions run immediately, or null to queue the actions of all threads.</summary>
    public Thread? NexoThread { get; set; }

    /// <summary>
    /// Whether the calling thread is <see cref="NexoThread"/>. Setting true stores the calling thread there, and setting false stores null.
    /// </summary>
    public bool IsNexoThread
    {
        get => NexoThread == Thread.CurrentThread;
        set => NexoThread = value ? Thread.CurrentThread : null;
    }

    /// <summary>Returns a coroutine that runs an action once after a delay.</summary>
    public static IEnumerator RunAfter(TimeSpan delay, Action action)
    {
        yield return Wait.Seconds((float)delay.TotalSeconds);
        action();
    }

    public void Invoke(Action action) => TryInvoke(action, null);

    public ITimer StartTimer(TimeSpan delay, Action action) => new NexoTimer(delay, action, this);

    internal bool TryInvoke(Action action, Action? onDropped)
    {
        if (IsNexoThread)
        {
            SafeAction.Run<NexoThreadDispatcher>(action);
            return true;
        }

        lock (_lock)
        {
            if (_isDestroyed)
            {
                return false;
            }

            _writeQueue.Enqueue(new QueuedAction(action, onDropped));
            return true;
        }
    }

    internal void StopAndDestroy()
    {
        if (IsAlive)
        {
            StopCoroutines();
            Object.DestroyNow();
        }
    }

    protected override void OnUpdate()
    {
        lock (_lock)
        {
            if (_writeQueue.Count > 0)
            {
                // Actions added while this frame is running its actions must wait for the next frame.
                (_writeQueue, _readQueue) = (_readQueue, _writeQueue);
            }
        }

        while (_readQueue.TryDequeue(out var queued))
        {
            SafeAction.Run<NexoThreadDispatcher>(queued.Run);
        }

        HeartBeat?.Pump();
    }

    protected override void OnDestroyed()
    {
        QueuedAction[] droppedActions;
        lock (_lock)
        {
            _isDestroyed = true;
            droppedActions = [.. _readQueue, .. _writeQueue];
        }

        foreach (var queued in droppedActions)
        {
            queued.OnDropped?.Invoke();
        }
    }
}
