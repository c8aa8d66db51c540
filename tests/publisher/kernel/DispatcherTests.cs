using Nexo;
using Quenza.Core.NexoUtil;
using Quenza.Core.Util;
using Xunit;

namespace Publisher.Tests.Kernel;

public class DispatcherTests : PublisherTestBase
{
    private const string DisposedMessage = "Precondition Failed! Statement is not false. disposed";
    private readonly List<string> _executed = [];

    [Fact]
    public void ABackgroundDispatcherRunsActionsInOrderOnItsOwnThread()
    {
        var caller = Environment.CurrentManagedThreadId;
        using var dispatcher = new SingleThreadDispatcher();
        dispatcher.Invoke(() =>
        {
            dispatcher.Invoke(() => _executed.Add("nested"));
            _executed.Add(Environment.CurrentManagedThreadId == caller ? "on the caller's thread" : "first");
        });
        dispatcher.Invoke(() => throw new InvalidOperationException("boom"));
        dispatcher.Invoke(() => _executed.Add("last"));

        dispatcher.WaitToFinish();

        Assert.Equal(["nested", "first", "last"], _executed);
        Assert.Equal(["Exception thrown during execution (boom)"], LoggedMessages);
    }

    [Fact]
    public void AFullBackgroundDispatcherDropsActionsUntilOneHasFinished()
    {
        using var dispatcher = new SingleThreadDispatcher(3);
        using var release = new ManualResetEventSlim();
        dispatcher.Invoke(() => WaitFor(release));
        for (var i = 2; i <= 6; i++)
        {
            var name = $"{i}";
            dispatcher.Invoke(() => _executed.Add(name));
        }

        release.Set();
        dispatcher.WaitToFinish();
        dispatcher.Invoke(() => _executed.Add("later"));
        dispatcher.WaitToFinish();

        Assert.Equal(["2", "3", "later"], _executed);
    }

    [Fact]
    public void ABackgroundDispatcherDisposedByItsOwnActionFinishesQueuedActions()
    {
        var dispatcher = new SingleThreadDispatcher();
        using var allQueued = new ManualResetEventSlim();
        using var finished = new ManualResetEventSlim();
        dispatcher.Invoke(() =>
        {
            WaitFor(allQueued);
            dispatcher.WaitToFinish();
            dispatcher.Dispose();
            _executed.Add("disposed");
        });
        dispatcher.Invoke(() => _executed.Add("accepted before"));
        dispatcher.Invoke(finished.Set);
        allQueued.Set();

        WaitFor(finished);

        Assert.Equal(["disposed", "accepted before"], _executed);
        Assert.True(dispatcher.IsDisposed);
    }

    [Fact]
    public void DisposingWaitsForQueuedActionsAndRejectsLaterActions()
    {
        ThreadDispatcherBase[] dispatchers =
            [new SingleThreadDispatcher(), new ImmediateThreadDispatcher(), new ManualThreadDispatcher(true), new NexoThreadDispatcher()];
        foreach (var dispatcher in dispatchers)
        {
            dispatcher.Invoke(() => _executed.Add("before"));
            dispatcher.Dispose();
            dispatcher.Dispose();

            dispatcher.Invoke(() => _executed.Add("after"));
            Assert.Null(dispatcher.StartTimer(TimeSpan.Zero, () => _executed.Add("after")));
            Assert.Null(dispatcher.GenerateHeartBeat());
            Assert.Equal([DisposedMessage, DisposedMessage, DisposedMessage], TakeLoggedMessages());
        }

        Assert.Equal(["before", "before", "before", "before"], _executed);
    }

    [Fact]
    public void AManualDispatcherQueuesActionsOfOtherThreads()
    {
        using var dispatcher = new ManualThreadDispatcher(invokeOnThisThread: true);
        RunOnWorkerThread(() => dispatcher.Invoke(() =>
        {
            RunOnWorkerThread(() => dispatcher.Invoke(() => _executed.Add("queued meanwhile")));
            _executed.Add("queued");
        }));
        dispatcher.Invoke(() => _executed.Add("at once"));
        Assert.True(dispatcher.HasQueuedActions);

        dispatcher.ProcessQueue();

        Assert.Equal(["at once", "queued", "queued meanwhile"], _executed);
        Assert.False(dispatcher.HasQueuedActions);
    }

    [Fact]
    public void TheEngineDispatcherRunsActionsOfOtherThreadsInTheNextFrame()
    {
        using var dispatcher = new NexoThreadDispatcher();
        dispatcher.GenerateHeartBeat()!.HeartBeat += () => _executed.Add("beat");
        Assert.Same(dispatcher.GenerateHeartBeat(), dispatcher.GenerateHeartBeat());

        Host.RunFrames();
        _executed.Clear();

        RunOnWorkerThread(() => dispatcher.Invoke(() =>
        {
            RunOnWorkerThread(() => dispatcher.Invoke(() => _executed.Add("next frame")));
            dispatcher.Invoke(() => _executed.Add("at once"));
            _executed.Add(MainThread.IsCurrent ? "main thread" : "elsewhere");
        }));
        Assert.Empty(_executed);

        Host.RunFrames(2);

        Assert.Equal(["at once", "main thread", "beat", "next frame", "beat"], _executed);
    }

    [Fact]
    public void TheEngineDispatcherSurvivesSceneChangesAndCanBeDisposedOnAnyThread()
    {
        var dispatcher = new NexoThreadDispatcher();
        Scene.Load(() => { });
        Assert.NotNull(SceneObject.Find("Nexo Thread Dispatcher"));

        RunOnWorkerThread(dispatcher.Dispose);
        Host.RunFrames();

        Assert.Null(SceneObject.Find("Nexo Thread Dispatcher"));
        Assert.Empty(LoggedMessages);
    }
}
