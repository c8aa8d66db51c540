using Nexo;
using Quenza.Core.NexoUtil;
using Quenza.Core.Util;
using Xunit;
using ITimer = Quenza.Core.Util.ITimer;

namespace Publisher.Tests.Kernel;

public class TimerTests : KernelTest
{
    private int _fired;

    [Fact]
    public void ATimerMovedByHandFiresAtEveryStepPastItsDelayUntilItIsStopped()
    {
        using var timer = new MockTimer(TimeSpan.FromMilliseconds(10), Fire);
        timer.FakeUpdateDelay(TimeSpan.FromMilliseconds(10));
        Assert.Equal(0, _fired);
        timer.FakeUpdateDelay(TimeSpan.FromMilliseconds(1));
        timer.FakeUpdateDelay(TimeSpan.FromMilliseconds(1));
        Assert.Equal(2, _fired);

        timer.Cancel();
        timer.FakeUpdateDelay(TimeSpan.FromMilliseconds(99));

        Assert.Equal(2, _fired);
        Assert.Equal(["Precondition Failed! Statement is not false. timerStopped"], Logged);
    }

    [Fact]
    public void APoolTimerFiresOnceAndStartsAnewWhenRestarted()
    {
        var timer = new ThreadedTimer(TimeSpan.FromSeconds(1), Fire);
        Host.Run(0.5);
        timer.RestartWithTime(2.5f);
        Host.Run(2.4);
        Assert.Equal(0, _fired);
        Host.Run(5);
        Assert.Equal(1, _fired);

        timer.RestartWithTime(TimeSpan.FromSeconds(1));
        timer.Dispose();
        timer.RestartWithTime(TimeSpan.FromSeconds(1));
        Host.Run(5);

        Assert.Equal(1, _fired);
        Assert.Equal(["Precondition Failed! Statement is not false. disposed"], Logged);
    }

    [Fact]
    public void ATimerThatItsOwnActionRestartsIsNotLost()
    {
        // As on a busy machine: what is due at once has run before the one who asked for it goes on.
        Clock.Source = new HastyClock(Clock.Source);
        ThreadedTimer? timer = null;
        timer = new ThreadedTimer(TimeSpan.FromSeconds(1), () =>
        {
            Fire();
            if (_fired < 3)
            {
                timer!.RestartWithTime(TimeSpan.FromSeconds(_fired == 1 ? 0 : 1));
            }
        });
        Host.Run(3);
        Assert.Equal(3, _fired);
    }

    [Fact]
    public void APoolTimerTakesDelaysThatAreOverAndDelaysOfMonths()
    {
        using var fired = new ManualResetEventSlim();
        Clock.Source = TimeProvider.System;
        using var late = new ThreadedTimer(TimeSpan.FromSeconds(-5), fired.Set);
        using var distant = new ThreadedTimer(TimeSpan.FromDays(60), Fire);
        Finish(fired);
        Assert.Equal(0, _fired);
    }

    [Fact]
    public void AnEngineTimerCountsGameTimeAndFiresOnce()
    {
        using var dispatcher = new NexoThreadDispatcher();
        var timer = dispatcher.StartTimer(TimeSpan.FromSeconds(1), Fire)!;
        Host.Run(0.9);
        Assert.Equal(0, _fired);
        Host.Run(3);
        Assert.Equal(1, _fired);

        timer.RestartWithTime(TimeSpan.FromSeconds(1));
        Host.Run(3);
        Assert.Equal(2, _fired);
    }

    [Theory]
    [InlineData(false, false)]
    [InlineData(false, true)]
    [InlineData(true, false)]
    [InlineData(true, true)]
    public void ACancelledEngineTimerNeverFiresWhereverItWasMadeAndCancelled(bool isMadeOnWorker, bool isCancelledOnWorker)
    {
        using var dispatcher = new NexoThreadDispatcher();
        ITimer? timer = null;
        On(isMadeOnWorker, () => timer = dispatcher.StartTimer(TimeSpan.FromMilliseconds(1), Fire));
        On(isCancelledOnWorker, () => timer!.Cancel());
        Host.Run(1);
        Assert.Equal(0, _fired);

        On(isMadeOnWorker, () => timer!.RestartWithTime(TimeSpan.FromMilliseconds(1)));
        On(isCancelledOnWorker, () => timer!.RestartWithTime(TimeSpan.FromSeconds(2)));
        Host.Run(1);
        Assert.Equal(0, _fired);
        Host.Run(2);
        Assert.Equal(1, _fired);
    }

    [Fact]
    public void ATimersBeatsArriveThroughItsDispatcherAndNeverFillItsQueue()
    {
        using var dispatcher = new SingleThreadDispatcher(3);
        using var release = new ManualResetEventSlim();
        dispatcher.Invoke(() => Finish(release));
        using var heartBeat = dispatcher.GenerateHeartBeat()!;
        heartBeat.HeartBeat += Fire;
        Host.Run(10);
        var hasRoom = false;
        dispatcher.Invoke(() => hasRoom = true);

        release.Set();
        dispatcher.WaitToFinish();
        Assert.True(hasRoom);
        Assert.Equal(1, _fired);

        Host.Run(0.11);
        dispatcher.WaitToFinish();
        Assert.Equal(2, _fired);

        heartBeat.Dispose();
        Host.Run(1);
        dispatcher.WaitToFinish();
        Assert.Equal(2, _fired);
    }

    [Fact]
    public void AFailingSubscriberEndsOneHandMadeBeatAndNotTheNext()
    {
        using var heartBeat = new ManualHeartBeat();
        heartBeat.Pump();
        var isFailing = true;
        heartBeat.HeartBeat += () => _ = isFailing ? throw new InvalidOperationException("boom") : 0;
        heartBeat.HeartBeat += Fire;

        heartBeat.Pump();
        Assert.Equal(0, _fired);

        isFailing = false;
        heartBeat.Pump();
        Assert.Equal(1, _fired);
        Assert.Equal(["Encountered exception in event handler: HeartBeat. (boom)"], Logged);
    }

    private static void On(bool worker, Action action)
    {
        if (worker)
        {
            OnWorker(action);
        }
        else
        {
            action();
        }
    }

    private void Fire() => Interlocked.Increment(ref _fired);

    private sealed class HastyClock(TimeProvider clock) : TimeProvider
    {
        public override DateTimeOffset GetUtcNow() => clock.GetUtcNow();

        public override System.Threading.ITimer CreateTimer(TimerCallback callback, object? state, TimeSpan dueTime, TimeSpan period)
        {
            var timer = new HastyTimer(clock.CreateTimer(callback, state, Timeout.InfiniteTimeSpan, period), () => callback(state));
            timer.Change(dueTime, period);
            return timer;
        }
    }

    private sealed class HastyTimer(System.Threading.ITimer timer, Action fire) : System.Threading.ITimer
    {
        public bool Change(TimeSpan dueTime, TimeSpan period)
        {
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
