using System.Reflection;

namespace Nexo;

/// <summary>What other threads have handed over to a stage, and what is awaited there; it runs in the stage's frames.</summary>
internal sealed class PostedWork : SynchronizationContext
{
    private readonly Lock _gate = new();
    private List<(SendOrPostCallback Callback, object? State)> _waiting = [];
    private List<(SendOrPostCallback Callback, object? State)> _running = [];
    private PostedWork? _heir;

    public override SynchronizationContext CreateCopy() => this;

    public override void Post(SendOrPostCallback d, object? state)
    {
        lock (_gate)
        {
            if (_heir == null)
            {
                _waiting.Add((d, state));
                return;
            }
        }

        _heir.Post(d, state);
    }

    public override void Send(SendOrPostCallback d, object? state)
    {
        if (MainThread.IsCurrent)
        {
            d(state);
            return;
        }

        using var done = new ManualResetEventSlim();
        Exception? failure = null;
        Post(_ =>
        {
            try
            {
                d(state);
            }
            catch (Exception e)
            {
                failure = e;
            }
            finally
            {
                done.Set();
            }
        }, null);
        done.Wait();
        if (failure != null)
        {
            throw new TargetInvocationException(failure);
        }
    }

    /// <summary>Runs what was posted before this turn; what is posted meanwhile waits for the next one.</summary>
    public void Run()
    {
        lock (_gate)
        {
            if (_waiting.Count == 0)
            {
                return;
            }

            (_waiting, _running) = (_running, _waiting);
        }

        foreach (var (callback, state) in _running)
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

        _running.Clear();
    }

    /// <summary>Lets another queue take the work that waits here and all that is still to come, so that nobody waits for ever.</summary>
    public void HandOver(PostedWork heir)
    {
        lock (_gate)
        {
            _heir = heir;
        }

        foreach (var (callback, state) in _waiting)
        {
            heir.Post(callback, state);
        }

        _waiting.Clear();
    }
}
