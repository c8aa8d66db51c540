using Nexo;
using Vrelworks.Framework.Core.PlatformUtils.AppLifeCycle;
using Vrelworks.Framework.Core.PlatformUtils.AppLifeCycle.SortedEventSubscribers;
using Vrelworks.Framework.Core.PlatformUtils.Common.Nexo;
using Vrelworks.Framework.Core.PlatformUtils.FrameControlledTask;
using Vrelworks.Framework.Core.PlatformUtils.Threading;
using Xunit;
using State = Vrelworks.Framework.Core.PlatformUtils.FrameControlledTask.FrameControlledTaskExecutionState;
using TaskOptions = Vrelworks.Framework.Core.PlatformUtils.FrameControlledTask.FrameControlledTaskOptions;

namespace Framework.Tests;

public sealed class RuntimeTests : IDisposable
{
    private readonly HeadlessHost _host = new();

    public void Dispose() => _host.Dispose();

    [Fact]
    public void OtherThreadsCanRunWorkOnTheMainThread()
    {
        var dispatcher = Dispatcher;
        var mainThreadResult = RunOnAnotherThread(() => dispatcher.RunOnOwnerThread(() => MainThread.IsCurrent));
        RunFramesUntilCompleted(mainThreadResult);
        Assert.True(mainThreadResult.Result);
    }

    [Fact]
    public void ExceptionsOnTheMainThreadReachTheCaller()
    {
        var dispatcher = Dispatcher;
        Exception? reportedError = null;
        var failingCall = RunOnAnotherThread(() =>
        {
            dispatcher.RunOnOwnerThreadAsync(() => throw new InvalidOperationException("torn"), error => reportedError = error);
            return dispatcher.RunOnOwnerThread<int>(() => throw new InvalidOperationException("stuck"));
        });
        RunFramesUntilCompleted(failingCall);
        Assert.Equal("torn", reportedError!.Message);
        Assert.Equal("stuck", failingCall.Exception!.InnerException!.Message);
    }

    /// <summary>A call during or after the end of the main loop is cancelled instead of waiting forever.</summary>
    [Fact]
    public void NoThreadWaitsForAMainLoopThatHasEnded()
    {
        var dispatcher = Dispatcher;
        var isReleased = false;
        AppLifeCycleManager.OnQuit += (_, _) =>
        {
            IAsyncResult callDuringQuit = RunOnAnotherThread(() => dispatcher.RunOnOwnerThread(() => 1));
            isReleased = callDuringQuit.AsyncWaitHandle.WaitOne(TimeSpan.FromSeconds(5));
        };
        AppLifeCycleManager.Initialize();
        var callBeforeQuit = RunOnAnotherThread(() => dispatcher.RunOnOwnerThread(() => 1));
        GameLoop.Quit();

        // The call before the quit may have been completed or cancelled.
        var result = callBeforeQuit.ContinueWith(static call => call.IsFaulted ? -1 : call.Result, TaskScheduler.Default).Result;
        Assert.Contains(result, new[] { 1, -1 });
        Assert.True(isReleased);
        Assert.Throws<OperationCanceledException>(
            () => RunOnAnotherThread(() => dispatcher.RunOnOwnerThread(() => 1)).GetAwaiter().GetResult());
    }

    [Fact]
    public void WorkIsAcceptedDuringTheQuitButNotLater()
    {
        var dispatcher = ThreadDispatcher.GlobalInstance!;
        var done = new List<string>();
        AppLifeCycleManager.Initialize();
        AppLifeCycleManager.OnQuit += (_, _) => Send("sent by a listener");
        GameLoop.Quit();
        Assert.Equal(["sent by a listener"], done);

        Assert.IsType<OperationCanceledException>(Send("too late"));
        Assert.Equal(["sent by a listener"], done);

        Exception? Send(string name) => RunOnAnotherThread(() =>
        {
            Exception? error = null;
            dispatcher.RunOnOwnerThreadAsync(() => done.Add(name), e => error = e);
            return error;
        }).Result;
    }

    [Fact]
    public void ADispatcherOfAnotherThreadIsRefused()
    {
        var console = new ConsoleLog();
        var broadcaster = NexoPlatformBroadcaster.Initialize();
        broadcaster.SetThreadDispatcher(RunOnAnotherThread(() => new ThreadDispatcher()).Result);
        Assert.Null(broadcaster.ThreadDispatcher);
        Assert.Single(console.Lines);

        Assert.Null(RunOnAnotherThread(static () => ThreadDispatcher.GlobalInstance).Result);
        Assert.True(ThreadDispatcher.GlobalInstance!.IsOnOwnerThread());
    }

    [Theory]
    [InlineData(State.Retry, TaskOptions.None, new[] { 1, 4, 9, 14 })]
    [InlineData(State.InProgress, TaskOptions.None, new[] { 1, 4, 7, 10, 13 })]
    [InlineData(State.Retry, TaskOptions.DelayFirstExecution, new[] { 3, 8, 13 })]
    [InlineData(State.Error, TaskOptions.None, new[] { 1, 3, 6, 9, 12, 15 })]
    [InlineData(State.Error, TaskOptions.RemoveOnError, new[] { 1 })]
    [InlineData(State.Done, TaskOptions.None, new[] { 1 })]
    public void TasksRunAtTheirIntervals(State result, TaskOptions options, int[] steps)
    {
        var manager = new FrameControlledTaskManager([3, 5]);
        var step = 0;
        var executedSteps = new List<int>();
        manager.Push("cow", () =>
        {
            executedSteps.Add(step);
            return result;
        }, options, "Feed");
        for (step = 1; step <= 15; step++)
        {
            manager.Update(1);
        }

        Assert.Equal(steps, executedSteps);
    }

    [Fact]
    public void TasksCanWaitInSecondsAndBeCancelled()
    {
        var manager = new FrameControlledTaskManager();
        var chore = new PeriodicTask();
        var cancelled = new PeriodicTask();
        manager.Push(chore, "");
        manager.Push(cancelled, "");
        cancelled.Cancel();
        for (var i = 0; i < 10; i++)
        {
            manager.Update(0.5f);
        }

        Assert.Equal(2, chore.RunCount);
        Assert.Equal(0, cancelled.RunCount);
        Assert.False(manager.IsRunning(cancelled));
    }

    [Fact]
    public void ATaskThatPushesItsSuccessorDoesNotBlockTheFrame()
    {
        var manager = new FrameControlledTaskManager();
        var runs = 0;
        Push();
        manager.Update(0);
        Assert.Equal(2, runs);
        manager.Update(0);
        Assert.Equal(4, runs);

        void Push() => manager.Push("chain", () =>
        {
            runs++;
            Push();
            return State.Done;
        }, TaskOptions.None, "");
    }

    [Fact]
    public void ABrokenTaskDoesNotStopOthers()
    {
        var manager = new FrameControlledTaskManager([1]);
        var runs = 0;
        manager.Push(new TaskWithoutIntervals(), "");
        manager.Push(new ThrowingTask(), "");
        manager.Push("cow", () =>
        {
            runs++;
            return State.InProgress;
        }, TaskOptions.None, "");
        for (var i = 0; i < 5; i++)
        {
            manager.Update(0);
        }

        Assert.Equal(5, runs);
    }

    [Fact]
    public void SubscribersAreCalledInOrderEvenIfOneFails()
    {
        var events = new List<string>();
        AppLifeCycleManager.Initialize();
        AppLifeCycleManager.OnPause += (_, _) => events.Add("pause");
        AppLifeCycleManager.OnResume += static (_, _) => throw new InvalidOperationException("moo");
        AppLifeCycleManager.OnResume += (_, _) => events.Add("resume");
        Subscribe(new SortedEventSubscriber(5, "b"));
        Subscribe(new InternalEventSubscriber(int.MinValue, "a"));
        Subscribe(new SortedEventSubscriber(5, "c"));
        Assert.Throws<ArgumentException>(() => new SortedEventSubscriber(-1, "x"));

        _host.PauseFor(TimeSpan.FromMinutes(1));
        Assert.Equal(["pause", "pause a", "pause b", "pause c", "resume a", "resume b", "resume c", "resume"], events);

        void Subscribe(SortedEventSubscriber subscriber)
        {
            subscriber.OnPause += (_, _) =>
            {
                events.Add("pause " + subscriber.Name);
                throw new InvalidOperationException(subscriber.Name);
            };
            subscriber.OnResume += (_, _) => events.Add("resume " + subscriber.Name);
            AppLifeCycleManager.RegisterSortedEventSubscriber(subscriber);
        }
    }

    [Fact]
    public void FocusAndQuitEventsReachRegisteredListeners()
    {
        var events = new List<string>();
        var subscriber = new SortedEventSubscriber(1, "cow");
        AppLifeCycleManager.Initialize();
        AppLifeCycleManager.OnGainFocus += (_, _) => events.Add("focus");
        AppLifeCycleManager.OnLooseFocus += (_, _) => events.Add("no focus");
        AppLifeCycleManager.OnQuit += (_, _) => events.Add("quit");
        AppLifeCycleManager.RegisterSortedEventSubscriber(subscriber);
        subscriber.OnGainFocus += (_, _) => events.Add("first focus");
        subscriber.OnLooseFocus += (_, _) => events.Add("first no focus");
        subscriber.OnQuit += (_, _) => events.Add("then quit");

        GameLoop.SetFocus(hasFocus: false);
        GameLoop.SetFocus(hasFocus: true);
        Assert.Equal(["first no focus", "no focus", "first focus", "focus"], events);

        AppLifeCycleManager.Dispose();
        GameLoop.SetFocus(hasFocus: false);
        Assert.Equal(4, events.Count);

        AppLifeCycleManager.Initialize();
        AppLifeCycleManager.RegisterSortedEventSubscriber(subscriber);
        GameLoop.Quit();
        Assert.Equal(["quit", "then quit"], events[4..]);
    }

    [Fact]
    public void AConnectionChangeIsReportedWithinFifteenSeconds()
    {
        var reports = new List<bool>();
        Reachability.SimulatedConnection = NetworkKind.LocalNetwork;
        AppLifeCycleManager.Initialize();
        AppLifeCycleManager.OnInternetAvailabilityChange += (_, change) => reports.Add(change.IsOnline);
        _host.Run(1);
        Reachability.SimulatedConnection = NetworkKind.None;
        _host.Run(15.1);
        Assert.Equal([false], reports);

        Reachability.SimulatedConnection = NetworkKind.CarrierData;
        _host.PauseFor(TimeSpan.FromHours(1));
        _host.RunFrames();
        Assert.Equal([false, true], reports);
    }

    [Fact]
    public void LateUpdateCallbacksRunOnce()
    {
        var events = new List<string>();
        AppLifeCycleManager.Initialize();
        AppLifeCycleManager.EnqueueLateUpdateCallback(() => throw new InvalidOperationException("late"));
        AppLifeCycleManager.EnqueueLateUpdateCallback(() =>
        {
            events.Add("first");
            AppLifeCycleManager.EnqueueLateUpdateCallback(() => events.Add("second"));
        });
        _host.RunFrames();
        Assert.Equal(["first"], events);
        _host.RunFrames(2);
        Assert.Equal(["first", "second"], events);
    }

    private static ThreadDispatcher Dispatcher
    {
        get
        {
            ThreadDispatcher.EnsureGlobalInstanceCreatedOnMainThread();
            return ThreadDispatcher.GlobalInstance!;
        }
    }

    private void RunFramesUntilCompleted(Task task)
    {
        while (!task.IsCompleted)
        {
            _host.RunFrames();
        }
    }

    // An ordinary task could run on the waiting thread itself, so this one gets its own thread.
    private static Task<T> RunOnAnotherThread<T>(Func<T> work) =>
        Task.Factory.StartNew(work, CancellationToken.None, TaskCreationOptions.LongRunning, TaskScheduler.Default);

    /// <summary>Runs at once, and then every three seconds.</summary>
    private sealed class PeriodicTask : FrameControlledTaskRunnableAbstract
    {
        public int RunCount { get; private set; }

        public override string Subject => nameof(PeriodicTask);

        public override TaskOptions Options => TaskOptions.TimeBasedExecution;

        public override State Run()
        {
            RunCount++;
            return State.InProgress;
        }

        public override long[] GetIteratorThresholdList() => [3];
    }

    private sealed class ThrowingTask : IFrameControlledTaskRunnable
    {
        public event EventHandler<FrameControlledTaskCompleteEventArgs>? OnComplete
        {
            add { }
            remove { }
        }

        public string Subject => nameof(ThrowingTask);

        public bool IsCancelled => throw new InvalidOperationException("perhaps");

        public TaskOptions Options => TaskOptions.None;

        public State Run() => State.Retry;

        public void Cancel()
        {
        }

        public void Reset()
        {
        }

        public long[]? GetIteratorThresholdList() => null;
    }

    private sealed class TaskWithoutIntervals : FrameControlledTaskRunnableAbstract
    {
        public override string Subject => nameof(TaskWithoutIntervals);

        public override State Run() => State.Retry;

        public override long[] GetIteratorThresholdList() => [];
    }
}
