using Nexo;
using Quenza.Core.NexoUtil;
using Quenza.Core.Util;
using Xunit;

namespace Publisher.Tests.Kernel;

public class DispatcherTests : KernelTest
{
    private const string Refused = "Precondition Failed! Statement is not false. disposed";
    private readonly List<string> _ran = [];

    [Fact]
    public void ABackgroundDispatcherRunsActionsInOrderOffTheCallersThread()
    {
        var caller = Environment.CurrentManagedThreadId;
        using var dispatcher = new SingleThreadDispatcher();
        dispatcher.Invoke(() =>
        {
            dispatcher.Invoke(() => _ran.Add("nested"));
            _ran.Add(Environment.CurrentManagedThreadId == caller ? "on the caller's thread" : "first");
        });
        dispatcher.Invoke(() => throw new InvalidOperationException("boom"));
        dispatcher.Invoke(() => _ran.Add("last"));

        dispatcher.WaitToFinish();

        Assert.Equal(["nested", "first", "last"], _ran);
        Assert.Equal(["Exception thrown during execution (boom)"], Logged);
    }

    [Fact]
    public void AFullBackgroundDispatcherDropsActionsUntilOneHasFinished()
    {
        using var dispatcher = new SingleThreadDispatcher(3);
        using var release = new ManualResetEventSlim();
        dispatcher.Invoke(() => Finish(release));
        for (var i = 2; i <= 6; i++)
        {
            var name = $"{i}";
            dispatcher.Invoke(() => _ran.Add(name));
        }

        release.Set();
        dispatcher.WaitToFinish();
        dispatcher.Invoke(() => _ran.Add("later"));
        dispatcher.WaitToFinish();

        Assert.Equal(["2", "3", "later"], _ran);
    }

    [Fact]
    public void ABackgroundDispatcherThatIsDisposedByItsOwnActionFinishesWhatItHasAccepted()
    {
        var dispatcher = new SingleThreadDispatcher();
        using var allQueued = new ManualResetEventSlim();
        using var finished = new ManualResetEventSlim();
        dispatcher.Invoke(() =>
        {
            Finish(allQueued);
            dispatcher.WaitToFinish();
            dispatcher.Dispose();
            _ran.Add("disposed");
        });
        dispatcher.Invoke(() => _ran.Add("accepted before"));
        dispatcher.Invoke(finished.Set);
        allQueued.Set();

        Finish(finished);

        Assert.Equal(["disposed", "accepted before"], _ran);
        Assert.True(dispatcher.IsDisposed);
    }

    [Fact]
    public void DisposingWaitsForTheActionsAndRefusesLaterOnes()
    {
        ThreadDispatcherBase[] dispatchers =
            [new SingleThreadDispatcher(), new ImmediateThreadDispatcher(), new ManualThreadDispatcher(true), new NexoThreadDispatcher()];
        foreach (var dispatcher in dispatchers)
        {
            dispatcher.Invoke(() => _ran.Add("before"));
            dispatcher.Dispose();
            dispatcher.Dispose();

            dispatcher.Invoke(() => _ran.Add("after"));
            Assert.Null(dispatcher.StartTimer(TimeSpan.Zero, () => _ran.Add("after")));
            Assert.Null(dispatcher.GenerateHeartBeat());
            Assert.Equal([Refused, Refused, Refused], TakeLogged());
        }

        Assert.Equal(["before", "before", "before", "before"], _ran);
    }

    [Fact]
    public void AManualDispatcherKeepsTheActionsOfOtherThreadsForItsOwner()
    {
        using var dispatcher = new ManualThreadDispatcher(true);
        OnWorker(() => dispatcher.Invoke(() =>
        {
            OnWorker(() => dispatcher.Invoke(() => _ran.Add("queued meanwhile")));
            _ran.Add("queued");
        }));
        dispatcher.Invoke(() => _ran.Add("at once"));
        Assert.True(dispatcher.HasQueuedActions);

        dispatcher.ProcessQueue();

        Assert.Equal(["at once", "queued", "queued meanwhile"], _ran);
        Assert.False(dispatcher.HasQueuedActions);
    }

    [Fact]
    public void TheEnginesDispatcherRunsActionsOfOtherThreadsInTheNextFrameAndBeatsAfterThem()
    {
        using var dispatcher = new NexoThreadDispatcher();
        dispatcher.GenerateHeartBeat()!.HeartBeat += () => _ran.Add("beat");
        Assert.Same(dispatcher.GenerateHeartBeat(), dispatcher.GenerateHeartBeat());
        Host.RunFrames();
        _ran.Clear();

        OnWorker(() => dispatcher.Invoke(() =>
        {
            OnWorker(() => dispatcher.Invoke(() => _ran.Add("next frame")));
            dispatcher.Invoke(() => _ran.Add("at once"));
            _ran.Add(MainThread.IsCurrent ? "main thread" : "elsewhere");
        }));
        Assert.Empty(_ran);
        Host.RunFrames(2);

        Assert.Equal(["at once", "main thread", "beat", "next frame", "beat"], _ran);
    }

    [Fact]
    public void TheEnginesDispatcherSurvivesSceneChangesAndMayBeDisposedOnAnotherThread()
    {
        var dispatcher = new NexoThreadDispatcher();
        Scene.Load(() => { });
        Assert.NotNull(SceneObject.Find("Nexo Thread Dispatcher"));

        OnWorker(dispatcher.Dispose);
        Host.RunFrames();

        Assert.Null(SceneObject.Find("Nexo Thread Dispatcher"));
        Assert.Empty(Logged);
    }
}
