/*
 * Exercises the task extensions for continuations, timeouts and error logging. A test builds a
 * source task in a known state, attaches a continuation and checks the status, result or exception
 * of the task it gets back. CreateTask turns a word into a task and GetOutcome turns a task back
 * into a word, so expectations can be written as plain strings. Log output is read through
 * LoggedMessages and TakeLoggedMessages, and pending timeouts elapse when a test calls Host.Run
 * with a number of seconds.
 */
using System.Runtime.CompilerServices;
using Quenza.Core.NexoUtil;
using Quenza.Core.QLogger;
using Quenza.Core.Tasks;
using Quenza.Core.Util;
using Xunit;

namespace Publisher.Tests.Kernel;

public class TaskContinuationTests : PublisherTestBase
{
    private const string TaskName = "login";
    /// <summary>
    /// The shared instance lets tests use Assert.Same to prove that the exception object itself
    /// comes through, not a copy. Its message also appears in the expected outcomes and log texts.
    /// </summary>
    private static readonly InvalidOperationException Error = new("boom");

    public static TheoryData<string, string, string, string[]> Outcomes => new()
    {
        // The outcome of the task, the outcomes of a plain and of a forwarding continuation, and the expected log messages.
        { "ok", "called", "called", [] },
        { "cancelled", "called", "cancelled", ["Task 'login' has been canceled."] },
        { "faulted", "called", "faulted boom", ["Task 'login' has faulted. (boom)"] },
    };

    private static LoggerBase Logger => Log<QTaskExtensionsLog>.Instance;

    [Theory]
    [MemberData(nameof(Outcomes))]
    public void ContinuationsForwardOrLogErrors(
        string taskOutcome, string plainOutcome, string forwardingOutcome, string[] expectedMessages)
    {
        // One task feeds all the continuations below, which works because a completed task can be
        // continued any number of times.
        var task = CreateTask(taskOutcome);
        // Plain continuations run whatever the outcome of the task, so even the faulted row yields
        // "called" here.
        Assert.Equal(plainOutcome, GetOutcome(task.Callback(static _ => "called")));
        Assert.Equal(plainOutcome, GetOutcome(task.Callback(static _ => Task.FromResult("called"))));
        // Forwarding continuations skip the callback after an error. In the faulted row the result
        // is "faulted boom", the exception of the source, instead of "called".
        Assert.Equal(forwardingOutcome, GetOutcome(task.CallbackOrForwardErrors(static _ => "called")));
        Assert.Equal(forwardingOutcome, GetOutcome(task.CallbackOrForwardErrors(static _ => Task.FromResult("called"))));
        // The cast selects the overload for a task without a value.
        Assert.Equal(forwardingOutcome, GetOutcome(((Task)task).CallbackOrForwardErrors(static _ => "called")));
        // Neither kind of continuation above may log. This has to be checked before the logging
        // variants run.
        Assert.Empty(LoggedMessages);

        Assert.Equal(forwardingOutcome, GetOutcome(task.CallbackOrLogErrors(Logger, TaskName, static _ => "called")));
        // Taking the messages keeps them out of the next check. Otherwise the faulted row would
        // find two messages after LogIfAnyErrors instead of one.
        Assert.Equal(expectedMessages, TakeLoggedMessages());

        // There is no callback here: the returned task repeats the outcome of the source, and
        // logging is only a side effect.
        Assert.Equal(GetOutcome(task), GetOutcome(task.LogIfAnyErrors(Logger, TaskName)));
        Assert.Equal(expectedMessages, TakeLoggedMessages());
    }

    [Fact]
    public void AContinuationRunsSynchronouslyOnTheCompletingThread()
    {
        // The source is created without RunContinuationsAsynchronously, so SetResult may run
        // continuations inline on its own thread. The first callback returns a task, so unwrapping
        // that task must not switch threads either.
        var source = new TaskCompletionSource<int>();
        var continuationThreadId = 0;
        var continuation = source.Task
            .Callback(static _ => Task.FromResult(1))
            .CallbackOrForwardErrors(_ => continuationThreadId = Environment.CurrentManagedThreadId);
        var completingThread = new Thread(() => source.SetResult(0));
        completingThread.Start();
        // After the join, everything that ran inline has ended. A continuation handed to the
        // thread pool could still be pending or report another thread ID.
        completingThread.Join();
        Assert.True(continuation.IsCompleted);
        Assert.Equal(completingThread.ManagedThreadId, continuationThreadId);
    }

    [Fact]
    public void AContinuationOfACompletedTaskRunsImmediately()
    {
        var continuation = Task.CompletedTask.Callback(static _ => Environment.CurrentManagedThreadId);
        // The result is read without waiting, so the callback must have run inside the call to
        // Callback, on this thread.
        Assert.Equal(Environment.CurrentManagedThreadId, continuation.GetCompletedResult());
    }

    [Fact]
    public void AContinuationWaitsForTheTaskOfItsCallback()
    {
        var work = new TaskCompletionSource<string>();
        // The explicit return type selects the overload for callbacks whose task has no value,
        // although work.Task has one.
        var plain = ((Task)CreateTask("ok")).Callback(Task (_) => work.Task);
        var valued = CreateTask("ok").Callback(_ => work.Task);
        var forwarding = CreateTask("ok").CallbackOrForwardErrors(_ => work.Task);
        // All three sources have already completed, so only the task of the callback can hold
        // these back. Without unwrapping they would be complete here.
        Assert.False(plain.IsCompleted);
        Assert.False(valued.IsCompleted);
        Assert.False(forwarding.IsCompleted);

        work.SetResult("done");
        Assert.True(plain.IsCompletedSuccessfully);
        Assert.Equal("done", valued.GetCompletedResult());
        Assert.Equal("done", forwarding.GetCompletedResult());
    }

    [Fact]
    public void AContinuationHasTheOutcomeOfItsCallback()
    {
        // An exception thrown by the callback ends up in the returned task and does not reach the
        // caller of Callback.
        Assert.Equal("faulted boom", GetOutcome(CreateTask("ok").Callback(string (_) => throw Error)));
        Assert.Equal("faulted boom", GetOutcome(CreateTask("ok").CallbackOrForwardErrors(static _ => CreateTask("faulted"))));
        Assert.Equal("cancelled", GetOutcome(CreateTask("ok").CallbackOrForwardErrors(static _ => CreateTask("cancelled"))));
        // A thrown OperationCanceledException counts as a fault, whereas a returned cancelled
        // task, as in the previous line, counts as cancellation.
        Assert.StartsWith("faulted", GetOutcome(CreateTask("ok").Callback(string (_) => throw new OperationCanceledException())));
        // A callback that returns null instead of a task also leads to a faulted task, not to one
        // that never ends.
        Assert.StartsWith("faulted", GetOutcome(CreateTask("ok").Callback(Task<string> (_) => null!)));
        Assert.Empty(LoggedMessages);
    }

    [Fact]
    public void AnExceptionInACallbackCanBeLogged()
    {
        Assert.Equal("faulted boom", GetOutcome(CreateTask("ok").CallbackOrLogErrors(Logger, TaskName, string (_) => throw Error)));
        // The prefix "Callback for" tells an error of the callback from one of the task itself,
        // which is logged as "Task 'login' has faulted."
        Assert.Equal(["Callback for task 'login' has faulted. (boom)"], LoggedMessages);
    }

    [Fact]
    public void ATargetReceivesTheOutcomeUnlessItHasAlreadyCompleted()
    {
        var pendingTarget = new TaskCompletionSource<bool>();
        // The callback returns nothing, so the target receives true as a sign that it ran to its
        // end.
        CreateTask("ok").CallbackOrForwardErrors(pendingTarget, static _ => { });
        Assert.True(pendingTarget.Task.GetCompletedResult());

        var completedTarget = new TaskCompletionSource<bool>();
        completedTarget.SetResult(false);
        // The target already holds false. The error of the source must neither replace that result
        // nor make the call throw.
        CreateTask("faulted").CallbackOrForwardErrors(completedTarget, static _ => { });
        Assert.False(completedTarget.Task.GetCompletedResult());
    }

    /// <summary>If the types of the values differ, the target receives the default value.</summary>
    [Fact]
    public void ACompletedTaskCanBeCopiedToATarget()
    {
        Assert.True(CopyToTarget(Task.FromResult(true)).Task.GetCompletedResult());
        Assert.False(CopyToTarget(Task.CompletedTask).Task.GetCompletedResult());

        var pendingTask = new TaskCompletionSource().Task;
        // The source must have completed before it is copied. A pending one makes the call itself
        // throw instead of failing the target.
        var error = Assert.Throws<InvalidOperationException>(() => CopyToTarget(pendingTask));
        Assert.Equal("The source task was not completed", error.Message);

        static TaskCompletionSource<bool> CopyToTarget(Task source)
        {
            var target = new TaskCompletionSource<bool>();
            target.MarshalResults(source);
            return target;
        }
    }

    [Fact]
    public void AnUnsuccessfulResultIsLoggedInsteadOfCallingTheCallback()
    {
        var hasBeenCalled = false;
        var target = new TaskCompletionSource<bool>();
        Task.FromResult(Result.Error("denied")).CallbackOrLogIfUnsuccessful(Logger, TaskName, target, _ => hasBeenCalled = true);
        Assert.False(hasBeenCalled);
        // The target still completes, with false, so code waiting for it does not hang when the
        // callback is skipped.
        Assert.False(target.Task.GetCompletedResult());
        Assert.StartsWith("Task 'login' has completed, but with unsuccessful result. Error=denied", Assert.Single(LoggedMessages));
    }

    [Fact]
    public void ASuccessfulResultIsPassedToTheCallback()
    {
        var callCount = 0;
        var target = new TaskCompletionSource<bool>();
        Task.FromResult(Result.Success()).CallbackOrLogIfUnsuccessful(Logger, TaskName, target, _ =>
        {
            callCount++;
            return Task.CompletedTask;
        });
        Assert.Equal(1, callCount);
        // True arrives only after the task returned by the callback has succeeded, here at once.
        Assert.True(target.Task.GetCompletedResult());

        // Without a target, the returned task carries the exception of the callback. This method
        // does not log it, as the empty log below shows.
        var failingTask = Task.FromResult(Result.Success()).CallbackOrLogIfUnsuccessful(Logger, TaskName, void (_) => throw Error);
        Assert.Same(Error, failingTask.Exception!.InnerException);
        Assert.Empty(LoggedMessages);
    }

    [Fact]
    public void ALoggedExceptionIsNotReportedAsUnobserved()
    {
        // The event for unobserved exceptions is raised for the whole process. A separate instance
        // lets the handler ignore exceptions left behind by other tests.
        var error = new InvalidOperationException("logged");
        var unobservedCount = 0;
        void CountIfUnobserved(object? sender, UnobservedTaskExceptionEventArgs args)
        {
            if (args.Exception.InnerException == error)
            {
                unobservedCount++;
            }
        }

        TaskScheduler.UnobservedTaskException += CountIfUnobserved;
        try
        {
            StartAndCollectGarbage(() => ((Task)Task.FromException<Result>(error)).LogIfAnyErrors(Logger, TaskName));
            StartAndCollectGarbage(() => Task.FromException<Result>(error).CallbackOrLogIfUnsuccessful(Logger, TaskName, void (_) => { }));
            Assert.Equal(0, unobservedCount);

            // Without logging, the same exception is reported.
            StartAndCollectGarbage(() => Task.FromException(error));
            // This is the control case: without it, a count of zero above could simply mean that
            // no task had been finalised.
            Assert.Equal(1, unobservedCount);
        }
        finally
        {
            // The event is static, so the handler would outlive this test if it stayed subscribed.
            TaskScheduler.UnobservedTaskException -= CountIfUnobserved;
        }
    }

    [Fact]
    public void ATimeoutCallbackRunsOnce()
    {
        using var dispatcher = new NexoThreadDispatcher();
        var source = new TaskCompletionSource<int>();
        var callbacks = new List<string>();
        var timedOutTask = source.Task.CallbackWithTimeout(
            (_, isTimedOut) => callbacks.Add($"2 s, timed out: {isTimedOut}"), TimeSpan.FromSeconds(2), dispatcher);
        var taskInTime = source.Task.CallbackWithTimeout(
            (_, isTimedOut) => callbacks.Add($"20 s, timed out: {isTimedOut}"), TimeSpan.FromSeconds(20), dispatcher);
        Host.Run(1.9);
        Assert.Empty(callbacks);

        // The total is now 2.1 seconds, which passes the first timeout but not the second.
        Host.Run(0.2);
        Assert.Equal(["2 s, timed out: True"], callbacks);
        Assert.True(timedOutTask.IsCanceled);

        // The source fails after 2.1 seconds, within the limit of 20. Running 60 more seconds
        // passes that limit too, which shows that neither callback is called a second time, by the
        // late source or by the late timeout.
        source.SetException(Error);
        Host.Run(60);

        Assert.Equal(["2 s, timed out: True", "20 s, timed out: False"], callbacks);
        Assert.Same(Error, taskInTime.Exception!.InnerException);
    }

    [Fact]
    public void ATimeoutOfZeroMeansNoTimeout()
    {
        using var dispatcher = new NexoThreadDispatcher();
        var source = new TaskCompletionSource<int>();
        var reportedTimeouts = new List<bool>();
        var task = source.Task.CallbackWithTimeout((_, isTimedOut) => reportedTimeouts.Add(isTimedOut), TimeSpan.Zero, dispatcher);
        Host.Run(60);
        Assert.Empty(reportedTimeouts);

        source.SetException(Error);
        Assert.Equal([false], reportedTimeouts);

        // Without a timeout, the task has the outcome of the callback, not of the source.
        Assert.True(task.IsCompletedSuccessfully);
    }

    [Fact]
    public void ATimeoutCanBeForcedUnlessTheTaskHasCompleted()
    {
        using var dispatcher = new NexoThreadDispatcher();
        using var forcedTimeout = new CancellationTokenSource();
        var reportedTimeouts = new List<bool>();
        var pendingTask = AddTimeout(new TaskCompletionSource().Task);
        // Cancelling the token takes effect during this call, so the result can be checked without
        // running the host for the 9 seconds.
        forcedTimeout.Cancel();
        Assert.True(pendingTask.IsCanceled);

        // The token is already cancelled at this point, but a completed task takes precedence and
        // is reported as not timed out.
        var completedTask = AddTimeout(Task.CompletedTask);
        Assert.True(completedTask.IsCompletedSuccessfully);
        Assert.Equal([true, false], reportedTimeouts);

        Task AddTimeout(Task task) => task.CallbackWithTimeout(
            (_, isTimedOut) => reportedTimeouts.Add(isTimedOut), TimeSpan.FromSeconds(9), dispatcher, forcedTimeout.Token);
    }

    [Fact]
    public void AWaitWithATimeoutReturnsTheTaskOrIsCancelled()
    {
        using var dispatcher = new NexoThreadDispatcher();
        var faultedTask = CreateTask("faulted");
        // The result is the task itself, not its value, so a faulted task can be returned without
        // its exception being thrown.
        Assert.Same(faultedTask, faultedTask.Timeout(TimeSpan.FromSeconds(1), dispatcher).GetCompletedResult());

        var pendingTask = new TaskCompletionSource().Task.Timeout(TimeSpan.FromSeconds(1), dispatcher);
        Host.Run(1.1);
        Assert.True(pendingTask.IsCanceled);
    }

    /// <summary>
    /// Passes if nothing is thrown; Task.Wait would throw an AggregateException for this task.
    /// </summary>
    [Fact]
    public void ASafeWaitIgnoresTheExceptionOfTheTask() => CreateTask("faulted").SafeWait(TimeSpan.FromSeconds(1));

    /// <summary>
    /// The work is cancelled unless a value arrives. A timeout of zero does not mean unlimited
    /// here, unlike in CallbackWithTimeout: a pending task gives an empty result, while a completed
    /// one still delivers its value.
    /// </summary>
    [Theory]
    [InlineData("ok", 0, "done", false)]
    [InlineData("ok", 1, "done", false)]
    [InlineData("faulted", 1, null, true)]
    [InlineData("pending", 0, null, true)]
    [InlineData("pending", 1, null, true)]
    public void AMissingValueIsEmptyAfterTheTimeoutAndCancelsItsWork(
        string taskOutcome, int timeoutSeconds, string? expectedValue, bool isCancelled)
    {
        using var dispatcher = new NexoThreadDispatcher();
        using var work = new CancellationTokenSource();
        var result = CreateTask(taskOutcome).WithTimeout(TimeSpan.FromSeconds(timeoutSeconds), work, dispatcher);
        // Longer than both timeouts in the table, so the result is complete in each row.
        Host.Run(1.1);

        Assert.Equal(expectedValue, result.GetCompletedResult().Value);
        Assert.Equal(isCancelled, work.IsCancellationRequested);
    }

    [Fact]
    public void ANegativeTimeoutIsRejected()
    {
        using var work = new CancellationTokenSource();
        // The invalid argument is reported through the returned task rather than thrown, and the
        // work is left running.
        var result = Task.FromResult(1).WithTimeoutStruct(TimeSpan.FromSeconds(-1), work, threadDispatcher: null);

        var error = Assert.IsType<ArgumentOutOfRangeException>(result.Exception!.InnerException);
        Assert.Equal("timeout", error.ParamName);
        Assert.StartsWith("wrong timeout: -00:00:01", error.Message);
        Assert.False(work.IsCancellationRequested);
    }

    /// <summary>Starts a task and runs the garbage collector, which reports the task's exception if nothing has observed it.</summary>
    private static void StartAndCollectGarbage(Func<Task> start)
    {
        // The task is created in a separate method that is not inlined, so no variable or
        // temporary in this frame can keep it alive during the collection.
        Start(start);
        GC.Collect();
        // The event is raised by a finaliser, so the count is reliable only after the finalisers
        // have run.
        GC.WaitForPendingFinalizers();

        [MethodImpl(MethodImplOptions.NoInlining)]
        static void Start(Func<Task> start) => start();
    }

    /// <summary>
    /// A word other than the three named ones, such as "pending", gives a task that never
    /// completes.
    /// </summary>
    private static Task<string> CreateTask(string outcome) => outcome switch
    {
        "ok" => Task.FromResult("done"),
        "cancelled" => Task.FromCanceled<string>(new CancellationToken(canceled: true)),
        "faulted" => Task.FromException<string>(Error),
        _ => new TaskCompletionSource<string>().Task,
    };

    /// <summary>
    /// Reads the status without waiting, so an unfinished task gives "pending". Of several
    /// exceptions only the first one is shown.
    /// </summary>
    private static string GetOutcome(Task<string> task) => task.Status switch
    {
        TaskStatus.RanToCompletion => task.GetCompletedResult(),
        TaskStatus.Canceled => "cancelled",
        TaskStatus.Faulted => $"faulted {task.Exception!.InnerException!.Message}",
        _ => "pending",
    };
}
