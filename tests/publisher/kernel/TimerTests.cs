/*
 * Counts how often the actions of timers and heartbeats run while they are delayed, restarted,
 * cancelled and disposed. Tests move time on with Host.Run or FakeUpdateDelay and compare
 * _fireCount before and after a due time; Fire does the counting, possibly on another thread than
 * the test's. Two tests set Clock.Source before they create a timer: one makes zero delays fire
 * inside the call that sets them, through ImmediateTimerClock and ImmediateTimer, and the other
 * uses real system time.
 */
using Nexo;
using Quenza.Core.NexoUtil;
using Quenza.Core.Util;
using Xunit;
using ITimer = Quenza.Core.Util.ITimer;

namespace Publisher.Tests.Kernel;

public class TimerTests : PublisherTestBase
{
    /// <summary>
    /// Starts at 0 in each test case, because xUnit creates a new instance of the class for it.
    /// </summary>
    private int _fireCount;

    [Fact]
    public void AMockTimerFiresAtEveryUpdateAfterItsDelay()
    {
        using var timer = new MockTimer(TimeSpan.FromMilliseconds(10), Fire);
        timer.FakeUpdateDelay(TimeSpan.FromMilliseconds(10));

        // The delay is over, but only the next update fires the timer.
        Assert.Equal(0, _fireCount);

        // Both updates fire although each adds only 1 ms, so the mock timer keeps firing until it
        // is cancelled.
        timer.FakeUpdateDelay(TimeSpan.FromMilliseconds(1));
        timer.FakeUpdateDelay(TimeSpan.FromMilliseconds(1));
        Assert.Equal(2, _fireCount);

        // An update after the cancellation leaves the count at 2 and is tolerated with one logged
        // message instead of an exception.
        timer.Cancel();
        timer.FakeUpdateDelay(TimeSpan.FromMilliseconds(99));

        Assert.Equal(2, _fireCount);
        Assert.Equal(["Precondition Failed! Statement is not false. timerStopped"], LoggedMessages);
    }

    [Fact]
    public void AThreadedTimerFiresOnceAndCanBeRestarted()
    {
        var timer = new ThreadedTimer(TimeSpan.FromSeconds(1), Fire);
        Host.Run(0.5);
        // Restarting at 0.5 s with 2.5 s moves the due time from 1 s to 3 s. The next run ends at
        // 2.9 s, so a count of 0 shows that the first due time no longer applies.
        timer.RestartWithTime(2.5f);
        Host.Run(2.4);
        Assert.Equal(0, _fireCount);

        // This run ends at 7.9 s, long after the due time at 3 s. A timer that repeated would have
        // counted more than 1.
        Host.Run(5);
        Assert.Equal(1, _fireCount);

        timer.RestartWithTime(TimeSpan.FromSeconds(1));
        Host.Run(5);
        Assert.Equal(2, _fireCount);
    }

    [Fact]
    public void ADisposedTimerNeitherFiresNorRestarts()
    {
        var timer = new ThreadedTimer(TimeSpan.FromSeconds(1), Fire);
        timer.Dispose();
        timer.RestartWithTime(TimeSpan.FromSeconds(1));
        Host.Run(5);
        Assert.Equal(0, _fireCount);
        Assert.Equal(["Precondition Failed! Statement is not false. disposed"], LoggedMessages);
    }

    [Fact]
    public void ATimerCanBeRestartedByItsOwnAction()
    {
        // As on a busy machine, a timer that is due immediately fires before the call that started it returns.
        Clock.Source = new ImmediateTimerClock(Clock.Source);
        // Declared before it is assigned because FireAndRestart captures it. The first delay must
        // not be zero: the action would then run inside the constructor, while the variable is
        // still null.
        ThreadedTimer? timer = null;
        timer = new ThreadedTimer(TimeSpan.FromSeconds(1), FireAndRestart);
        Host.Run(3);
        // The first firing, after 1 s, restarts with zero, so the second runs nested inside that
        // restart. The second sets a delay of 1 s, which must survive the return of the outer
        // restart, and the third, after 2 s, restarts nothing.
        Assert.Equal(3, _fireCount);

        void FireAndRestart()
        {
            Fire();
            if (_fireCount == 1)
            {
                timer!.RestartWithTime(TimeSpan.Zero);
            }
            else if (_fireCount == 2)
            {
                timer!.RestartWithTime(TimeSpan.FromSeconds(1));
            }
        }
    }

    [Fact]
    public void AThreadedTimerAcceptsNegativeAndVeryLongDelays()
    {
        // System timers reject negative delays other than -1 ms, and delays above 4,294,967,294
        // ms, about 49.7 days. Both delays below are outside that range, so ThreadedTimer has to
        // adapt them before they reach the system.
        Clock.Source = TimeProvider.System;
        using var hasFired = new ManualResetEventSlim();
        using var overdueTimer = new ThreadedTimer(TimeSpan.FromSeconds(-5), hasFired.Set);
        using var distantTimer = new ThreadedTimer(TimeSpan.FromDays(60), Fire);
        WaitFor(hasFired);
        // The overdue timer sets the event and does not count, so 0 means that the timer of 60
        // days has not fired early.
        Assert.Equal(0, _fireCount);
    }

    [Fact]
    public void AnEngineTimerFiresOnceAndCanBeRestarted()
    {
        using var dispatcher = new NexoThreadDispatcher();
        var timer = dispatcher.StartTimer(TimeSpan.FromSeconds(1), Fire)!;
        Host.Run(0.9);
        Assert.Equal(0, _fireCount);

        Host.Run(3);
        Assert.Equal(1, _fireCount);

        timer.RestartWithTime(TimeSpan.FromSeconds(1));
        Host.Run(3);
        Assert.Equal(2, _fireCount);
    }

    /// <summary>
    /// Covers the four combinations of creating and cancelling a timer on the test's thread or on a
    /// worker, since calls from different threads must still take effect in order.
    /// </summary>
    [Theory]
    [InlineData(false, false)]
    [InlineData(false, true)]
    [InlineData(true, false)]
    [InlineData(true, true)]
    public void ACancelledEngineTimerFiresOnlyAfterARestart(bool isCreatedOnWorker, bool isCancelledOnWorker)
    {
        using var dispatcher = new NexoThreadDispatcher();
        ITimer? timer = null;
        // The next step dereferences the variable, so the test relies on the action being finished
        // when RunOnThread returns.
        RunOnThread(isCreatedOnWorker, () => timer = dispatcher.StartTimer(TimeSpan.FromMilliseconds(1), Fire));
        RunOnThread(isCancelledOnWorker, () => timer!.Cancel());
        Host.Run(1);
        Assert.Equal(0, _fireCount);

        // The last call determines the delay.
        RunOnThread(isCreatedOnWorker, () => timer!.RestartWithTime(TimeSpan.FromMilliseconds(1)));
        RunOnThread(isCancelledOnWorker, () => timer!.RestartWithTime(TimeSpan.FromSeconds(2)));
        Host.Run(1);
        Assert.Equal(0, _fireCount);

        // Ends 3 s after the restarts, past the 2 s of the last one. The count of 1 also shows
        // that the replaced delay of 1 ms adds no firing of its own.
        Host.Run(2);
        Assert.Equal(1, _fireCount);
    }

    /// <summary>While an action blocks the dispatcher, at most one heartbeat is queued.</summary>
    [Fact]
    public void HeartBeatsUseTheirDispatcherWithoutFillingItsQueue()
    {
        using var dispatcher = new SingleThreadDispatcher(maxQueueSize: 3);
        using var release = new ManualResetEventSlim();
        // Occupies the dispatcher until the event is set, so whatever is queued in the meantime
        // has to wait.
        dispatcher.Invoke(() => WaitFor(release));
        using var heartBeat = dispatcher.GenerateHeartBeat()!;
        heartBeat.HeartBeat += Fire;
        // Many intervals pass here. If each queued a heartbeat, the three places would be taken
        // and the action below could not be queued.
        Host.Run(10);
        var hasActionRun = false;
        dispatcher.Invoke(() => hasActionRun = true);

        // Must precede WaitToFinish, which would otherwise wait for an action that is itself
        // waiting for this event.
        release.Set();
        dispatcher.WaitToFinish();
        Assert.True(hasActionRun);
        Assert.Equal(1, _fireCount);

        // Long enough for one more heartbeat but too short for two, so the count rises by exactly
        // 1.
        const double LongerThanHeartBeatInterval = 0.11;
        Host.Run(LongerThanHeartBeatInterval);
        dispatcher.WaitToFinish();
        Assert.Equal(2, _fireCount);

        heartBeat.Dispose();
        Host.Run(1);
        dispatcher.WaitToFinish();
        Assert.Equal(2, _fireCount);
    }

    /// <summary>The exception prevents the remaining subscribers from receiving this heartbeat.</summary>
    [Fact]
    public void AnExceptionInASubscriberStopsOnlyOneManualHeartBeat()
    {
        var isFailing = true;
        using var heartBeat = new ManualHeartBeat();
        heartBeat.HeartBeat += () =>
        {
            if (isFailing)
            {
                throw new InvalidOperationException("boom");
            }
        };
        // Subscribed after the failing handler, because handlers run in the order of subscription
        // and the exception has to come first.
        heartBeat.HeartBeat += Fire;

        heartBeat.Pump();
        Assert.Equal(0, _fireCount);

        isFailing = false;
        heartBeat.Pump();
        Assert.Equal(1, _fireCount);
        Assert.Equal(["Encountered exception in event handler: HeartBeat. (boom)"], LoggedMessages);
    }

    [Fact]
    public void AManualHeartBeatNeedsNoSubscribers()
    {
        using var heartBeat = new ManualHeartBeat();
        heartBeat.Pump();
        Assert.Empty(LoggedMessages);
    }

    private static void RunOnThread(bool isWorkerThread, Action action)
    {
        if (isWorkerThread)
        {
            RunOnWorkerThread(action);
        }
        else
        {
            action();
        }
    }

    /// <summary>
    /// Atomic, because actions can run on timer, dispatcher or worker threads.
    /// </summary>
    private void Fire() => Interlocked.Increment(ref _fireCount);

    private sealed class ImmediateTimerClock(TimeProvider clock) : TimeProvider
    {
        public override DateTimeOffset GetUtcNow() => clock.GetUtcNow();

        public override System.Threading.ITimer CreateTimer(TimerCallback callback, object? state, TimeSpan dueTime, TimeSpan period)
        {
            // The inner timer is created with an infinite delay, so it stays idle until Change
            // below decides. A due time of zero therefore runs the callback before CreateTimer
            // returns.
            var timer = new ImmediateTimer(clock.CreateTimer(callback, state, Timeout.InfiniteTimeSpan, period), () => callback(state));
            timer.Change(dueTime, period);
            return timer;
        }
    }

    private sealed class ImmediateTimer(System.Threading.ITimer timer, Action fire) : System.Threading.ITimer
    {
        public bool Change(TimeSpan dueTime, TimeSpan period)
        {
            // Only a delay of exactly zero is handled here, synchronously on the caller's thread.
            // The inner timer is not touched in that case, and the period is ignored.
            if (dueTime != TimeSpan.Zero)
            {
                return timer.Change(dueTime, period);
            }

            fire();
            return true;
        }

        public void Dispose() => timer.Dispose();

        public ValueTask DisposeAsync() => timer.DisposeAsync();
    }
}
