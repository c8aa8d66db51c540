/*
 * Exercises the helpers for delays, combined tasks, exclusive execution and retries. Tests control
 * the order of events with TaskCompletionSource objects that they complete at a chosen moment, and
 * let delays elapse with Host.Run. The delay tests combine this with dispatchers that are
 * processed by hand, blocked, or disposed early, because a delay must end in all of these cases.
 * Most results are read without waiting, which also checks that the work was finished by then.
 */
using Nexo;
using Quenza.Core.NexoUtil;
using Quenza.Core.Tasks;
using Quenza.Core.Util;
using Xunit;

namespace Publisher.Tests.Kernel;

public class TaskUtilTests : PublisherTestBase
{
    [Fact]
    public void ADelayEndsOnItsDispatcher()
    {
        // With invokeOnThisThread set to false, actions from this thread are queued as well and
        // run only in ProcessQueue.
        using var dispatcher = new ManualThreadDispatcher(invokeOnThisThread: false);
        using var cancellation = new CancellationTokenSource();
        var delay = TaskUtil.Delay(TimeSpan.FromSeconds(1), dispatcher);
        var cancelledDelay = TaskUtil.Delay(TimeSpan.FromSeconds(1), cancellation.Token, dispatcher);
        // Cancellation does not end the delay at once: its task also completes through the
        // dispatcher, as the checks before and after ProcessQueue show.
        cancellation.Cancel();
        Host.Run(1.1);
        Assert.False(delay.IsCompleted);
        Assert.False(cancelledDelay.IsCompleted);

        dispatcher.ProcessQueue();
        Assert.True(delay.IsCompletedSuccessfully);
        Assert.True(cancelledDelay.IsCanceled);
    }

    [Fact]
    public void ADelayEndsEvenIfItsDispatcherIsDisposed()
    {
        var dispatcher = new ManualThreadDispatcher(invokeOnThisThread: false);
        var delay = TaskUtil.Delay(TimeSpan.FromSeconds(1), dispatcher);
        // The dispatcher is gone before the second has elapsed, so the delay has to complete
        // without it. Otherwise code awaiting it would hang.
        dispatcher.Dispose();
        Host.Run(1.1);
        Assert.True(delay.IsCompletedSuccessfully);
    }

    [Fact]
    public void ADelayEndsEvenIfItsDispatcherIsFull()
    {
        using var dispatcher = new SingleThreadDispatcher(maxQueueSize: 1);
        using var release = new ManualResetEventSlim();
        // This action occupies the thread of the dispatcher until the event is set, so nothing
        // queued behind it can run.
        dispatcher.Invoke(() => WaitFor(release));
        var delay = TaskUtil.Delay(TimeSpan.FromSeconds(1), dispatcher);
        Host.Run(1.1);

        Assert.True(delay.IsCompletedSuccessfully);

        // Unblocks the action before the event and the dispatcher are disposed, which happens in
        // reverse order of declaration at the end of the method.
        release.Set();
    }

    /// <summary>The delay has elapsed, but the dispatcher has not run the action that completes its task.</summary>
    [Fact]
    public void AQueuedDelayEndsWhenItsDispatcherIsDisposed()
    {
        var manualDispatcher = new ManualThreadDispatcher(invokeOnThisThread: false);
        var manualDelay = TaskUtil.Delay(TimeSpan.Zero, manualDispatcher);
        Assert.False(manualDelay.IsCompleted);

        manualDispatcher.Dispose();
        Assert.True(manualDelay.IsCompletedSuccessfully);

        // The engine's dispatcher queues only the actions of other threads.
        var engineDispatcher = new NexoThreadDispatcher();
        Task? engineDelay = null;
        RunOnWorkerThread(() => engineDelay = TaskUtil.Delay(TimeSpan.Zero, engineDispatcher));
        Assert.False(engineDelay!.IsCompleted);

        engineDispatcher.Dispose();
        Assert.True(engineDelay!.IsCompletedSuccessfully);
    }

    [Fact]
    public void ConcurrentDelaysEndWhenTheirDispatcherIsDisposed()
    {
        // Whether a delay is queued before, during or after the disposal depends on timing, so the
        // race is repeated many times.
        for (var attempt = 0; attempt < 100; attempt++)
        {
            ThreadDispatcherBase[] dispatchers =
            [
                new ManualThreadDispatcher(invokeOnThisThread: false),
                new SingleThreadDispatcher(maxQueueSize: 5),
                new NexoThreadDispatcher(),
            ];
            // The delays start on pool threads while this thread goes on to dispose the
            // dispatchers.
            var allDelays = dispatchers.Select(static dispatcher => Task.Run(() => StartDelays(dispatcher))).ToArray();
            Array.ForEach(dispatchers, static dispatcher => dispatcher.Dispose());

            // A delay lost in the race would never complete, and this wait could not succeed.
            WaitFor(Task.WhenAll(allDelays));
        }

        static Task StartDelays(ThreadDispatcherBase dispatcher) =>
            Task.WhenAll(Enumerable.Range(0, 50).Select(_ => TaskUtil.Delay(TimeSpan.Zero, dispatcher)));
    }

    [Fact]
    public void DelaysWithoutADispatcherEndOnTheMainThread()
    {
        var firstDelay = TaskUtil.Delay(TimeSpan.FromMilliseconds(1));
        var secondDelay = TaskUtil.Delay(TimeSpan.FromMilliseconds(2));
        // The callback runs on the thread that completes the delay, so it reveals where the delay
        // ended.
        var isOnMainThread = secondDelay.Callback(static _ => MainThread.IsCurrent);
        Host.Run(1);

        Assert.True(firstDelay.IsCompletedSuccessfully);
        Assert.True(isOnMainThread.GetCompletedResult());

        // All delays share one dispatcher.
        Assert.Single(Scene.Roots, static root => root.Name == "Nexo Thread Dispatcher");
    }

    [Fact]
    public void WhenAnyReturnsTheFirstTaskToEnd()
    {
        var pending = new TaskCompletionSource<int>().Task;
        var failed = Task.FromException<int>(new InvalidOperationException());
        // A failed task counts as ended. The result is the task itself, so reading it does not
        // throw the exception.
        Assert.Same(failed, TaskUtil.WhenAny(pending, failed, Task.FromResult(1)).GetCompletedResult());
    }

    [Fact]
    public void CombiningNullIsRejected()
    {
        // The check happens in the call itself, not in the returned task. Only the start of the
        // message is compared, as ArgumentException can append the name of the parameter.
        Assert.StartsWith("The tasks argument included a null value.", GetErrorMessage(() => TaskUtil.WhenAny(Task.CompletedTask, null!)));
        Assert.StartsWith("The tasks argument included a null value.", GetErrorMessage(() => TaskUtil.WhenAll(Task.CompletedTask, null!)));
    }

    [Fact]
    public void OnlyWhenAllAcceptsAnEmptyList()
    {
        // Waiting for all of no tasks is finished at once, whereas none of them could ever be the
        // first to end.
        Assert.True(TaskUtil.WhenAll(Array.Empty<Task>()).IsCompletedSuccessfully);
        Assert.StartsWith("The tasks argument contains no tasks.", GetErrorMessage(() => TaskUtil.WhenAny(Array.Empty<Task>())));
    }

    [Fact]
    public void WhenAllReturnsResultsInTheOrderOfTheTasks()
    {
        var first = new TaskCompletionSource<int>();
        var second = new TaskCompletionSource<int>();
        var allResults = TaskUtil.WhenAll([first.Task, second.Task]);
        // The second task ends first, so results in order of completion would be 2, 1.
        second.SetResult(2);
        Assert.False(allResults.IsCompleted);

        first.SetResult(1);
        Assert.Equal([1, 2], allResults.GetCompletedResult());
    }

    /// <summary>If a task has several exceptions, only its first exception is returned.</summary>
    [Fact]
    public void WhenAllForwardsErrorsRatherThanCancellation()
    {
        var successful = new TaskCompletionSource<int>();
        var faulted = new TaskCompletionSource<int>();
        var cancelled = new TaskCompletionSource<int>();
        var allTasks = TaskUtil.WhenAll([successful.Task, faulted.Task, cancelled.Task]);
        // This combination leaves out the faulted task; the cast selects the overload for tasks
        // without values.
        var tasksWithoutError = TaskUtil.WhenAll((Task)successful.Task, cancelled.Task);

        var firstError = new InvalidOperationException("first");
        // The cancellation comes before the error, yet the error decides the outcome. Both
        // combined tasks stay pending until the last source has ended.
        cancelled.SetCanceled();
        faulted.SetException([firstError, new InvalidOperationException("second")]);
        successful.SetResult(1);
        Assert.Equal([firstError], allTasks.Exception!.InnerExceptions);
        Assert.True(tasksWithoutError.IsCanceled);
    }

    [Fact]
    public void ExclusiveTasksWithTheSameIdRunInSequence()
    {
        var steps = new List<string>();
        var firstWork = new TaskCompletionSource<int>();
        var secondWork = new TaskCompletionSource();
        var firstTask = TaskUtil.RunExclusively(() => firstWork.Task, "id");
        // Attached to the returned task, so the recorded steps show whether the first caller hears
        // of the result before the next work starts.
        firstTask.Callback((Task<int> _) => steps.Add("first caller notified"));
        var secondTask = TaskUtil.RunExclusively(
            () =>
            {
                steps.Add("second task started");
                return secondWork.Task;
            },
            "id");
        var taskWithOtherId = TaskUtil.RunExclusively(static () => Task.CompletedTask, "other");
        Assert.True(taskWithOtherId.IsCompletedSuccessfully);
        // The second function has not even been called yet; it is not merely waiting for its
        // result.
        Assert.Empty(steps);

        // One call ends the first work, notifies its caller and starts the second work, in that
        // order.
        RunOnWorkerThread(() => firstWork.SetResult(7));
        Assert.Equal(["first caller notified", "second task started"], steps);
        Assert.Equal(7, firstTask.GetCompletedResult());

        // The cancelled work makes the task of its caller cancelled too, not faulted.
        secondWork.SetCanceled();
        Assert.True(secondTask.IsCanceled);
    }

    [Fact]
    public void AFailedExclusiveTaskDoesNotBlockTheNextTask()
    {
        // The function throws before it returns a task. The error goes to the returned task, and
        // the ID must be released again.
        var failedTask = TaskUtil.RunExclusively(static Task () => throw new InvalidOperationException("boom"), "id");
        // A function that returns null is treated as a failure and must release the ID as well.
        var missingTask = TaskUtil.RunExclusively(static Task () => null!, "id");
        var nextTask = TaskUtil.RunExclusively(static () => Task.CompletedTask, "id");
        Assert.Equal("boom", failedTask.Exception!.InnerException!.Message);
        Assert.True(missingTask.IsFaulted);
        Assert.True(nextTask.IsCompletedSuccessfully);
    }

    [Fact]
    public void ALockRunsThousandsOfTasksWithoutAStackOverflow()
    {
        const int TaskCount = 50_000;
        var taskLock = new TaskLock();
        var firstWork = new TaskCompletionSource();
        // The unfinished first work holds the lock, so all the tasks below pile up behind it.
        taskLock.Lock(() => firstWork.Task);
        var waitingTasks = Enumerable.Range(0, TaskCount).Select(number => taskLock.Lock(() => Task.FromResult(number))).ToArray();

        // Each waiting task completes immediately once started. If each one started the next from
        // within its own completion, the stack would grow with every task, 50,000 levels deep.
        firstWork.SetResult();

        // The results are read without waiting, so the whole queue must have been worked off
        // inside SetResult.
        Assert.Equal(Enumerable.Range(0, TaskCount), waitingTasks.Select(static task => task.GetCompletedResult()));
    }

    /// <summary>The counters are not synchronised, because the lock must prevent concurrent access.</summary>
    [Fact]
    public void TasksOfALockNeverOverlap()
    {
        var taskLock = new TaskLock();
        var tasks = new Task[2000];
        var completedCount = 0;
        var runningCount = 0;
        var maxRunningCount = 0;
        Parallel.For(0, tasks.Length, i => tasks[i] = taskLock.Lock(() =>
        {
            // For one task at a time the count goes from 0 to 1 and back to 0, so the maximum
            // stays 1. An overlap could raise it to 2.
            runningCount++;
            maxRunningCount = Math.Max(maxRunningCount, runningCount);
            // The work goes on after the function has returned. The lock must therefore be held
            // until the returned task ends, not just during the call.
            return Task.Run(() =>
            {
                completedCount++;
                runningCount--;
            });
        }));

        WaitFor(Task.WhenAll(tasks));

        Assert.Equal(tasks.Length, completedCount);
        Assert.Equal(1, maxRunningCount);
    }

    [Fact]
    public void ExclusiveIdsOverTheLimitAreRejected()
    {
        const int MaxIdCount = 256;
        var pendingWork = Enumerable.Range(0, MaxIdCount).Select(static _ => new TaskCompletionSource()).ToArray();
        for (var i = 0; i < MaxIdCount; i++)
        {
            // The loop variable is shared by all lambdas of the loop, while this local belongs to
            // a single iteration.
            var work = pendingWork[i];
            TaskUtil.RunExclusively(() => work.Task, $"{i}");
        }

        var rejectedTask = TaskUtil.RunExclusively(static () => Task.CompletedTask, "one more");
        // The rejection arrives through the returned task instead of being thrown, and is logged
        // as well.
        Assert.Equal("Too many exclusive tasks are created 256", rejectedTask.Exception!.InnerException!.Message);
        Assert.Equal(["Precondition Failed! Statement is not true. Too many exclusive tasks are created 256"], LoggedMessages);

        // As soon as any of the tasks has ended, another ID can be used.
        pendingWork[3].SetResult();
        // The ID rejected above is accepted now, although 255 other tasks are still pending.
        Assert.True(TaskUtil.RunExclusively(static () => Task.CompletedTask, "one more").IsCompletedSuccessfully);
    }

    [Fact]
    public void AFailedTaskIsRetriedWithIncreasingDelays()
    {
        var delaysInSeconds = new List<double>();
        var attemptCount = 0;
        var retryHelper = new RetryHelper<Result>(
            FailWithAttemptNumber,
            maxRetries: 4,
            initialDelay: TimeSpan.FromSeconds(1),
            retryIntervalMultiplier: 2,
            maxRetryDelay: TimeSpan.FromSeconds(5),
            taskDelayer: (delay, _, _) =>
            {
                // Recording the delay and returning a completed task replaces the waiting, so all
                // attempts finish within RunTask.
                delaysInSeconds.Add(delay.TotalSeconds);
                return Task.CompletedTask;
            });

        var result = retryHelper.RunTask().GetCompletedResult();

        // The delay doubles from 1 to 2 to 4 seconds; the next would be 8 and is capped at 5. Four
        // retries after the first attempt make five attempts, so the last error is "5".
        Assert.Equal([1, 2, 4, 5], delaysInSeconds);
        Assert.Equal("5", result.ErrorInfo!.Error);
        // One message is logged per retry; the final failure adds none.
        Assert.Equal(4, LoggedMessages.Length);
        Assert.Contains(nameof(FailWithAttemptNumber), LoggedMessages[0]);
        Assert.Contains(": Failed, will retry in 1 seconds.  Error: Error=1", LoggedMessages[0]);

        Task<Result> FailWithAttemptNumber()
        {
            attemptCount++;
            return Task.FromResult(Result.Error($"{attemptCount}"));
        }
    }

    [Fact]
    public void ARetryCanBeForcedAndRetriesCanBeStopped()
    {
        using var dispatcher = new NexoThreadDispatcher();
        var pendingAttempts = new Queue<TaskCompletionSource<Result>>();
        var retryHelper = new RetryHelper<Result>(
            StartAttempt,
            maxRetries: int.MaxValue,
            initialDelay: TimeSpan.FromHours(1),
            retryIntervalMultiplier: 2,
            maxRetryDelay: TimeSpan.FromHours(9),
            threadDispatcher: dispatcher);
        var task = retryHelper.RunTask();
        // An exception counts as a failed attempt like an unsuccessful result, so the helper now
        // waits an hour before the next one.
        pendingAttempts.Dequeue().SetException(new InvalidOperationException("boom"));
        Host.Run(1);
        Assert.Empty(pendingAttempts);

        retryHelper.ForceRetryNow();
        // Stopping does not abandon the attempt in progress: its result, though unsuccessful,
        // becomes the final one. Without this call the helper would wait for another retry.
        retryHelper.Stop();
        pendingAttempts.Dequeue().SetResult(Result.Error("second attempt"));

        Assert.Equal("second attempt", task.GetCompletedResult().ErrorInfo!.Error);
        Assert.Empty(pendingAttempts);

        Task<Result> StartAttempt()
        {
            var attempt = new TaskCompletionSource<Result>();
            // The queue holds attempts that were started but not yet answered, so an empty queue
            // proves that no further attempt has begun.
            pendingAttempts.Enqueue(attempt);
            return attempt.Task;
        }
    }

    /// <summary>
    /// Assert.Throws accepts only the exact type, so a derived exception such as
    /// ArgumentNullException would fail the test.
    /// </summary>
    private static string GetErrorMessage(Action combineTasks) => Assert.Throws<ArgumentException>(combineTasks).Message;
}
