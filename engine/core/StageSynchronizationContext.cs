using System.Reflection;

namespace Nexo;

/// <summary>The synchronization context of the game or of one overlay. Posted callbacks run in its next frame.</summary>
internal sealed class StageSynchronizationContext : SynchronizationContext
{
    private readonly Lock _gate = new();
    private List<(SendOrPostCallback Callback, object? State)> _queuedCallbacks = [];
    private List<(SendOrPostCallback Callback, object? State)> _runningCallbacks = [];
    private StageSynchronizationContext? _successor;

    public override SynchronizationContext CreateCopy() => this;

    public override void Post(SendOrPostCallback callback, object? state)
    {
        lock (_gate)
        {
            if (_successor == null)
            {
                _queuedCallbacks.Add((callback, state));
                return;
            }
        }

        _successor.Post(callback, state);
    }

    public override void Send(SendOrPostCallback callback, object? state)
    {
        if (MainThread.IsCurrent)
        {
            callback(state);
            return;
        }

        using var done = new ManualResetEventSlim();
        Exception? failure = null;
        Post(_ =>
        {
            try
            {
                callback(state);
            }
            catch (Exception e)
            {
                failure = e;
            }
            finally
            {
                done.Set();
            }
        }, state: null);
        done.Wait();
        if (failure != null)
        {
            throw new TargetInvocationException(failure);
        }
    }

    /// <summary>Runs the queued callbacks. Callbacks that are posted in the meantime wait for the next frame.</summary>
    public void RunQueued()
    {
        lock (_gate)
        {
            if (_queuedCallbacks.Count == 0)
            {
                return;
            }

            (_queuedCallbacks, _runningCallbacks) = (_runningCallbacks, _queuedCallbacks);
        }

        foreach (var (callback, state) in _runningCallbacks)
        {
            try
            {
                callback(state);
            }
            catch (Exception e)
            {
                EngineConsole.LogException(e);
            }
        }

        _runningCallbacks.Clear();
    }

    /// <summary>Passes all queued and future callbacks on to another context, so that they still run after an overlay has ended.</summary>
    public void TransferTo(StageSynchronizationContext successor)
    {
        // All callbacks are passed on inside the lock, so that new ones from other threads cannot overtake them.
        lock (_gate)
        {
            _successor = successor;
            foreach (var (callback, state) in _queuedCallbacks)
            {
                successor.Post(callback, state);
            }

            _queuedCallbacks.Clear();
        }
    }
}
