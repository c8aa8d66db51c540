/*
 * Checks delayed callbacks, exceptions on threads and in continuations, and the conversion of
 * timestamps. A test schedules its work first, then moves the host on with Run, RunFrames or a
 * direct change of Now, and finally looks at the list or flag that the callbacks have filled.
 * Where errors are expected, the console log is created before the failing code, so that it
 * receives their lines. xUnit creates a new instance for each test case, so each case has its own
 * host.
 */
using System.Globalization;
using Nexo;
using Vrelworks.Framework.Core.Chrono;
using Vrelworks.Framework.Core.Services.Scheduler;
using Vrelworks.Framework.Core.Threading;
using Vrelworks.Framework.Logging;
using Xunit;

namespace Framework.Tests;

/// <summary>Tests scheduled tasks, threads and timestamps.</summary>
public sealed class TimeTests : IDisposable
{
    private readonly HeadlessHost _host = new();

    public void Dispose() => _host.Dispose();

    [Fact]
    public void ScheduledTasksRunOnceUnlessTheyAreCancelled()
    {
        var scheduler = new TaskSchedulerService();
        var completedTasks = new List<string>();

        // The game time stands still.
        Time.TimeScale = 0;
        scheduler.ScheduleTask(1500, () => completedTasks.Add("game time"));
        scheduler.ScheduleTaskRealtime(1500, () => completedTasks.Add("real time"));
        // Even without a delay, the callback needs a frame. The list is still empty once
        // everything has been scheduled.
        scheduler.ScheduleTaskRealtime(0, () => completedTasks.Add("no delay"));
        var cancelTask = scheduler.ScheduleTaskRealtime(1500, () => completedTasks.Add("cancelled"));
        cancelTask();
        Assert.Empty(completedTasks);

        // 1.4 seconds end just before the delay of 1500 ms.
        _host.Run(1.4);
        Assert.Equal(["no delay"], completedTasks);
        _host.Run(5);
        Assert.Equal(["no delay", "real time"], completedTasks);

        Time.TimeScale = 1;
        // The 6.4 seconds so far did not count for the game time, so its full 1.5 seconds must
        // pass now.
        _host.Run(1.6);
        Assert.Equal(["no delay", "real time", "game time"], completedTasks);
    }

    [Fact]
    public void RealTimeContinuesDuringALongFrame()
    {
        var isDone = false;
        new TaskSchedulerService().ScheduleTaskRealtime(5000, () => isDone = true);
        _host.RunFrames();
        // The whole delay falls between two frames, instead of being spread over many.
        _host.Now += TimeSpan.FromSeconds(5);
        _host.RunFrames();
        Assert.True(isDone);
    }

    [Fact]
    public void AnExceptionOnAThreadIsLogged()
    {
        var console = new ConsoleLog();
        // Join returns once the thread has ended, so the line is already logged when it is
        // compared.
        ThreadUtils.RunOnThread(() => throw new InvalidOperationException("torn")).Join();
        Assert.Equal(["Exception: InvalidOperationException: torn"], console.Lines);
    }

    [Fact]
    public void AnExceptionInAContinuationIsLogged()
    {
        var console = new ConsoleLog();
        Task.CompletedTask.ContinueOnMainThread(static _ => throw new InvalidOperationException("torn"));
        _host.RunFrames();
        Assert.Equal(["Exception: InvalidOperationException: torn"], console.Lines);
    }

    [Theory]
    [InlineData(TaskStatus.RanToCompletion, true, new string[0])]
    [InlineData(TaskStatus.Canceled, false, new[] { "The Task has been cancelled." })]
    [InlineData(
        TaskStatus.Faulted,
        false,
        new[] { "Task execution result in exception", "'One or more errors occurred. (dry)'", "The Task has been faulted." })]
    public void TheResultOfATaskIsReportedInALaterFrame(TaskStatus taskStatus, bool isSuccessful, string[] expectedLogTexts)
    {
        var console = new ConsoleLog();
        var reportedResults = new List<bool>();
        var task = taskStatus switch
        {
            TaskStatus.RanToCompletion => Task.CompletedTask,
            TaskStatus.Canceled => Task.FromCanceled(new CancellationToken(canceled: true)),
            _ => Task.FromException(new InvalidOperationException("dry")),
        };
        // Each task has already finished here, so the empty list below shows that the callback
        // waits for a frame instead of running within this call.
        task.ContinueOnMainThread(Logger.Global, reportedResults.Add);
        Assert.Empty(reportedResults);
        _host.RunFrames();
        Assert.Equal([isSuccessful], reportedResults);
        Assert.Equal(expectedLogTexts.Length, console.Lines.Count);
        Assert.All(expectedLogTexts, text => Assert.True(console.Contains(text)));
    }

    /// <summary>
    /// Half a second before the epoch gives -1, not 0, so fractions are rounded towards the past
    /// and not towards zero.
    /// </summary>
    [Theory]
    [InlineData("1970-01-01T00:00:00.999", 0)]
    [InlineData("1969-12-31T23:59:59.5", -1)]
    [InlineData("2026-05-01T12:00:00.9999999", 1777636800)]
    public void EpochSecondsAreRoundedDown(string time, long expectedSeconds) =>
        Assert.Equal(expectedSeconds, DateTime.Parse(time, CultureInfo.InvariantCulture).ToEpochSeconds());

    /// <summary>The clock of the device is one hour ahead of the server's clock.</summary>
    [Fact]
    public void TimestampsAreAdjustedToServerTime()
    {
        var timestamp = VDateTime.UtcNow;
        Assert.Equal(timestamp.OriginalUtcValue, timestamp.UtcValue);
        Assert.False(timestamp.IsOnline);

        // The timestamp already exists, so UtcValue must follow a server time that is set later.
        // The tolerance of 0.001 hours, or 3.6 seconds, absorbs the rounding to whole seconds.
        VDateTime.SetOnlineTimestamp(DateTimeUtils.GetCurrentEpochSeconds() - 3600);
        Assert.Equal(1, (timestamp.OriginalUtcValue - timestamp.UtcValue).TotalHours, 0.001);
    }

    [Fact]
    public void ATimestampCanBeStoredAsJson()
    {
        var timestamp = VDateTime.UtcNow;
        var json = timestamp.ToJson()!;
        Assert.Matches("^{\"originalUtcValue\":\"[^\"]+Z\"}$", json);
        Assert.Equal(TimeSpan.Zero, VDateTimeUtils.FromJson(json).Subtract(timestamp));
    }
}
