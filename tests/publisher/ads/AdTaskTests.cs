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
        Task.FromResult("milk").ContinueWithOnMainThread(task => results.Add($"{task.Result} {MainThread.IsCurrent}"));
        Task.FromException(new InvalidOperationException()).ContinueWithOnMainThread(task => results.Add($"{task.IsFaulted}"));
        Assert.Empty(results);

        _host.RunFrames();
        Assert.Equal(["milk True", "True"], results);
    }

    [Fact]
    public void AnExceptionInATaskIsLogged()
    {
        TaskContinuationUtil.MainThreadTask(static () => throw new InvalidOperationException("The well is dry."));
        _host.RunFrames();
        Assert.Contains(_log, static line => line.Contains("The well is dry.", StringComparison.Ordinal));
    }

    [Fact]
    public void ACancelledDelayDoesNotRun()
    {
        var results = new List<string>();
        using var active = new TaskDelayer(delayInSeconds: 2, () => results.Add("kept"));
        using var cancelled = new TaskDelayer(delayInSeconds: 2, () => results.Add("cancelled"));
        _host.Run(1);
        cancelled.Cancel();
        Assert.Empty(results);

        _host.Run(1.1);
        active.Cancel();
        Assert.Equal(["kept"], results);
        Assert.Empty(_log);
    }

    /// <summary>The delay can end between two frames.</summary>
    [Fact]
    public void ADelayCancelledBeforeItsFrameDoesNotRun()
    {
        var results = new List<string>();
        using var cancelled = new TaskDelayer(delayInSeconds: 2, () => results.Add("cancelled"));
        var thread = new Thread(() => _host.Now += TimeSpan.FromSeconds(3));
        thread.Start();
        thread.Join();
        cancelled.Cancel();
        _host.Run(0.1);
        Assert.Empty(results);
    }
}
