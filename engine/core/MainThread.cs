namespace Nexo;

/// <summary>The one thread on which the game runs, and the way for others to hand work over to it.</summary>
public static class MainThread
{
    private static readonly Lock Gate = new();
    private static readonly Context Synchronization = new();
    private static List<(SendOrPostCallback Callback, object? State)> _waiting = [];
    private static List<(SendOrPostCallback Callback, object? State)> _running = [];
    private static int _id;

    static MainThread() => ProcessState.OnReset(() =>
    {
        lock (Gate)
        {
            _waiting.Clear();
        }
    });

    /// <summary>Whether the caller is on the main thread. May be asked from any thread.</summary>
    public static bool IsCurrent => Environment.CurrentManagedThreadId == _id;

    /// <summary>Makes the calling thread the main thread and installs its synchronization context; hosts call it first of all.</summary>
    public static void Claim()
    {
        _id = Environment.CurrentManagedThreadId;
        SynchronizationContext.SetSynchronizationContext(Synchronization);
    }

    /// <summary>Runs an action on the main thread at its next turn, in the order of posting, never inside this call. Any thread.</summary>
    public static void Post(Action action) => Synchronization.Post(static state => ((Action)state!)(), action);

    /// <summary>Throws when the caller is on another thread; a blocking hand-over could wait for itself.</summary>
    public static void Demand(string operation)
    {
        if (!IsCurrent)
        {
            throw new InvalidOperationException($"{operation} can only be called from the main thread.");
        }
    }

    /// <summary>Runs what was posted before this turn; what is posted meanwhile waits for the next one.</summary>
    internal static void RunPosted()
    {
        lock (Gate)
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

    private sealed class Context : SynchronizationContext
    {
        public override SynchronizationContext CreateCopy() => this;

        public override void Post(SendOrPostCallback d, object? state)
        {
            lock (Gate)
            {
                _waiting.Add((d, state));
            }
        }

        public override void Send(SendOrPostCallback d, object? state)
        {
            if (IsCurrent)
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
                throw new System.Reflection.TargetInvocationException(failure);
            }
        }
    }
}
