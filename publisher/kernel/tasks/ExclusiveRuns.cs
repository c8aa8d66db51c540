namespace Quenza.Core.Tasks;

/// <summary>
/// Runs task creators one at a time: the next one is called when the task before it has ended and those who waited for it have
/// been told. No creator runs while the lock is held.
/// </summary>
/// <param name="gate">Guards the queue; an owner of several queues shares one lock among them.</param>
/// <param name="emptied">Called under the lock when nothing is left to run.</param>
internal sealed class ExclusiveRuns(Lock gate, Action? emptied = null)
{
    private readonly Queue<Func<Task>> _runs = new(2);

    /// <summary>Adds a run that ends the given source; true when nothing was running and the caller must <see cref="Pump"/>.</summary>
    public bool Enqueue<T>(Func<Task> taskCreator, TaskCompletionSource<T> source)
    {
        lock (gate)
        {
            _runs.Enqueue(() => Run(taskCreator, source));
            return _runs.Count == 1;
        }
    }

    /// <summary>Runs what is queued until nothing is left, each run on the thread that ended the one before.</summary>
    public async Task Pump()
    {
        for (var next = First(); next != null; next = Next())
        {
            await next().End();
        }
    }

    private static async Task Run<T>(Func<Task> taskCreator, TaskCompletionSource<T> source)
    {
        var task = Create(taskCreator);
        await task.End();
        source.TryMarshalResults(task);
    }

    private static Task Create(Func<Task> taskCreator)
    {
        try
        {
            return taskCreator() ?? throw new InvalidOperationException("The task creator returned no task");
        }
        catch (Exception e)
        {
            return Task.FromException(e);
        }
    }

    private Func<Task> First()
    {
        lock (gate)
        {
            return _runs.Peek();
        }
    }

    private Func<Task>? Next()
    {
        lock (gate)
        {
            _runs.Dequeue();
            if (_runs.TryPeek(out var next))
            {
                return next;
            }

            emptied?.Invoke();
            return null;
        }
    }
}
