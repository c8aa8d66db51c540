using System.Collections;
using Nexo;
using Quenza.Core.ErrorHandling;
using Quenza.Core.Util;

namespace Quenza.Core.Tasks;

/// <summary>Converts coroutines of the engine to tasks, and tasks to coroutines. Must be used on the main thread.</summary>
/// <remarks>Cancellation tokens can be cancelled on any thread.</remarks>
public static class NexoTaskUtil
{
    private const int MaxCoroutines = 256;
    private static readonly Lock RegistryGate = new();
    private static readonly Dictionary<Guid, Entry> Registry = [];

    static NexoTaskUtil() => ProcessState.OnReset(EndAll);

    public static INexoTaskRunner Runner => NexoTaskRunnerProvider.GetOrCreateInstance();

    /// <summary>Runs a coroutine. The returned task ends with the coroutine, and fails if the coroutine throws an exception.</summary>
    public static Task RunNexoCoroutine(IEnumerator routine, CancellationToken cancellationToken = default)
    {
        var runner = Runner;
        var id = Guid.NewGuid();
        var run = new RoutineTask(routine, cancellationToken);
        var steps = run.Run();
        if (!Register(id, new Entry(steps, run.Cancel)))
        {
            return Task.FromException(new InvalidOperationException("Too many Nexo coroutines are created."));
        }

        run.Task.OnEnd(() => Unregister(id));
        run.Watch();
        if (runner.RunCoroutine(steps).IsDone)
        {
            // Has run through, or was refused by a runner that is switched off.
            run.Cancel();
        }

        return run.Task;
    }

    /// <summary>Returns a coroutine that ends when the task has ended or the timeout has passed, or null if too many coroutines are running.</summary>
    public static Routine? ToNexoCoroutine(Task task, TimeSpan? timeout = null)
    {
        var runner = Runner;
        var id = Guid.NewGuid();
        var entry = new Entry(WaitFor(task, timeout, () => Unregister(id)), null);
        return Register(id, entry) ? entry.Wait = runner.RunCoroutine(entry.Steps) : null;
    }

    /// <summary>Advances every running coroutine by one step. Used by hosts that run no frames.</summary>
    public static void PumpNexoCoroutines()
    {
        Entry[] entries;
        lock (RegistryGate)
        {
            entries = [.. Registry.Values];
        }

        foreach (var entry in entries)
        {
            entry.Steps.MoveNext();
        }
    }

    /// <summary>Destroys the runner and cancels the tasks of all running coroutines.</summary>
    public static void Cleanup()
    {
        NexoTaskRunnerProvider.Cleanup();
        EndAll();
    }

    /// <summary>Cancels the tasks of all coroutines. Called when the engine has stopped the coroutines of the runner.</summary>
    internal static void EndAll()
    {
        KeyValuePair<Guid, Entry>[] entries;
        lock (RegistryGate)
        {
            entries = [.. Registry];
        }

        foreach (var (id, entry) in entries)
        {
            if (entry.Cancel != null)
            {
                entry.Cancel();
            }
            else
            {
                Unregister(id);
            }
        }
    }

    private static bool Register(Guid id, Entry entry)
    {
        int count;
        lock (RegistryGate)
        {
            if (Registry.Count >= MaxCoroutines)
            {
                ForgetStopped();
            }

            count = Registry.Count;
            if (count < MaxCoroutines)
            {
                return Registry.TryAdd(id, entry);
            }
        }

        return Preconditions.True(false, "Too many Nexo coroutines are created {0}", count);
    }

    /// <summary>Removes coroutines that their callers have stopped, because a stopped coroutine cannot remove itself.</summary>
    private static void ForgetStopped()
    {
        foreach (var (id, entry) in Registry)
        {
            if (entry.Wait is { IsDone: true })
            {
                Registry.Remove(id);
            }
        }
    }

    private static void Unregister(Guid id)
    {
        int before;
        int after;
        lock (RegistryGate)
        {
            before = Registry.Count;
            Registry.Remove(id);
            after = Registry.Count;
        }

        Preconditions.True(before == 0 || after < before, "Nexo coroutine not removed by guid: {0} - {1} == {2}", id, before, after);
    }

    private static IEnumerator WaitFor(Task task, TimeSpan? timeout, Action end)
    {
        var start = TimeUtil.CurrentDateTime();
        while (!task.IsCompleted)
        {
            var now = TimeUtil.CurrentDateTime();
            if (now - start > timeout)
            {
                break;
            }

            // A clock that was set back must not prolong the wait until it has caught up.
            start = now < start ? now : start;
            yield return null;
        }

        end();
    }

    private sealed record Entry(IEnumerator Steps, Action? Cancel)
    {
        /// <summary>The handle of a wait, which its caller may stop.</summary>
        public Routine? Wait { get; set; }
    }
}
