using System.Runtime.CompilerServices;
using Quenza.Core.NexoUtil;
using Quenza.Core.QLogger;
using Quenza.Core.Tasks;
using Quenza.Core.Util;
using Xunit;

namespace Publisher.Tests.Kernel;

public class TaskContinuationTests : KernelTest
{
    private const string Name = "login";
    private static readonly InvalidOperationException Error = new("boom");

    public static TheoryData<string, string, string, string[]> Outcomes => new()
    {
        // How the task ends; then how the plain, the forwarding and the reporting continuation end, and what is reported.
        { "ok", "called", "called", [] },
        { "cancelled", "called", "cancelled", ["Task 'login' has been canceled."] },
        { "faulted", "called", "faulted boom", ["Task 'login' has faulted. (boom)"] },
    };

    private static LoggerBase Logger => Log<QTaskExtensionsLog>.Instance;

    [Theory]
    [MemberData(nameof(Outcomes))]
    public void ContinuationsForwardOrReportWhatTheyDoNotHandle(string end, string plain, string forwarding, string[] reports)
    {
        var task = Ended(end);
        Assert.Equal(plain, OutcomeOf(task.Callback(_ => "called")));
        Assert.Equal(plain, OutcomeOf(task.Callback(_ => Task.FromResult("called"))));
        Assert.Equal(forwarding, OutcomeOf(task.CallbackOrForwardErrors(_ => "called")));
        Assert.Equal(forwarding, OutcomeOf(task.CallbackOrForwardErrors(_ => Task.FromResult("called"))));
        Assert.Equal(forwarding, OutcomeOf(((Task)task).CallbackOrForwardErrors(_ => "called")));
        Assert.Empty(Logged);

        Assert.Equal(forwarding, OutcomeOf(task.CallbackOrLogErrors(Logger, Name, _ => "called")));
        Assert.Equal(reports, TakeLogged());
        Assert.Equal(forwarding.Replace("called", "done"), OutcomeOf(task.LogIfAnyErrors(Logger, Name)));
        Assert.Equal(reports, TakeLogged());
    }

    [Fact]
    public void AContinuationRunsInsideTheCompletionOnTheCompletingThread()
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

        Assert.Equal(Environment.CurrentManagedThreadId, Task.CompletedTask.Callback(_ => Environment.CurrentManagedThreadId).Value());
    }

    [Fact]
    public void AContinuationWaitsForTheWorkThatItStarts()
    {
        var work = new TaskCompletionSource<string>();
        var plain = ((Task)Ended("ok")).Callback(Task (_) => work.Task);
        var valued = Ended("ok").Callback(_ => work.Task);
        var forwarding = Ended("ok").CallbackOrForwardErrors(_ => work.Task);
        Assert.False(plain.IsCompleted || valued.IsCompleted || forwarding.IsCompleted);

        work.SetResult("done");
        Assert.True(plain.IsCompletedSuccessfully);
        Assert.Equal(("done", "done"), (valued.Value(), forwarding.Value()));
    }

    [Fact]
    public void ACallbackThatFailsEndsInTheReturnedTask()
    {
        Assert.Equal("faulted boom", OutcomeOf(Ended("ok").Callback(string (_) => throw Error)));
        Assert.Equal("faulted boom", OutcomeOf(Ended("ok").CallbackOrForwardErrors(_ => Ended("faulted"))));
        Assert.Equal("cancelled", OutcomeOf(Ended("ok").CallbackOrForwardErrors(_ => Ended("cancelled"))));
        Assert.StartsWith("faulted", OutcomeOf(Ended("ok").Callback(string (_) => throw new OperationCanceledException())));
        Assert.StartsWith("faulted", OutcomeOf(Ended("ok").Callback(Task<string> (_) => null!)));
        Assert.Empty(Logged);

        Assert.Equal("faulted boom", OutcomeOf(Ended("ok").CallbackOrLogErrors(Logger, Name, string (_) => throw Error)));
        Assert.Equal(["Callback for task 'login' has faulted. (boom)"], Logged);
    }

    [Fact]
    public void ATargetTakesTheOutcomeUnlessItHasOneAlready()
    {
        var open = new TaskCompletionSource<bool>();
        Ended("ok").CallbackOrForwardErrors(open, _ => { });
        Assert.True(open.Task.Value());

        var taken = new TaskCompletionSource<bool>();
        taken.SetResult(false);
        Ended("faulted").CallbackOrForwardErrors(taken, _ => { });
        Assert.False(taken.Task.Value());
    }

    [Fact]
    public void OutcomesAreCopiedWithTheirValueWhereItFits()
    {
        Assert.True(Copied(Task.FromResult(true)).Task.Value());
        Assert.False(Copied(Task.CompletedTask).Task.Value());
        Assert.Equal("The source task was not completed", Assert.Throws<InvalidOperationException>(
            () => Copied(new TaskCompletionSource().Task)).Message);

        static TaskCompletionSource<bool> Copied(Task source)
        {
            var target = new TaskCompletionSource<bool>();
            target.MarshalResults(source);
            return target;
        }
    }

    [Fact]
    public void AnUnsuccessfulResultIsReportedAndDoesNotCallBack()
    {
        var calls = 0;
        var target = new TaskCompletionSource<bool>();
        var unsuccessful = Task.FromResult(Result.Error("denied"));
        unsuccessful.CallbackOrLogIfUnsuccessful(Logger, Name, target, _ => calls++);
        Assert.False(target.Task.Value());
        Assert.StartsWith("Task 'login' has completed, but with unsuccessful result. Error=denied", Assert.Single(TakeLogged()));

        target = new TaskCompletionSource<bool>();
        Task.FromResult(Result.Success()).CallbackOrLogIfUnsuccessful(Logger, Name, target, _ =>
        {
            calls++;
            return Task.CompletedTask;
        });
        Assert.True(target.Task.Value());
        Assert.Equal(1, calls);

        var failing = Task.FromResult(Result.Success()).CallbackOrLogIfUnsuccessful(Logger, Name, void (_) => throw Error);
        Assert.Same(Error, failing.Exception!.InnerException);
        Assert.Empty(Logged);
    }

    [Fact]
    public void ThePlatformDoesNotReportAFaultThatTheLoggerHasReported()
    {
        var error = new InvalidOperationException("told");
        var unobserved = 0;
        void Count(object? sender, UnobservedTaskExceptionEventArgs e) => unobserved += e.Exception.InnerException == error ? 1 : 0;
        TaskScheduler.UnobservedTaskException += Count;
        try
        {
            Forget(() => ((Task)Task.FromException<Result>(error)).LogIfAnyErrors(Logger, Name));
            Forget(() => Task.FromException<Result>(error).CallbackOrLogIfUnsuccessful(Logger, Name, void (_) => { }));
            Assert.Equal(0, unobserved);

            Forget(() => Task.FromException(error));
            Assert.Equal(1, unobserved);
        }
        finally
        {
            TaskScheduler.UnobservedTaskException -= Count;
        }
    }

    [Fact]
    public void ATimeLimitCallsBackOnceAndTellsWhoWasFirst()
    {
        using var dispatcher = new NexoThreadDispatcher();
        var source = new TaskCompletionSource<int>();
        var calls = new List<bool>();
        var late = source.Task.CallbackWithTimeout((_, isTimedOut) => calls.Add(isTimedOut), TimeSpan.FromSeconds(2), dispatcher);
        var inTime = source.Task.CallbackWithTimeout((_, isTimedOut) => calls.Add(isTimedOut), TimeSpan.FromSeconds(20), dispatcher);
        var unlimited = source.Task.CallbackWithTimeout((_, isTimedOut) => calls.Add(isTimedOut), TimeSpan.Zero, dispatcher);
        Host.Run(1.9);
        Assert.Empty(calls);
        Host.Run(0.2);
        Assert.Equal([true], calls);
        Assert.True(late.IsCanceled);

        source.SetException(Error);
        Host.Run(60);

        Assert.Equal([true, false, false], calls);
        Assert.Same(Error, inTime.Exception!.InnerException);
        Assert.True(unlimited.IsCompletedSuccessfully);
    }

    [Fact]
    public void ATimeOutCanBeForcedButAnEndedTaskWins()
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
    public void AWaitWithTimeLimitGivesTheTaskOrCancellation()
    {
        using var dispatcher = new NexoThreadDispatcher();
        var faulted = Ended("faulted");
        Assert.Same(faulted, faulted.Timeout(TimeSpan.FromSeconds(1), dispatcher).Value());

        var late = new TaskCompletionSource().Task.Timeout(TimeSpan.FromSeconds(1), dispatcher);
        Host.Run(1.1);
        Assert.True(late.IsCanceled);

        faulted.SafeWait(TimeSpan.FromSeconds(1));
    }

    [Theory]
    [InlineData("ok", 0, "done", false)]
    [InlineData("ok", 1, "done", false)]
    [InlineData("faulted", 1, null, true)]
    [InlineData("pending", 0, null, true)]
    [InlineData("pending", 1, null, true)]
    public void AValueWithTimeLimitIsEmptyAndItsWorkCancelledWhenItDoesNotCome(string end, int limit, string? value, bool isCancelled)
    {
        using var dispatcher = new NexoThreadDispatcher();
        using var work = new CancellationTokenSource();
        var result = Ended(end).WithTimeout(TimeSpan.FromSeconds(limit), work, dispatcher);
        Host.Run(1.1);

        Assert.Equal(value, result.Value().Value);
        Assert.Equal(isCancelled, work.IsCancellationRequested);
    }

    [Fact]
    public void ANegativeTimeLimitIsRefused()
    {
        using var work = new CancellationTokenSource();
        var result = Task.FromResult(1).WithTimeoutStruct(TimeSpan.FromSeconds(-1), work, null);

        var error = Assert.IsType<ArgumentOutOfRangeException>(result.Exception!.InnerException);
        Assert.Equal("timeout", error.ParamName);
        Assert.StartsWith("wrong timeout: -00:00:01", error.Message);
        Assert.False(work.IsCancellationRequested);
    }

    /// <summary>Starts a task and lets go of it, whereupon the platform looks whether anybody has seen its fault.</summary>
    private static void Forget(Func<Task> start)
    {
        Start(start);
        GC.Collect();
        GC.WaitForPendingFinalizers();

        [MethodImpl(MethodImplOptions.NoInlining)]
        static void Start(Func<Task> start) => start();
    }

    private static Task<string> Ended(string how) => how switch
    {
        "ok" => Task.FromResult("done"),
        "cancelled" => Task.FromCanceled<string>(new CancellationToken(true)),
        "faulted" => Task.FromException<string>(Error),
        _ => new TaskCompletionSource<string>().Task,
    };

    private static string OutcomeOf(Task<string> task) => task.Status switch
    {
        TaskStatus.RanToCompletion => task.Value(),
        TaskStatus.Canceled => "cancelled",
        TaskStatus.Faulted => $"faulted {task.Exception!.InnerException!.Message}",
        _ => "pending",
    };
}
