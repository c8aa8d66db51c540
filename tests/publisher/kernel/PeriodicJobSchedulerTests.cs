/*
 * Checks when PeriodicJobScheduler raises OnUpdate. Nothing runs in the background: AdvanceTime
 * moves the host's clock and then pumps the heart beat, and _runCount shows how often the job has
 * run. Each test has to start the scheduler and pump once before it can count on the first run.
 */
using Quenza.Core.Util;
using Xunit;

namespace Publisher.Tests.Kernel;

public sealed class PeriodicJobSchedulerTests : PublisherTestBase
{
    private readonly ManualHeartBeat _heartBeat = new();
    private readonly PeriodicJobScheduler _scheduler;
    private int _runCount;

    public PeriodicJobSchedulerTests()
    {
        // Build returns null for settings it refuses, such as an interval of zero. The default
        // settings give an interval of one minute.
        _scheduler = new PeriodicJobScheduler(_heartBeat, new PeriodicJobSchedulerSettings.Builder().Build()!);
        _scheduler.OnUpdate += (_, _) => _runCount++;
    }

    public override void Dispose()
    {
        _scheduler.Dispose();
        base.Dispose();
    }

    [Fact]
    public void AJobRunsImmediatelyAndThenOncePerMinute()
    {
        _scheduler.Start();
        _heartBeat.Pump();
        Assert.Equal(1, _runCount);

        AdvanceTime(59);
        Assert.Equal(1, _runCount);

        AdvanceTime(1);
        Assert.Equal(2, _runCount);
    }

    [Fact]
    public void SettingTheClockBackDoesNotDelayAJob()
    {
        _scheduler.Start();
        _heartBeat.Pump();
        // The pump that follows lets the scheduler see the earlier time without any interval
        // having passed. The next run is then due 60 seconds later, not a day and 60 seconds.
        Host.Now -= TimeSpan.FromDays(1);
        _heartBeat.Pump();
        AdvanceTime(59);
        Assert.Equal(1, _runCount);

        AdvanceTime(1);
        Assert.Equal(2, _runCount);
    }

    [Fact]
    public void AnExceptionInAJobIsLoggedAndDoesNotStopTheScheduler()
    {
        // Added after the counter from the constructor, so each run is counted before this handler
        // throws.
        _scheduler.OnUpdate += static (_, _) => throw new InvalidOperationException("boom");
        _scheduler.Start();
        _heartBeat.Pump();
        AdvanceTime(60);
        Assert.Equal(2, _runCount);
        Assert.Equal(["RaiseOnUpdate() failed (boom)", "RaiseOnUpdate() failed (boom)"], LoggedMessages);
    }

    [Fact]
    public void ASchedulerCanBeStoppedAndRestartedWithADelay()
    {
        Assert.True(_scheduler.Start());
        Assert.False(_scheduler.Start());
        _heartBeat.Pump();
        Assert.True(_scheduler.Stop());
        Assert.False(_scheduler.Stop());
        // Longer than the interval, so a scheduler that was still running would count a second run
        // here.
        AdvanceTime(100);
        Assert.Equal(1, _runCount);

        // The delay replaces the immediate first run: nothing happens after 9 seconds, and the job
        // runs at 10.
        _scheduler.Start(initialDelay: TimeSpan.FromSeconds(10));
        AdvanceTime(9);
        Assert.Equal(1, _runCount);

        AdvanceTime(1);
        Assert.Equal(2, _runCount);
    }

    [Fact]
    public void AnIntervalMustBePositive()
    {
        // The setter logs the refused value and keeps the old one, while the builder answers the
        // same value with null.
        _scheduler.Interval = TimeSpan.Zero;
        Assert.Equal(TimeSpan.FromMinutes(1), _scheduler.Interval);
        Assert.Equal(["Precondition Failed! Statement is not true. value > TimeSpan.Zero"], LoggedMessages);
        Assert.Null(new PeriodicJobSchedulerSettings.Builder { Interval = TimeSpan.Zero }.Build());
    }

    private void AdvanceTime(double seconds)
    {
        Host.Now += TimeSpan.FromSeconds(seconds);
        _heartBeat.Pump();
    }
}
