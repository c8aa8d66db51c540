/*
 * Drives the dispatcher, the frame task manager and the lifecycle events without a real game
 * window. The test thread acts as the main thread: tests start work elsewhere with
 * RunOnAnotherThread and then run frames on the headless host until the work completes. Task
 * manager tests need no frames and call Update themselves. Lifecycle tests initialise
 * AppLifeCycleManager, trigger pause, focus or quit, and compare the recorded events with the
 * expected order. xUnit creates a new host per test case and disposes it afterwards.
 */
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

/// <summary>Tests the main thread dispatcher, tasks that run in frames, and the game's lifecycle events.</summary>
public sealed class RuntimeTests : IDisposable
{
    private readonly HeadlessHost _host = new();

    public void Dispose() => _host.Dispose();

    [Fact]
    public void OtherThreadsCanRunWorkOnTheMainThread()
    {
        // Fetched here, on the main thread, because the property may have to create the
        // dispatcher, and another thread could get null.
        var dispatcher = Dispatcher;
        // RunOnOwnerThread blocks the worker until the main thread has run the function. The test
        // thread must therefore run frames; waiting for the result directly would leave both
        // threads stuck.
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
            // An asynchronous call has no caller left to throw to, so its error goes to the
            // callback. It is sent before the blocking call, and the test relies on it being
            // handled by the time that call ends.
            dispatcher.RunOnOwnerThreadAsync(() => throw new InvalidOperationException("torn"), error => reportedError = error);
            return dispatcher.RunOnOwnerThread<int>(() => throw new InvalidOperationException("stuck"));
        });
        RunFramesUntilCompleted(failingCall);
        Assert.Equal("torn", reportedError!.Message);
        // The blocking call rethrows on the worker, which makes the task fail. The task wraps the
        // error in an AggregateException, hence InnerException.
        Assert.Equal("stuck", failingCall.Exception!.InnerException!.Message);
    }

    /// <summary>A call during or after the end of the main loop is cancelled instead of waiting forever.</summary>
    [Fact]
    public void NoThreadWaitsForAMainLoopThatHasEnded()
    {
        var dispatcher = Dispatcher;
        var isCallDuringQuitReleased = false;
        AppLifeCycleManager.OnQuit += (_, _) =>
        {
            // The handler occupies the main thread while it waits, so the call cannot be served in
            // the meantime and has to be cancelled. The wait handle merely tells whether the task
            // has ended, whereas Task.Wait would throw on failure.
            IAsyncResult callDuringQuit = CallMainThread();
            isCallDuringQuitReleased = callDuringQuit.AsyncWaitHandle.WaitOne(TimeSpan.FromSeconds(5));
        };
        AppLifeCycleManager.Initialize();
        // This call races with the quit on the next line: the worker may reach the dispatcher
        // before, during or after it.
        var callBeforeQuit = CallMainThread();
        GameLoop.Quit();

        // The call before the quit may be completed or cancelled, but must not wait forever.
        var failure = callBeforeQuit.ContinueWith(static call => call.Exception?.InnerException, TaskScheduler.Default).Result;
        // Null means that the call was completed in time.
        Assert.True(failure is null or OperationCanceledException);
        Assert.True(isCallDuringQuitReleased);
        // GetResult rethrows the original exception, which Assert.Throws needs because it compares
        // the exact type. Result would wrap it in an AggregateException.
        Assert.Throws<OperationCanceledException>(() => CallMainThread().GetAwaiter().GetResult());

        Task<int> CallMainThread() => RunOnAnotherThread(() => dispatcher.RunOnOwnerThread(() => 1));
    }

    [Fact]
    public void WorkIsAcceptedDuringTheQuitButNotLater()
    {
        var dispatcher = ThreadDispatcher.GlobalInstance!;
        var completedWork = new List<string>();
        AppLifeCycleManager.Initialize();
        // The handler waits for the worker on the main thread. This does not deadlock, because
        // RunOnOwnerThreadAsync queues the work without waiting for it.
        AppLifeCycleManager.OnQuit += (_, _) => SendToMainThread("sent during the quit");
        GameLoop.Quit();
        // Work queued by a quit handler has run by the time Quit returns.
        Assert.Equal(["sent during the quit"], completedWork);

        // The refusal is reported through the error callback, not thrown, and the work itself is
        // skipped.
        Assert.IsType<OperationCanceledException>(SendToMainThread("sent after the quit"));
        Assert.Equal(["sent during the quit"], completedWork);

        // Returns the reported error, or null.
        Exception? SendToMainThread(string name) => RunOnAnotherThread(() =>
        {
            Exception? reportedError = null;
            dispatcher.RunOnOwnerThreadAsync(() => completedWork.Add(name), error => reportedError = error);
            // Read straight after the call, so a refusal is seen here only if the dispatcher
            // reports it before returning.
            return reportedError;
        }).Result;
    }

    [Fact]
    public void ADispatcherOfAnotherThreadIsRefused()
    {
        var console = new ConsoleLog();
        var broadcaster = NexoPlatformBroadcaster.Initialize();
        // A dispatcher belongs to the thread that constructs it, here a worker that ends straight
        // away.
        var dispatcherOfAnotherThread = RunOnAnotherThread(static () => new ThreadDispatcher()).Result;
        broadcaster.SetThreadDispatcher(dispatcherOfAnotherThread);
        // The broadcaster refuses without an exception: the property stays null and one line is
        // logged.
        Assert.Null(broadcaster.ThreadDispatcher);
        Assert.Single(console.Lines);
    }

    [Fact]
    public void OnlyTheMainThreadCreatesTheGlobalDispatcher()
    {
        // The other thread asks first, before this test has read the property on the main thread.
        // It gets null instead of a dispatcher that it would own.
        Assert.Null(RunOnAnotherThread(static () => ThreadDispatcher.GlobalInstance).Result);
        Assert.True(ThreadDispatcher.GlobalInstance!.IsOnOwnerThread());
    }

    /// <summary>
    /// A task runs in the first step and then every 3 steps. If it requests a retry each time, it waits 3 steps at first and 5 steps later.
    /// After an error, its delays are counted from the start of the test.
    /// </summary>
    [Theory]
    [InlineData(State.Retry, TaskOptions.None, new[] { 1, 4, 9, 14 })]
    [InlineData(State.InProgress, TaskOptions.None, new[] { 1, 4, 7, 10, 13 })]
    [InlineData(State.Retry, TaskOptions.DelayFirstExecution, new[] { 3, 8, 13 })]
    [InlineData(State.Error, TaskOptions.None, new[] { 1, 3, 6, 9, 12, 15 })]
    [InlineData(State.Error, TaskOptions.RemoveOnError, new[] { 1 })]
    [InlineData(State.Done, TaskOptions.None, new[] { 1 })]
    public void TasksRunAtTheirIntervals(State result, TaskOptions options, int[] expectedSteps)
    {
        // With Retry, the delays advance through the list and stay at its last value: 1, then 1 +
        // 3 = 4, 4 + 5 = 9 and 9 + 5 = 14. InProgress keeps the delay of 3, giving 1, 4, 7, 10,
        // 13. A delayed first execution starts at 3 and goes on with 3 + 5 = 8.
        var manager = new FrameControlledTaskManager([3, 5]);
        // Declared outside the loop because RunTask captures it to record the step in which it was
        // called.
        var step = 0;
        var executedSteps = new List<int>();
        manager.Push("cow", RunTask, options, "Feed");
        for (step = 1; step <= 15; step++)
        {
            manager.Update(1);
        }

        Assert.Equal(expectedSteps, executedSteps);

        State RunTask()
        {
            executedSteps.Add(step);
            return result;
        }
    }

    [Fact]
    public void ATaskCanWaitInSeconds()
    {
        var manager = new FrameControlledTaskManager();
        var task = new PeriodicTask();
        manager.Push(task, "");
        // Five seconds stop short of the third run, which would be due after 6 seconds.
        RunFor(seconds: 5, manager);

        // The task runs after 0 and 3 seconds.
        Assert.Equal(2, task.RunCount);
    }

    [Fact]
    public void ACancelledTaskDoesNotRun()
    {
        var manager = new FrameControlledTaskManager();
        var task = new PeriodicTask();
        manager.Push(task, "");
        // Cancelled before the first update, so even the immediate first run must be skipped. The
        // manager must also stop tracking the task.
        task.Cancel();
        RunFor(seconds: 5, manager);
        Assert.Equal(0, task.RunCount);
        Assert.False(manager.IsRunning(task));
    }

    /// <summary>
    /// A task that is added during a frame runs in the same frame. If this task adds another one, that one has to wait for the next frame.
    /// </summary>
    [Fact]
    public void ATaskThatPushesItsSuccessorDoesNotBlockTheFrame()
    {
        var manager = new FrameControlledTaskManager();
        var runCount = 0;
        PushTask();
        // The first task runs and pushes a second, which runs in this update too and pushes a
        // third. The third waits, so the count is 2. The next update runs the third and fourth
        // tasks, giving 4.
        manager.Update(0);
        Assert.Equal(2, runCount);
        manager.Update(0);
        Assert.Equal(4, runCount);

        void PushTask() => manager.Push("chain", RunAndPushSuccessor, TaskOptions.None, "");

        State RunAndPushSuccessor()
        {
            runCount++;
            PushTask();
            // Done removes the finished task, so the chain continues solely through the pushed
            // successor. A manager that ran successors without limit would never leave Update.
            return State.Done;
        }
    }

    [Fact]
    public void ABrokenTaskDoesNotStopOthers()
    {
        var manager = new FrameControlledTaskManager([1]);
        var runCount = 0;
        // Both broken tasks are pushed before the working one, so an exception that escaped from
        // either would keep the counter from running.
        manager.Push(new TaskWithoutIntervals(), "");
        manager.Push(new ThrowingTask(), "");
        manager.Push("cow", CountRun, TaskOptions.None, "");
        for (var i = 0; i < 5; i++)
        {
            // No time passes, yet the task with an interval of 1 runs in each update. Without the
            // time-based option, intervals count updates.
            manager.Update(0);
        }

        Assert.Equal(5, runCount);

        State CountRun()
        {
            runCount++;
            return State.InProgress;
        }
    }

    /// <summary>
    /// Subscribers with lower numbers are called first. Listeners are called before all subscribers when the game pauses, and after them
    /// when it resumes.
    /// </summary>
    [Fact]
    public void SubscribersAreCalledInOrderEvenIfOneFails()
    {
        var events = new List<string>();
        AppLifeCycleManager.Initialize();
        AppLifeCycleManager.OnPause += (_, _) => events.Add("pause listener");
        // The broken listener is registered ahead of a working one. A plain event call would stop
        // at the exception, so the handlers must be called separately.
        AppLifeCycleManager.OnResume += static (_, _) => throw new InvalidOperationException("A broken listener.");
        AppLifeCycleManager.OnResume += (_, _) => events.Add("resume listener");
        // The names give the expected order, not the order of registration. Equal numbers keep the
        // order in which they were registered, so "second" precedes "third".
        Subscribe(new SortedEventSubscriber(order: 5, "second"));
        Subscribe(new InternalEventSubscriber(int.MinValue, "first"));
        Subscribe(new SortedEventSubscriber(order: 5, "third"));

        // Raises the pause events and then the resume events, so both halves of the expected list
        // come from this one call.
        _host.PauseFor(TimeSpan.FromMinutes(1));
        Assert.Equal(
            [
                "pause listener", "pause first", "pause second", "pause third",
                "resume first", "resume second", "resume third", "resume listener",
            ],
            events);

        void Subscribe(SortedEventSubscriber subscriber)
        {
            subscriber.OnPause += (_, _) =>
            {
                events.Add($"pause {subscriber.Name}");
                // Thrown after the event is recorded, so the list shows both that this subscriber
                // was reached and that the next one still is.
                throw new InvalidOperationException("A broken subscriber.");
            };
            subscriber.OnResume += (_, _) => events.Add($"resume {subscriber.Name}");
            AppLifeCycleManager.RegisterSortedEventSubscriber(subscriber);
        }
    }

    /// <summary>Negative values are reserved for the framework's own subscribers.</summary>
    [Fact]
    public void AGamesSubscriberCannotHaveANegativeOrder() =>
        Assert.Throws<ArgumentException>(static () => new SortedEventSubscriber(order: -1, "x"));

    /// <summary>When the focus changes, subscribers are called before listeners. When the game quits, listeners are called first.</summary>
    [Fact]
    public void FocusAndQuitEventsReachListenersAndSubscribers()
    {
        var events = new List<string>();
        var subscriber = new SortedEventSubscriber(order: 1, "cow");
        AppLifeCycleManager.Initialize();
        AppLifeCycleManager.OnGainFocus += (_, _) => events.Add("listener: focus gained");
        AppLifeCycleManager.OnLooseFocus += (_, _) => events.Add("listener: focus lost");
        AppLifeCycleManager.OnQuit += (_, _) => events.Add("listener: quit");
        AppLifeCycleManager.RegisterSortedEventSubscriber(subscriber);
        subscriber.OnGainFocus += (_, _) => events.Add("subscriber: focus gained");
        subscriber.OnLooseFocus += (_, _) => events.Add("subscriber: focus lost");
        subscriber.OnQuit += (_, _) => events.Add("subscriber: quit");

        GameLoop.SetFocus(hasFocus: false);
        GameLoop.SetFocus(hasFocus: true);
        Assert.Equal(["subscriber: focus lost", "listener: focus lost", "subscriber: focus gained", "listener: focus gained"], events);

        events.Clear();
        // Disposing cuts the connection to the game loop, so the focus change below reaches
        // neither the listeners nor the subscriber.
        AppLifeCycleManager.Dispose();
        GameLoop.SetFocus(hasFocus: false);
        Assert.Empty(events);

        // The listeners remain registered, but not the subscriber.
        AppLifeCycleManager.Initialize();
        AppLifeCycleManager.RegisterSortedEventSubscriber(subscriber);
        GameLoop.Quit();
        Assert.Equal(["listener: quit", "subscriber: quit"], events);
    }

    /// <summary>The connection is checked regularly, and also when the game resumes.</summary>
    [Fact]
    public void AConnectionChangeIsReportedWithinFifteenSeconds()
    {
        var reportedStates = new List<string>();
        // Set before initialisation so that monitoring starts from an online state. That starting
        // state is not reported as a change.
        Reachability.SimulatedConnection = NetworkKind.LocalNetwork;
        AppLifeCycleManager.Initialize();
        AppLifeCycleManager.OnInternetAvailabilityChange += (_, change) => reportedStates.Add(change.IsOnline ? "online" : "offline");
        _host.Run(1);
        Reachability.SimulatedConnection = NetworkKind.None;
        // Slightly more than 15 seconds, so that a check falls within this span wherever the
        // previous one happened.
        _host.Run(15.1);
        Assert.Equal(["offline"], reportedStates);

        Reachability.SimulatedConnection = NetworkKind.CarrierData;
        // Resuming must trigger a check of its own, since no further span of 15 seconds is run
        // afterwards. Mobile data counts as online like the local network.
        _host.PauseFor(TimeSpan.FromHours(1));
        _host.RunFrames();
        Assert.Equal(["offline", "online"], reportedStates);
    }

    /// <summary>A callback that is added during another callback runs in the next frame.</summary>
    [Fact]
    public void LateUpdateCallbacksRunOnceEvenIfOneFails()
    {
        var completedCallbacks = new List<string>();
        AppLifeCycleManager.Initialize();
        // Queued first, so its exception must not keep the next callback from running.
        AppLifeCycleManager.EnqueueLateUpdateCallback(static () => throw new InvalidOperationException("A broken callback."));
        AppLifeCycleManager.EnqueueLateUpdateCallback(() =>
        {
            completedCallbacks.Add("first");
            AppLifeCycleManager.EnqueueLateUpdateCallback(() => completedCallbacks.Add("second"));
        });
        _host.RunFrames();
        Assert.Equal(["first"], completedCallbacks);
        // Runs more frames than the second callback needs. A callback that stayed in the queue
        // would appear twice in the list.
        _host.RunFrames(2);
        Assert.Equal(["first", "second"], completedCallbacks);
    }

    /// <summary>The dispatcher of the main thread.</summary>
    private static ThreadDispatcher Dispatcher
    {
        get
        {
            // Must be called on the main thread and before GlobalInstance is read, so that the
            // value below is not null.
            ThreadDispatcher.EnsureGlobalInstanceCreatedOnMainThread();
            return ThreadDispatcher.GlobalInstance!;
        }
    }

    /// <summary>Simulates the given number of seconds, with two updates of the task manager per second.</summary>
    private static void RunFor(int seconds, FrameControlledTaskManager manager)
    {
        // Five seconds become 10 updates of 0.5. Binary floating point holds 0.5 exactly, so the
        // sum has no rounding error.
        for (var i = 0; i < seconds * 2; i++)
        {
            manager.Update(0.5f);
        }
    }

    private void RunFramesUntilCompleted(Task task)
    {
        // Has no time limit, so the task must be able to finish once frames are running.
        while (!task.IsCompleted)
        {
            _host.RunFrames();
        }
    }

    /// <summary>Runs the function on its own thread. An ordinary task could run on the waiting thread itself.</summary>
    private static Task<T> RunOnAnotherThread<T>(Func<T> work) =>
        Task.Factory.StartNew(work, CancellationToken.None, TaskCreationOptions.LongRunning, TaskScheduler.Default);

    /// <summary>Runs at once, and then every three seconds.</summary>
    private sealed class PeriodicTask : FrameControlledTaskRunnableAbstract
    {
        public int RunCount { get; private set; }

        public override string Subject => nameof(PeriodicTask);

        /// <summary>
        /// Makes the interval below count seconds. Counted in updates, it would give runs at
        /// updates 1, 4, 7 and 10 of RunFor, so 4 runs instead of 2.
        /// </summary>
        public override TaskOptions Options => TaskOptions.TimeBasedExecution;

        public override State Run()
        {
            RunCount++;
            return State.InProgress;
        }

        public override long[] GetIteratorThresholdList() => [3];
    }

    /// <summary>
    /// Implements the interface directly so that IsCancelled can throw. The failure thus comes from
    /// a property and not from Run, where an exception would be more expected.
    /// </summary>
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

        /// <summary>
        /// Null means that the task brings no intervals of its own, unlike the empty list of
        /// TaskWithoutIntervals.
        /// </summary>
        public long[]? GetIteratorThresholdList() => null;
    }

    private sealed class TaskWithoutIntervals : FrameControlledTaskRunnableAbstract
    {
        public override string Subject => nameof(TaskWithoutIntervals);

        public override State Run() => State.Retry;

        /// <summary>
        /// An empty list offers no delay to choose, although Run asks for a retry.
        /// </summary>
        public override long[] GetIteratorThresholdList() => [];
    }
}
