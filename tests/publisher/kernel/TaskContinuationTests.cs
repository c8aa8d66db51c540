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
    public void ContinuationsForwardOrLogErrors(string outcome, string plain, string forwarding, string[] expectedLog)
    {
        var task = CreateTask(outcome);
        Assert.Equal(plain, GetOutcome(task.Callback(_ => "called")));
        Assert.Equal(plain, GetOutcome(task.Callback(_ => Task.FromResult("called"))));
        Assert.Equal(forwarding, GetOutcome(task.CallbackOrForwardErrors(_ => "called")));
        Assert.Equal(forwarding, GetOutcome(task.CallbackOrForwardErrors(_ => Task.FromResult("called"))));
        Assert.Equal(forwarding, GetOutcome(((Task)task).CallbackOrForwardErrors(_ => "called")));
        Assert.Empty(LoggedMessages);

        Assert.Equal(forwarding, GetOutcome(task.CallbackOrLogErrors(Logger, TaskName, _ => "called")));
        Assert.Equal(expectedLog, TakeLoggedMessages());
        Assert.Equal(forwarding.Replace("called", "done"), GetOutcome(task.LogIfAnyErrors(Logger, TaskName)));
        Assert.Equal(expectedLog, TakeLoggedMessages());
    }

    [Fact]
    public void AContinuationRunsSynchronouslyOnTheCompletingThread()
    {
        var source = new TaskCompletionSource<int>();
        var thread = 0;
        var chained = source.Task
            .Callback(_ => Task.FromResult(1))
            .CallbackOrForwardErrors(_ => thread = Environment.CurrentManagedThreadId);
        var completer = new Thread(() => source.SetResult(0));
        completer.Start();
        completer.Join();
        Assert.True(chained.IsCompleted);
        Assert.Equal(completer.ManagedThreadId, thread);

        Assert.Equal(
            Environment.CurrentManagedThreadId, Task.CompletedTask.Callback(_ => Environment.CurrentManagedThreadId).GetCompletedResult());
    }

    [Fact]
    public void AContinuationWaitsForTheTaskOfItsCallback()
    {
        var work = new TaskCompletionSource<string>();
        var plain = ((Task)CreateTask("ok")).Callback(Task (_) => work.Task);
        var valued = CreateTask("ok").Callback(_ => work.Task);
        var forwarding = CreateTask("ok").CallbackOrForwardErrors(_ => work.Task);
        Assert.False(plain.IsCompleted);
        Assert.False(valued.IsCompleted);
        Assert.False(forwarding.IsCompleted);

        work.SetResult("done");
        Assert.True(plain.IsCompletedSuccessfully);
        Assert.Equal("done", valued.GetCompletedResult());
        Assert.Equal("done", forwarding.GetCompletedResult());
    }

    [Fact]
    public void AnExceptionInACallbackFaultsTheReturnedTask()
    {
        Assert.Equal("faulted boom", GetOutcome(CreateTask("ok").Callback(string (_) => throw Error)));
        Assert.Equal("faulted boom", GetOutcome(CreateTask("ok").CallbackOrForwardErrors(_ => CreateTask("faulted"))));
        Assert.Equal("cancelled", GetOutcome(CreateTask("ok").CallbackOrForwardErrors(_ => CreateTask("cancelled"))));
        Assert.StartsWith("faulted", GetOutcome(CreateTask("ok").Callback(string (_) => throw new OperationCanceledException())));
        Assert.StartsWith("faulted", GetOutcome(CreateTask("ok").Callback(Task<string> (_) => null!)));
        Assert.Empty(LoggedMessages);

        Assert.Equal("faulted boom", GetOutcome(CreateTask("ok").CallbackOrLogErrors(Logger, TaskName, string (_) => throw Error)));
        Assert.Equal(["Callback for task 'login' has faulted. (boom)"], LoggedMessages);
    }

    [Fact]
    public void ATargetReceivesTheOutcomeUnlessItIsAlreadyCompleted()
    {
        var pendingTarget = new TaskCompletionSource<bool>();
        CreateTask("ok").CallbackOrForwardErrors(pendingTarget, _ => { });
        Assert.True(pendingTarget.Task.GetCompletedResult());

        var completed = new TaskCompletionSource<bool>();
        completed.SetResult(false);
        CreateTask("faulted").CallbackOrForwardErrors(completed, _ => { });
        Assert.False(completed.Task.GetCompletedResult());
    }

    [Fact]
    public void OutcomesAreCopiedWithAMatchingValue()
    {
        Assert.True(CopyOutcome(Task.FromResult(true)).Task.GetCompletedResult());
        Assert.False(CopyOutcome(Task.CompletedTask).Task.GetCompletedResult());
        Assert.Equal("The source task was not completed", Assert.Throws<InvalidOperationException>(
            () => CopyOutcome(new TaskCompletionSource().Task)).Message);

        static TaskCompletionSource<bool> CopyOutcome(Task source)
        {
            var target = new TaskCompletionSource<bool>();
            target.MarshalResults(source);
            return target;
        }
    }

    [Fact]
    public void AnUnsuccessfulResultIsLoggedWithoutACallback()
    {
        var calls = 0;
        var target = new TaskCompletionSource<bool>();
        var unsuccessful = Task.FromResult(Result.Error("denied"));
        unsuccessful.CallbackOrLogIfUnsuccessful(Logger, TaskName, target, _ => calls++);
        Assert.False(target.Task.GetCompletedResult());
        Assert.StartsWith("Task 'login' has completed, but with unsuccessful result. Error=denied", Assert.Single(TakeLoggedMessages()));

        target = new TaskCompletionSource<bool>();
        Task.FromResult(Result.Success()).CallbackOrLogIfUnsuccessful(Logger, TaskName, target, _ =>
        {
            calls++;
            return Task.CompletedTask;
        });
        Assert.True(target.Task.GetCompletedResult());
        Assert.Equal(1, calls);

        var failing = Task.FromResult(Result.Success()).CallbackOrLogIfUnsuccessful(Logger, TaskName, void (_) => throw Error);
        Assert.Same(Error, failing.Exception!.InnerException);
        Assert.Empty(LoggedMessages);
    }

    [Fact]
    public void ALoggedExceptionIsNotReportedAsUnobserved()
    {
        var error = new InvalidOperationException("logged");
        var unobserved = 0;
        void CountIfUnobserved(object? sender, UnobservedTaskExceptionEventArgs e)
        {
            if (e.Exception.InnerException == error)
            {
                unobserved++;
            }
        }

        TaskScheduler.UnobservedTaskException += CountIfUnobserved;
        try
        {
            StartAndCollectGarbage(() => ((Task)Task.FromException<Result>(error)).LogIfAnyErrors(Logger, TaskName));
            StartAndCollectGarbage(() => Task.FromException<Result>(error).CallbackOrLogIfUnsuccessful(Logger, TaskName, void (_) => { }));
            Assert.Equal(0, unobserved);

            StartAndCollectGarbage(() => Task.FromException(error));
            Assert.Equal(1, unobserved);
        }
        finally
        {
            TaskScheduler.UnobservedTaskException -= CountIfUnobserved;
        }
    }

    [Fact]
    public void ATimeoutCallbackRunsOnce()
    {
        using var dispatcher = new NexoThreadDispatcher();
        var source = new TaskCompletionSource<int>();
        var calls = new List<bool>();
        var timedOutTask = source.Task.CallbackWithTimeout((_, isTimedOut) => calls.Add(isTimedOut), TimeSpan.FromSeconds(2), dispatcher);
        var inTime = source.Task.CallbackWithTimeout((_, isTimedOut) => calls.Add(isTimedOut), TimeSpan.FromSeconds(20), dispatcher);
        var unlimited = source.Task.CallbackWithTimeout((_, isTimedOut) => calls.Add(isTimedOut), TimeSpan.Zero, dispatcher);
        Host.Run(1.9);
        Assert.Empty(calls);

        Host.Run(0.2);
        Assert.Equal([true], calls);
        Assert.True(timedOutTask.IsCanceled);

        source.SetException(Error);
        Host.Run(60);

        Assert.Equal([true, false, false], calls);
        Assert.Same(Error, inTime.Exception!.InnerException);
        Assert.True(unlimited.IsCompletedSuccessfully);
    }

    [Fact]
    public void ATimeoutCanBeForcedUnlessTheTaskHasCompleted()
    {
        using var dispatcher = new NexoThreadDispatcher();
        using var force = new CancellationTokenSource();
        var calls = new List<bool>();
        var pending = new TaskCompletionSource().Task;
        var forced = pending.CallbackWithTimeout(
            (_, isTimedOut) => calls.Add(isTimedOut), TimeSpan.FromSeconds(9), dispatcher, force.Token);
        force.Cancel();
        Assert.True(forced.IsCanceled);

        var ended = Task.CompletedTask.CallbackWithTimeout(
            (_, isTimedOut) => calls.Add(isTimedOut), TimeSpan.FromSeconds(9), dispatcher, force.Token);
        Assert.True(ended.IsCompletedSuccessfully);
        Assert.Equal([true, false], calls);
    }

    [Fact]
    public void AWaitWithATimeoutReturnsTheTaskOrIsCancelled()
    {
        using var dispatcher = new NexoThreadDispatcher();
        var faulted = CreateTask("faulted");
        Assert.Same(faulted, faulted.Timeout(TimeSpan.FromSeconds(1), dispatcher).GetCompletedResult());

        var timedOutTask = new TaskCompletionSource().Task.Timeout(TimeSpan.FromSeconds(1), dispatcher);
        Host.Run(1.1);
        Assert.True(timedOutTask.IsCanceled);

        faulted.SafeWait(TimeSpan.FromSeconds(1));
    }

    [Theory]
    [InlineData("ok", 0, "done", false)]
    [InlineData("ok", 1, "done", false)]
    [InlineData("faulted", 1, null, true)]
    [InlineData("pending", 0, null, true)]
    [InlineData("pending", 1, null, true)]
    public void AMissingValueIsEmptyAfterTheTimeoutAndCancelsItsWork(string outcome, int limit, string? value, bool isCancelled)
    {
        using var dispatcher = new NexoThreadDispatcher();
        using var work = new CancellationTokenSource();
        var result = CreateTask(outcome).WithTimeout(TimeSpan.FromSeconds(limit), work, dispatcher);
        Host.Run(1.1);

        Assert.Equal(value, result.GetCompletedResult().Value);
        Assert.Equal(isCancelled, work.IsCancellationRequested);
    }

    [Fact]
    public void ANegativeTimeoutIsRejected()
    {
        using var work = new CancellationTokenSource();
        var result = Task.FromResult(1).WithTimeoutStruct(TimeSpan.FromSeconds(-1), work, threadDispatcher: null);

        var error = Assert.IsType<ArgumentOutOfRangeException>(result.Exception!.InnerException);
        Assert.Equal("timeout", error.ParamName);
        Assert.StartsWith("wrong timeout: -00:00:01", error.Message);
        Assert.False(work.IsCancellationRequested);
    }

    /// <summary>Starts a task and runs the garbage collector, which reports the task's exception if nothing has observed it.</summary>
    private static void StartAndCollectGarbage(Func<Task> start)
    {
        Start(start);
        GC.Collect();
        GC.WaitForPendingFinalizers();

        [MethodImpl(MethodImplOptions.NoInlining)]
        static void Start(Func<Task> start) => start();
    }

    private static Task<string> CreateTask(string outcome) => outcome switch
    {
        "ok" => Task.FromResult("done"),
        "cancelled" => Task.FromCanceled<string>(new CancellationToken(canceled: true)),
        "faulted" => Task.FromException<string>(Error),
        _ => new TaskCompletionSource<string>().Task,
    };

    private static string GetOutcome(Task<string> task) => task.Status switch
    {
        TaskStatus.RanToCompletion => task.GetCompletedResult(),
        TaskStatus.Canceled => "cancelled",
        TaskStatus.Faulted => $"faulted {task.Exception!.InnerException!.Message}",
        _ => "pending",
    };
}
