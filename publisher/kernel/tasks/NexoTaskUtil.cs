using System.Collections;
using Nexo;
using Quenza.Core.ErrorHandling;
using Quenza.Core.Util;

namespace Quenza.Core.Tasks;

/// <summary>Converts engine coroutines to tasks, and tasks to coroutines. Must be used on the main thread.</summary>
/// <remarks>Cancellation tokens can be cancelled on any thread.</remarks>
public static class NexoTaskUtil
{
    private const int MaxCoroutines = 256;
    private static readonly Lock RegistryLock = new();
    private static readonly Dictionary<Guid, RunningCoroutine> RunningCoroutines = [];

    static NexoTaskUtil() => StaticState.OnReset(CancelAll);

    public static INexoTaskRunner Runner => NexoTaskRunnerProvider.GetOrCreateInstance();

    /// <summary>Runs a coroutine. The returned task ends with the coroutine, and fails if the coroutine throws an exception.</summary>
    public static Task RunNexoCoroutine(IEnumerator coroutine, CancellationToken cancellationToken = default)
    {
        var runner = Runner;
        var coroutineId = Guid.NewGuid();
        var coroutineTask = new CoroutineTask(coroutine, cancellationToken);
        var steps = coroutineTask.Run();
        if (!Register(coroutineId, new RunningCoroutine(steps, coroutineTask.Cancel)))
        {
            return Task.FromException(new InvalidOperationException("Too many Nexo coroutines are created."));
        }

        coroutineTask.Task.ContinueWhenEnded(() => Unregister(coroutineId));
        coroutineTask.LinkCancellationToken();

        var isDone = runner.RunCoroutine(steps).IsDone;
        if (isDone)
        {
            // Either the coroutine has finished, so this call has no effect, or a disabled runner has rejected it.
            coroutineTask.Cancel();
        }

        return coroutineTask.Task;
    }

    /// <summary>
    /// Returns a coroutine that ends when the task has ended or the timeout has elapsed. Returns null if too many coroutines are running.
    /// </summary>
    public static Coroutine? ToNexoCoroutine(Task task, TimeSpan? timeout = null)
    {
        var runner = Runner;
        var coroutineId = Guid.NewGuid();
        var coroutine = new RunningCoroutine(WaitForTask(task, timeout, () => Unregister(coroutineId)), Cancel: null);
        if (!Register(coroutineId, coroutine))
        {
            return null;
        }

        coroutine.WaitCoroutine = runner.RunCoroutine(coroutine.Steps);
        return coroutine.WaitCoroutine;
    }

    /// <summary>Advances every running coroutine by one step. Used by hosts that do not run frames.</summary>
    public static void PumpNexoCoroutines()
    {
        RunningCoroutine[] coroutines;
        lock (RegistryLock)
        {
            coroutines = [.. RunningCoroutines.Values];
        }

        foreach (var coroutine in coroutines)
        {
            coroutine.Steps.MoveNext();
        }
    }

    /// <summary>Destroys the coroutine runner, and cancels the tasks of all running coroutines.</summary>
    public static void Cleanup()
    {
        NexoTaskRunnerProvider.Cleanup();
        CancelAll();
    }

    /// <summary>Cancels the tasks of all coroutines. Called when the engine has stopped the coroutines of the runner.</summary>
    internal static void CancelAll()
    {
        KeyValuePair<Guid, RunningCoroutine>[] coroutines;
        lock (RegistryLock)
        {
            coroutines = [.. RunningCoroutines];
        }

        foreach (var (id, coroutine) in coroutines)
        {
            if (coroutine.Cancel != null)
            {
                coroutine.Cancel();
            }
            else
            {
                // A coroutine that only waits for a task has no task of its own to cancel.
                Unregister(id);
            }
        }
    }

    private static bool Register(Guid id, RunningCoroutine coroutine)
    {
        int count;
        bool isAdded;
        lock (RegistryLock)
        {
            if (RunningCoroutines.Count >= MaxCoroutines)
            {
                RemoveStopped();
            }

            count = RunningCoroutines.Count;
            isAdded = count < MaxCoroutines && RunningCoroutines.TryAdd(id, coroutine);
        }

        return Preconditions.True(count < MaxCoroutines, "Too many Nexo coroutines are created {0}", count) && isAdded;
    }

    /// <summary>Removes coroutines that were stopped by their callers, because a stopped coroutine cannot remove itself.</summary>
    private static void RemoveStopped()
    {
        foreach (var (id, coroutine) in RunningCoroutines)
        {
            if (coroutine.WaitCoroutine is { IsDone: true })
            {
                RunningCoroutines.Remove(id);
            }
        }
    }

    private static void Unregister(Guid id)
    {
        int countBefore;
        int countAfter;
        bool isRemoved;
        lock (RegistryLock)
        {
            countBefore = RunningCoroutines.Count;
            isRemoved = RunningCoroutines.Remove(id);
            countAfter = RunningCoroutines.Count;
        }

        // An empty registry is not an error, because CancelAll may already have removed the coroutine.
        Preconditions.True(
            isRemoved || countBefore == 0,
            "Nexo coroutine not removed by guid: {0} - {1} == {2}",
            id,
            countBefore,
            countAfter);
    }

    private static IEnumerator WaitForTask(Task task, TimeSpan? timeout, Action onEnd)
    {
        var startTime = TimeUtil.CurrentDateTime();
        while (!task.IsCompleted)
        {
            var now = TimeUtil.CurrentDateTime();
            if (now - startTime > timeout)
            {
                break;
            }

            if (now < startTime)
            {
                // The system clock was set back. Restart the timeout, which would otherwise be too long.
                startTime = now;
            }

            yield return null;
        }

        onEnd();
    }

    /// <param name="Cancel">Cancels the coroutine's task. Null for a coroutine that waits for a task.</param>
    private sealed record RunningCoroutine(IEnumerator Steps, Action? Cancel)
    {
        /// <summary>The coroutine that waits for a task, or null. Callers can stop it.</summary>
        public Coroutine? WaitCoroutine { get; set; }
    }
}
