using System.Collections;
using Nexo;
using Quenza.Core.Util;
using ITimer = Quenza.Core.Util.ITimer;

namespace Quenza.Core.NexoUtil;

/// <summary>Runs a dispatcher's actions in the engine's frames. Other threads only ever wait for an entry in its queue.</summary>
public class NexoThreadDispatcherScript : Component
{
    private readonly Lock _gate = new();
    private Queue<QueuedAction> _writeQueue = new();
    private Queue<QueuedAction> _readQueue = new();
    private volatile bool _isDestroyed;

    public bool IsDestroyed => _isDestroyed;

    /// <summary>Beaten once a frame after the frame's actions.</summary>
    public ManualHeartBeat? HeartBeat { get; set; }

    /// <summary>The thread on which actions run at once.</summary>
    public Thread? NexoThread { get; set; }

    /// <summary>Whether the caller is on that thread; setting it makes the caller's thread that one, or none.</summary>
    public bool IsNexoThread
    {
        get => NexoThread == Thread.CurrentThread;
        set => NexoThread = value ? Thread.CurrentThread : null;
    }

    /// <summary>A routine that runs an action once after a time.</summary>
    public static IEnumerator RunAfter(TimeSpan delay, Action action)
    {
        yield return Wait.Seconds((float)delay.TotalSeconds);
        action();
    }

    public void Invoke(Action action) => TryInvoke(action, null);

    public ITimer StartTimer(TimeSpan delay, Action action) => new NexoTimer(delay, action, this);

    internal bool TryInvoke(Action action, Action? lost)
    {
        if (IsNexoThread)
        {
            SafeAction.Run<NexoThreadDispatcher>(action);
            return true;
        }

        lock (_gate)
        {
            if (_isDestroyed)
            {
                return false;
            }

            _writeQueue.Enqueue(new QueuedAction(action, lost));
            return true;
        }
    }

    internal void End()
    {
        if (IsAlive)
        {
            StopRoutines();
            Object.DestroyNow();
        }
    }

    protected override void OnUpdate()
    {
        lock (_gate)
        {
            if (_writeQueue.Count > 0)
            {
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
        QueuedAction[] left;
        lock (_gate)
        {
            _isDestroyed = true;
            left = [.. _readQueue, .. _writeQueue];
        }

        foreach (var queued in left)
        {
            queued.Lost?.Invoke();
        }
    }
}
