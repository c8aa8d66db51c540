using Nexo;
using Quenza.Ads;
using Xunit;

namespace Publisher.Tests.Ads;

/// <summary>Tests tasks that run on another thread or after a delay, and deliver their results on the main thread.</summary>
public sealed class AdTaskTests : IDisposable
{
    private readonly HeadlessHost _host = new();
    private readonly List<string> _log = [];

    public AdTaskTests()
    {
        EngineConsole.MessageLogged += (message, _, _) => _log.Add(message);
        TaskContinuationUtil.Initialize();
    }

    public void Dispose() => _host.Dispose();

    [Fact]
    public void ContinuationsRunOnTheMainThreadInAFrame()
    {
        var results = new List<string>();
        Task.FromResult("milk").ContinueWithOnMainThread(task => results.Add($"{task.Result}, on main thread: {MainThread.IsCurrent}"));
        Task.FromException(new InvalidOperationException()).ContinueWithOnMainThread(task => results.Add($"failed: {task.IsFaulted}"));
        Assert.Empty(results);

        _host.RunFrames();
        Assert.Equal(["milk, on main thread: True", "failed: True"], results);
    }

    [Fact]
    public void AnExceptionInATaskIsLogged()
    {
        TaskContinuationUtil.MainThreadTask(static () => throw new InvalidOperationException("The well is dry."));
        _host.RunFrames();
        Assert.Contains(_log, static line => line.Contains("The well is dry.", StringComparison.Ordinal));
    }

    [Fact]
    public void ACancelledDelayDoesNotRunItsAction()
    {
        var executedActions = new List<string>();
        using var completedDelay = new TaskDelayer(delayInSeconds: 2, () => executedActions.Add("completed"));
        using var cancelledDelay = new TaskDelayer(delayInSeconds: 2, () => executedActions.Add("cancelled"));
        _host.Run(1);
        cancelledDelay.Cancel();
        Assert.Empty(executedActions);

        _host.Run(1.1);
        Assert.Equal(["completed"], executedActions);

        // Cancelling a completed delay has no effect.
        completedDelay.Cancel();
        Assert.Empty(_log);
    }

    /// <summary>The delay can end between two frames.</summary>
    [Fact]
    public void ADelayCancelledBeforeItsFrameDoesNotRunItsAction()
    {
        var hasActionRun = false;
        using var delay = new TaskDelayer(delayInSeconds: 2, () => hasActionRun = true);

        // The delay ends on another thread, so its action has to wait for the next frame of the main thread.
        var clockThread = new Thread(() => _host.Now += TimeSpan.FromSeconds(3));
        clockThread.Start();
        clockThread.Join();
        delay.Cancel();
        _host.Run(0.1);
        Assert.False(hasActionRun);
    }
}
