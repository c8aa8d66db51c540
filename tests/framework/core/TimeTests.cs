using System.Globalization;
using Nexo;
using Vrelworks.Framework.Core.Chrono;
using Vrelworks.Framework.Core.Services.Scheduler;
using Vrelworks.Framework.Core.Threading;
using Vrelworks.Framework.Logging;
using Xunit;

namespace Framework.Tests;

public sealed class TimeTests : IDisposable
{
    private readonly HeadlessHost _host = new();

    public void Dispose() => _host.Dispose();

    [Fact]
    public void ScheduledTasksRunOnceUnlessTheyAreCancelled()
    {
        var scheduler = new TaskSchedulerService();
        var done = new List<string>();
        Time.TimeScale = 0;
        scheduler.ScheduleTask(1500, () => done.Add("game time"));
        scheduler.ScheduleTaskRealtime(1500, () => done.Add("real time"));
        scheduler.ScheduleTaskRealtime(1500, () => done.Add("cancelled"))();
        scheduler.ScheduleTaskRealtime(0, () => done.Add("at once"));
        Assert.Empty(done);

        _host.Run(1.4);
        Assert.Equal(["at once"], done);
        _host.Run(5);
        Assert.Equal(["at once", "real time"], done);
        Time.TimeScale = 1;
        _host.Run(1.6);
        Assert.Equal(["at once", "real time", "game time"], done);
    }

    [Fact]
    public void RealTimeContinuesDuringALongFrame()
    {
        var isDone = false;
        new TaskSchedulerService().ScheduleTaskRealtime(5000, () => isDone = true);
        _host.RunFrames();
        _host.Now += TimeSpan.FromSeconds(5);
        _host.RunFrames();
        Assert.True(isDone);
    }

    [Fact]
    public void AnExceptionOnAThreadIsLogged()
    {
        var console = new ConsoleLog();
        ThreadUtils.RunOnThread(() => throw new InvalidOperationException("torn")).Join();
        Assert.Equal(["Exception: InvalidOperationException: torn"], console.Lines);
    }

    [Fact]
    public void AnExceptionInAContinuationIsLogged()
    {
        var console = new ConsoleLog();
        Task.CompletedTask.ContinueOnMainThread(static success => throw new InvalidOperationException("torn"));
        _host.RunFrames();
        Assert.Equal(["Exception: InvalidOperationException: torn"], console.Lines);
    }

    [Theory]
    [InlineData("completed", true, new string[0])]
    [InlineData("cancelled", false, new[] { "The Task has been cancelled." })]
    [InlineData("faulted", false, new[] { "Task execution result in exception", "'One or more errors occurred. (dry)'", "The Task has been faulted." })]
    public void TheResultOfATaskIsReportedInALaterFrame(string end, bool success, string[] logged)
    {
        var console = new ConsoleLog();
        var reports = new List<bool>();
        var task = end switch
        {
            "completed" => Task.CompletedTask,
            "cancelled" => Task.FromCanceled(new CancellationToken(true)),
            _ => Task.FromException(new InvalidOperationException("dry")),
        };
        task.ContinueOnMainThread(Logger.Global, reports.Add);
        Assert.Empty(reports);
        _host.RunFrames();
        Assert.Equal([success], reports);
        Assert.Equal(logged.Length, console.Lines.Count);
        Assert.All(logged.Zip(console.Lines), static pair => Assert.Contains(pair.First, pair.Second));
    }

    [Theory]
    [InlineData("1970-01-01T00:00:00.999", 0)]
    [InlineData("1969-12-31T23:59:59.5", -1)]
    [InlineData("2026-05-01T12:00:00.9999999", 1777636800)]
    public void EpochSecondsAreRoundedDown(string time, long seconds) =>
        Assert.Equal(seconds, DateTime.Parse(time, CultureInfo.InvariantCulture).ToEpochSeconds());

    [Fact]
    public void TimestampsAreAdjustedToServerTime()
    {
        var timestamp = VDateTime.UtcNow;
        Assert.Equal(timestamp.OriginalUtcValue, timestamp.UtcValue);
        Assert.False(timestamp.IsOnline);

        VDateTime.SetOnlineTimestamp(DateTimeUtils.GetCurrentEpochSeconds() - 3600);
        Assert.Equal(1, (timestamp.OriginalUtcValue - timestamp.UtcValue).TotalHours, 0.001);
        Assert.Matches("^{\"originalUtcValue\":\"[^\"]+Z\"}$", timestamp.ToJson());
        Assert.Equal(TimeSpan.Zero, VDateTimeUtils.FromJson(timestamp.ToJson()!).Subtract(timestamp));
    }
}
