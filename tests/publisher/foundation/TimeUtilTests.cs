/*
 * Checks the conversions between DateTime and timestamps counted from TimeUtil.Epoch, and the
 * sources of the current time. Elapsed time follows Host, while the date comes from Clock unless
 * TimeUtil.OverrideDateTimeUtc is set. Both sources are shared state, so a test sets them before
 * it calls TimeUtil.
 */
using Nexo;
using Publisher.Tests.Kernel;
using Quenza.Core.Util;
using Xunit;

namespace Publisher.Tests.Foundation;

public class TimeUtilTests : PublisherTestBase
{
    private static readonly DateTime MaxDateTimeUtc = DateTime.SpecifyKind(DateTime.MaxValue, DateTimeKind.Utc);

    /// <summary>The time in seconds since the program started.</summary>
    [Fact]
    public void TheCurrentTimeStartsAtZero()
    {
        Assert.Equal(0, TimeUtil.CurrentTime);

        // The time advances as the host runs. The tolerance allows for rounding when it is added
        // up.
        Host.Run(2);
        Assert.Equal(2, TimeUtil.CurrentTime, tolerance: 0.001);
    }

    [Fact]
    public void AnOverriddenTimeAppliesToEveryTimestamp()
    {
        TimeUtil.OverrideDateTimeUtc = TimeUtil.Epoch.AddSeconds(12.5);
        // Whole seconds are cut off and not rounded, while the other two formats keep the half
        // second.
        Assert.Equal(12, TimeUtil.CurrentTimestamp());
        Assert.Equal(12.5, TimeUtil.CurrentTimestampDouble());
        Assert.Equal(12500, TimeUtil.CurrentTimeStampInMilliseconds());

        // Null ends the override, and the time comes from the clock again.
        TimeUtil.OverrideDateTimeUtc = null;
        Assert.Equal(Clock.UtcNow, TimeUtil.CurrentDateTime());
    }

    [Fact]
    public void ATimeWithoutAZoneIsLocal()
    {
        Clock.Source = new TwoHoursAheadClock();
        // A DateTime without a kind is read as local time. Midnight in a zone two hours ahead is
        // 22:00 UTC on the day before, so the result is minus 2 * 3600 seconds.
        Assert.Equal(-7200, TimeUtil.DateTimeToTimestamp(new DateTime(1970, 1, 1)));
    }

    /// <summary>
    /// The negative rows tell truncation from rounding down, which would turn -0.9 into -1 and -1.5
    /// into -2.
    /// </summary>
    [Theory]
    [InlineData(-0.9, 0)]
    [InlineData(-1.5, -1)]
    [InlineData(1.9, 1)]
    public void TimestampsAreTruncatedTowardsZero(double seconds, long expected) =>
        Assert.Equal(expected, TimeUtil.DateTimeToTimestamp(TimeUtil.Epoch.AddSeconds(seconds)));

    /// <summary>
    /// Half a millisecond is rounded away from zero for both signs. The method expects seconds,
    /// hence the division by 1000.
    /// </summary>
    [Theory]
    [InlineData(1000.5, 1001)]
    [InlineData(-1000.5, -1001)]
    public void UnixTimeIsRoundedToMilliseconds(double milliseconds, int expected) =>
        Assert.Equal(TimeUtil.Epoch.AddMilliseconds(expected), TimeUtil.TimestampToDateTime(milliseconds / 1000));

    /// <summary>
    /// As ticks, 1e15 ms would be 1e19, more than a long can hold. 3e14 ms fits into a long but
    /// lies after the year 9999, so another check catches it. -1e14 ms lies before the year 1 and
    /// is clamped without a log entry.
    /// </summary>
    [Theory]
    [InlineData(1e15, "timestamp max ms")]
    [InlineData(3e14, "timestamp max ticks")]
    [InlineData(-1e15, "timestamp min ms")]
    [InlineData(-1e14, null)]
    public void TimestampsOutOfRangeAreClamped(double milliseconds, string? expectedLog)
    {
        Assert.Equal(milliseconds > 0 ? MaxDateTimeUtc : DateTime.MinValue, TimeUtil.MillisecondsTimestampToDateTime(milliseconds));
        Assert.Equal(expectedLog == null ? [] : [$"Precondition Failed! Statement is not false. {expectedLog}"], LoggedMessages);
    }

    private sealed class TwoHoursAheadClock : TimeProvider
    {
        public override TimeZoneInfo LocalTimeZone => TimeZoneInfo.CreateCustomTimeZone("here", TimeSpan.FromHours(2), null, null);
    }
}
