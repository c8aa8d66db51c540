/*
 * Checks that continuations, main-thread tasks and delayed callbacks take effect through the
 * frames of a headless host. The tests queue work, advance the host with RunFrames or Run, and
 * compare what was heard. xUnit creates a new instance per test, so the host and the log start
 * afresh.
 */
using Nexo;
using Quenza.Ads;
using Xunit;

namespace Publisher.Tests.Ads;

/// <summary>Work that is done elsewhere or later, and heard of on the main thread.</summary>
public sealed class TaskTests : IDisposable
{
    private readonly HeadlessHost _host = new();
    private readonly List<string> _log = [];

    public TaskTests()
    {
        EngineConsole.MessageLogged += (message, _, _) => _log.Add(message);
        TaskContinuationUtil.Initialize();
    }

    public void Dispose() => _host.Dispose();

    [Fact]
    public void TheEndOfATaskIsHeardInAFrame()
    {
        var heard = new List<string>();
        Task.FromResult("milk").ContinueWithOnMainThread(task => heard.Add($"{task.Result} {MainThread.IsCurrent}"));
        Task.FromException(new InvalidOperationException()).ContinueWithOnMainThread(task => heard.Add($"{task.IsFaulted}"));
        // Both tasks are already complete here, yet nothing is heard: the callbacks wait for a
        // frame instead of running inline.
        Assert.Empty(heard);
        _host.RunFrames();
        Assert.Equal(["milk True", "True"], heard);
    }

    [Fact]
    public void AFailureIsNotLost()
    {
        TaskContinuationUtil.MainThreadTask(static () => throw new InvalidOperationException("The well is dry."));
        _host.RunFrames();
        Assert.Contains(_log, static line => line.Contains("The well is dry.", StringComparison.Ordinal));
    }

    [Fact]
    public void WhatIsCancelledInTimeNeverHappens()
    {
        var heard = new List<string>();
        using var kept = new TaskDelayer(2, () => heard.Add("kept"));
        using var cancelled = new TaskDelayer(2, () => heard.Add("cancelled"));
        _host.Run(1);
        cancelled.Cancel();
        Assert.Empty(heard);
        // Together with the first second this makes 2.1, just past the delay of 2, so "kept" has
        // fired before its own Cancel.
        _host.Run(1.1);
        kept.Cancel();
        Assert.Equal(["kept"], heard);
        Assert.Empty(_log);
    }

    /// <summary>The time of a task may come between two frames.</summary>
    [Fact]
    public void WhatIsCancelledBeforeItsFrameNeverHappens()
    {
        var heard = new List<string>();
        using var cancelled = new TaskDelayer(2, () => heard.Add("cancelled"));
        // Moves the clock 3 seconds, past the delay of 2, without running a frame. Join guarantees
        // that the time has passed before Cancel is called.
        var elsewhere = new Thread(() => _host.Now += TimeSpan.FromSeconds(3));
        elsewhere.Start();
        elsewhere.Join();
        cancelled.Cancel();
        _host.Run(0.1);
        Assert.Empty(heard);
    }
}
