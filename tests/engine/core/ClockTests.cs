/*
 * Checks that Clock.RunAt shifts the time read inside an action but not the host's own time or its
 * timers. The expected values derive from the host's time, which stands still while no frame runs,
 * so they can be compared exactly.
 */
using Xunit;

namespace Nexo.Tests;

public sealed class ClockTests : IDisposable
{
    private readonly HeadlessHost _host = new();

    public void Dispose() => _host.Dispose();

    [Fact]
    public void RunAtChangesTheTimeOnlyForTheGivenAction()
    {
        var now = _host.Now.UtcDateTime;
        var outerTime = now.AddHours(-8);
        var innerTime = outerTime.AddHours(-1);
        var timeInOuterAction = default(DateTime);
        var timeInInnerAction = default(DateTime);
        var timeOnOtherThread = default(DateTime);
        Clock.RunAt(outerTime, () =>
        {
            // A new thread inherits the execution context, so this read also shows that the
            // shifted time does not travel with it.
            var thread = new Thread(() => timeOnOtherThread = Clock.UtcNow);
            thread.Start();
            thread.Join();
            Clock.RunAt(innerTime, () => timeInInnerAction = Clock.UtcNow);
            // Read after the inner call, to show that the outer time is restored.
            timeInOuterAction = Clock.UtcNow;
        });

        Assert.Equal(outerTime, timeInOuterAction);
        Assert.Equal(innerTime, timeInInnerAction);
        Assert.Equal(now, timeOnOtherThread);
        Assert.Equal(now, Clock.UtcNow);
    }

    [Fact]
    public void RunAtDoesNotDelayTimersCreatedByTheAction()
    {
        var eightHoursAgo = _host.Now.UtcDateTime.AddHours(-8);
        var oneSecond = TimeSpan.FromSeconds(1);
        var timerCallCount = 0;
        // Without a period the timer fires once, and its one second must end within the 2 seconds
        // run below.
        Clock.RunAt(eightHoursAgo, () =>
            Clock.Source.CreateTimer(_ => timerCallCount++, state: null, dueTime: oneSecond, period: Timeout.InfiniteTimeSpan));

        _host.Run(2);
        Assert.Equal(1, timerCallCount);
    }
}
