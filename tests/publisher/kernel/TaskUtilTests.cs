using Nexo;
using Quenza.Core.NexoUtil;
using Quenza.Core.Tasks;
using Quenza.Core.Util;
using Xunit;

namespace Publisher.Tests.Kernel;

public class TaskUtilTests : PublisherTestBase
{
    [Fact]
    public void ADelayEndsOnItsDispatcherOrImmediatelyIfThatIsDisposed()
    {
        using var dispatcher = new ManualThreadDispatcher(invokeOnThisThread: false);
        using var cancellation = new CancellationTokenSource();
        var delay = TaskUtil.Delay(TimeSpan.FromSeconds(1), dispatcher);
        var cancelled = TaskUtil.Delay(TimeSpan.FromSeconds(1), cancellation.Token, dispatcher);
        cancellation.Cancel();
        Host.Run(1.1);
        Assert.False(delay.IsCompleted);
        Assert.False(cancelled.IsCompleted);

        dispatcher.ProcessQueue();
        Assert.True(delay.IsCompletedSuccessfully);
        Assert.True(cancelled.IsCanceled);

        var later = TaskUtil.Delay(TimeSpan.FromSeconds(1), dispatcher);
        dispatcher.Dispose();
        Host.Run(1.1);
        Assert.True(later.IsCompletedSuccessfully);
    }

    [Fact]
    public void ADelayEndsEvenIfItsDispatcherIsFull()
    {
        using var dispatcher = new SingleThreadDispatcher(1);
        using var release = new ManualResetEventSlim();
        dispatcher.Invoke(() => WaitFor(release));
        var delay = TaskUtil.Delay(TimeSpan.FromSeconds(1), dispatcher);
        Host.Run(1.1);

        Assert.True(delay.IsCompletedSuccessfully);

        release.Set();
    }

    [Fact]
    public void AQueuedDelayEndsWhenItsDispatcherIsDisposed()
    {
        var manual = new ManualThreadDispatcher(invokeOnThisThread: false);
        var engine = new NexoThreadDispatcher();
        var inManual = TaskUtil.Delay(TimeSpan.Zero, manual);
        Task? inEngine = null;
        RunOnWorkerThread(() => inEngine = TaskUtil.Delay(TimeSpan.Zero, engine));
        Assert.False(inManual.IsCompleted);
        Assert.False(inEngine!.IsCompleted);

        manual.Dispose();
        engine.Dispose();

        Assert.True(inManual.IsCompletedSuccessfully);
        Assert.True(inEngine!.IsCompletedSuccessfully);
    }

    [Fact]
    public void ConcurrentDelaysEndWhenTheirDispatcherIsDisposed()
    {
        for (var round = 0; round < 100; round++)
        {
            ThreadDispatcherBase[] dispatchers =
                [new ManualThreadDispatcher(invokeOnThisThread: false), new SingleThreadDispatcher(5), new NexoThreadDispatcher()];
            var delays = dispatchers.Select(dispatcher => Task.Run(
                () => Task.WhenAll(Enumerable.Range(0, 50).Select(_ => TaskUtil.Delay(TimeSpan.Zero, dispatcher))))).ToArray();
            Array.ForEach(dispatchers, dispatcher => dispatcher.Dispose());

            WaitFor(Task.WhenAll(delays));
        }
    }

    [Fact]
    public void DelaysWithoutADispatcherEndOnTheMainThread()
    {
        var delays = Enumerable.Range(1, 9).Select(i => TaskUtil.Delay(TimeSpan.FromMilliseconds(i))).ToArray();
        var thread = delays[8].Callback(_ => MainThread.IsCurrent);
        Host.Run(1);

        Assert.True(thread.GetCompletedResult());
        Assert.Single(Scene.Roots, root => root.Name == "Nexo Thread Dispatcher");
    }

    [Fact]
    public void WhenAnyReturnsTheFirstTaskToEnd()
    {
        var pending = new TaskCompletionSource<int>().Task;
        var failed = Task.FromException<int>(new InvalidOperationException());
        Assert.Same(failed, TaskUtil.WhenAny(pending, failed, Task.FromResult(1)).GetCompletedResult());
    }

    [Fact]
    public void CombiningNoTasksOrNullIsRejected()
    {
        Assert.StartsWith("The tasks argument contains no tasks.", GetErrorMessage(() => TaskUtil.WhenAny(Array.Empty<Task>())));
        Assert.StartsWith("The tasks argument included a null value.", GetErrorMessage(() => TaskUtil.WhenAny(Task.CompletedTask, null!)));
        Assert.StartsWith("The tasks argument included a null value.", GetErrorMessage(() => TaskUtil.WhenAll(Task.CompletedTask, null!)));
        Assert.True(TaskUtil.WhenAll(Array.Empty<Task>()).IsCompletedSuccessfully);

        static string GetErrorMessage(Action combine) => Assert.Throws<ArgumentException>(combine).Message;
    }

    [Fact]
    public void WhenAllReturnsResultsInOrderOrErrors()
    {
        var sources = Enumerable.Range(0, 3).Select(_ => new TaskCompletionSource<int>()).ToArray();
        var all = TaskUtil.WhenAll(sources.Select(s => s.Task));
        sources[2].SetResult(3);
        sources[0].SetResult(1);
        Assert.False(all.IsCompleted);

        sources[1].SetResult(2);
        Assert.Equal([1, 2, 3], all.GetCompletedResult());

        var first = new InvalidOperationException("first");
        sources = [.. Enumerable.Range(0, 3).Select(_ => new TaskCompletionSource<int>())];
        var failing = TaskUtil.WhenAll(sources.Select(s => s.Task));
        var cancelled = TaskUtil.WhenAll((Task)sources[0].Task, sources[2].Task);
        sources[2].SetCanceled();
        sources[1].SetException([first, new InvalidOperationException("second")]);
        sources[0].SetResult(1);
        Assert.Equal([first], failing.Exception!.InnerExceptions);
        Assert.True(cancelled.IsCanceled);
    }

    [Fact]
    public void ExclusiveTasksOfOneIdRunInSequenceEvenAfterAFailure()
    {
        var steps = new List<string>();
        var first = new TaskCompletionSource<int>();
        var last = new TaskCompletionSource();
        var firstTask = TaskUtil.RunExclusively(() => first.Task, "id");
        firstTask.Callback((Task<int> _) => steps.Add("caller notified"));
        var failing = TaskUtil.RunExclusively(Task () => throw new InvalidOperationException("boom"), "id");
        var withoutTask = TaskUtil.RunExclusively(Task () => null!, "id");
        var lastTask = TaskUtil.RunExclusively(
            () =>
            {
                steps.Add("started");
                return last.Task;
            },
            "id");
        var other = TaskUtil.RunExclusively(() => Task.CompletedTask, "other");
        Assert.True(other.IsCompletedSuccessfully);
        Assert.Empty(steps);

        RunOnWorkerThread(() => first.SetResult(7));

        Assert.Equal(["caller notified", "started"], steps);
        Assert.Equal(7, firstTask.GetCompletedResult());
        Assert.Equal("boom", failing.Exception!.InnerException!.Message);
        Assert.True(withoutTask.IsFaulted);

        last.SetCanceled();
        Assert.True(lastTask.IsCanceled);
    }

    [Fact]
    public void ALockRunsThousandsOfTasksWithoutAStackOverflow()
    {
        var taskLock = new TaskLock();
        var gate = new TaskCompletionSource();
        taskLock.Lock(() => gate.Task);
        var runs = Enumerable.Range(0, 50_000).Select(i => taskLock.Lock(() => Task.FromResult(i))).ToArray();

        gate.SetResult();

        Assert.Equal(Enumerable.Range(0, 50_000), runs.Select(run => run.GetCompletedResult()));
    }

    [Fact]
    public void TasksOfALockNeverOverlap()
    {
        var taskLock = new TaskLock();
        var runs = new Task[2000];
        var completedCount = 0;
        var runningCount = 0;
        var maxRunningCount = 0;
        Parallel.For(0, runs.Length, i => runs[i] = taskLock.Lock(() =>
        {
            maxRunningCount = Math.Max(maxRunningCount, ++runningCount);
            return Task.Run(() =>
            {
                completedCount++;
                runningCount--;
            });
        }));

        WaitFor(Task.WhenAll(runs));

        Assert.Equal(runs.Length, completedCount);
        Assert.Equal(1, maxRunningCount);
    }

    [Fact]
    public void ExclusiveIdsOverTheLimitAreRejected()
    {
        var pendingTasks = Enumerable.Range(0, 256).Select(_ => new TaskCompletionSource()).ToArray();
        for (var i = 0; i < pendingTasks.Length; i++)
        {
            var pendingTask = pendingTasks[i];
            TaskUtil.RunExclusively(() => pendingTask.Task, $"{i}");
        }

        var refused = TaskUtil.RunExclusively(() => Task.CompletedTask, "one more");
        Assert.Equal("Too many exclusive tasks are created 256", refused.Exception!.InnerException!.Message);
        Assert.Equal(["Precondition Failed! Statement is not true. Too many exclusive tasks are created 256"], LoggedMessages);

        pendingTasks[3].SetResult();
        Assert.True(TaskUtil.RunExclusively(() => Task.CompletedTask, "one more").IsCompletedSuccessfully);
    }

    [Fact]
    public void AFailedTaskIsRetriedWithIncreasingDelays()
    {
        var waits = new List<double>();
        var attempts = 0;
        var helper = new RetryHelper<Result>(
            Fail,
            maxRetries: 4,
            TimeSpan.FromSeconds(1),
            retryIntervalMultiplier: 2,
            TimeSpan.FromSeconds(5),
            taskDelayer: (delay, _, _) =>
            {
                waits.Add(delay.TotalSeconds);
                return Task.CompletedTask;
            });

        var result = helper.RunTask().GetCompletedResult();

        Assert.Equal([1, 2, 4, 5], waits);
        Assert.Equal("5", result.ErrorInfo!.Error);
        Assert.Equal(4, LoggedMessages.Length);
        Assert.Contains("Fail", LoggedMessages[0]);
        Assert.Contains(": Failed, will retry in 1 seconds.  Error: Error=1", LoggedMessages[0]);

        Task<Result> Fail() => Task.FromResult(Result.Error($"{++attempts}"));
    }

    [Fact]
    public void ARetryCanBeForcedAndRetriesCanBeStopped()
    {
        using var dispatcher = new NexoThreadDispatcher();
        var attempts = new Queue<TaskCompletionSource<Result>>();
        var helper = new RetryHelper<Result>(
            Attempt, int.MaxValue, TimeSpan.FromHours(1), retryIntervalMultiplier: 2, TimeSpan.FromHours(9), threadDispatcher: dispatcher);
        var task = helper.RunTask();
        attempts.Dequeue().SetException(new InvalidOperationException("boom"));
        Host.Run(1);
        Assert.Empty(attempts);

        helper.ForceRetryNow();
        helper.Stop();
        attempts.Dequeue().SetResult(Result.Error("second"));

        Assert.Equal("second", task.GetCompletedResult().ErrorInfo!.Error);
        Assert.Empty(attempts);

        Task<Result> Attempt()
        {
            attempts.Enqueue(new TaskCompletionSource<Result>());
            return attempts.Last().Task;
        }
    }
}
