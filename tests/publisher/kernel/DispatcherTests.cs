/*
 * Checks on which thread and in which order the dispatchers run their actions, and what they do
 * once disposed. Actions append to a shared list whose order is then compared. Tests with a
 * background thread use events or WaitToFinish to reach a known state before they read the list,
 * so no result depends on timing. The manual dispatcher is driven by ProcessQueue and the engine
 * dispatcher by the frames that the test host runs.
 */
using Nexo;
using Quenza.Core.NexoUtil;
using Quenza.Core.Util;
using Xunit;

namespace Publisher.Tests.Kernel;

public class DispatcherTests : PublisherTestBase
{
    private const string DisposedMessage = "Precondition Failed! Statement is not false. disposed";
    /// <summary>
    /// A plain list without a lock. Actions may fill it on another thread, so a test has to wait
    /// for them before it reads the list.
    /// </summary>
    private readonly List<string> _executed = [];

    /// <summary>An action that is invoked by another action of the same dispatcher runs immediately.</summary>
    [Fact]
    public void ABackgroundDispatcherRunsActionsInOrderOnItsOwnThread()
    {
        var callerThreadId = Environment.CurrentManagedThreadId;
        using var dispatcher = new SingleThreadDispatcher();
        dispatcher.Invoke(() =>
        {
            // The inner action runs inside this call, so "nested" is recorded before "first". If
            // it were queued, it would come after "last".
            dispatcher.Invoke(() => _executed.Add("nested"));
            _executed.Add(Environment.CurrentManagedThreadId == callerThreadId ? "first on the caller's thread" : "first");
        });
        // The exception is logged and the thread goes on with the next action.
        dispatcher.Invoke(static () => throw new InvalidOperationException("boom"));
        dispatcher.Invoke(() => _executed.Add("last"));

        dispatcher.WaitToFinish();

        Assert.Equal(["nested", "first", "last"], _executed);
        Assert.Equal(["Exception thrown during execution (boom)"], LoggedMessages);
    }

    [Fact]
    public void AFullBackgroundDispatcherDropsActionsUntilOneHasFinished()
    {
        using var dispatcher = new SingleThreadDispatcher(maxQueueSize: 3);
        using var release = new ManualResetEventSlim();

        // The running action also counts, so only two others can be queued.
        dispatcher.Invoke(() => WaitFor(release));
        // Action 1 is running and actions 2 and 3 fill the limit of three, so 4, 5 and 6 are
        // dropped rather than delayed.
        for (var i = 2; i <= 6; i++)
        {
            // The loop variable is shared by all the lambdas, so each one needs its own copy of
            // the name.
            var actionName = $"action {i}";
            dispatcher.Invoke(() => _executed.Add(actionName));
        }

        release.Set();
        dispatcher.WaitToFinish();
        dispatcher.Invoke(() => _executed.Add("later action"));
        dispatcher.WaitToFinish();

        Assert.Equal(["action 2", "action 3", "later action"], _executed);
    }

    [Fact]
    public void ABackgroundDispatcherDisposedByItsOwnActionFinishesQueuedActions()
    {
        // There is no using here because the dispatcher is disposed by its own action.
        var dispatcher = new SingleThreadDispatcher();
        using var allActionsQueued = new ManualResetEventSlim();
        using var lastActionFinished = new ManualResetEventSlim();
        dispatcher.Invoke(() =>
        {
            // Holds the disposal back until the other two actions are queued. If they came after
            // it, they would be rejected and the test would wait in vain for the last one.
            WaitFor(allActionsQueued);

            // This call returns immediately, because the action would otherwise wait for itself.
            dispatcher.WaitToFinish();
            dispatcher.Dispose();
            _executed.Add("dispose");
        });
        dispatcher.Invoke(() => _executed.Add("queued before the disposal"));
        dispatcher.Invoke(lastActionFinished.Set);
        allActionsQueued.Set();

        WaitFor(lastActionFinished);

        Assert.Equal(["dispose", "queued before the disposal"], _executed);
        Assert.True(dispatcher.IsDisposed);
    }

    [Fact]
    public void DisposingWaitsForQueuedActionsAndRejectsLaterActions()
    {
        ThreadDispatcherBase[] dispatchers =
        [
            new SingleThreadDispatcher(),
            new ImmediateThreadDispatcher(),
            new ManualThreadDispatcher(invokeOnThisThread: true),
            new NexoThreadDispatcher(),
        ];
        foreach (var dispatcher in dispatchers)
        {
            dispatcher.Invoke(() => _executed.Add("before"));
            // For the background dispatcher, this must wait until "before" has run. The second
            // call has no effect and logs nothing.
            dispatcher.Dispose();
            dispatcher.Dispose();

            dispatcher.Invoke(() => _executed.Add("after"));
            Assert.Null(dispatcher.StartTimer(TimeSpan.Zero, () => _executed.Add("after")));
            Assert.Null(dispatcher.GenerateHeartBeat());
            // Invoke, StartTimer and GenerateHeartBeat each log one message. The log has to be
            // emptied for every dispatcher, or the messages would add up.
            Assert.Equal([DisposedMessage, DisposedMessage, DisposedMessage], TakeLoggedMessages());
        }

        Assert.Equal(["before", "before", "before", "before"], _executed);
    }

    [Fact]
    public void AManualDispatcherQueuesOnlyActionsOfOtherThreads()
    {
        using var dispatcher = new ManualThreadDispatcher(invokeOnThisThread: true);
        RunOnWorkerThread(() => dispatcher.Invoke(() =>
        {
            // This action joins the queue while ProcessQueue is already running and is still
            // handled by the same call.
            RunOnWorkerThread(() => dispatcher.Invoke(() => _executed.Add("queued by a queued action")));
            _executed.Add("queued");
        }));
        dispatcher.Invoke(() => _executed.Add("immediate"));
        Assert.Equal(["immediate"], _executed);
        Assert.True(dispatcher.HasQueuedActions);

        dispatcher.ProcessQueue();

        Assert.Equal(["immediate", "queued", "queued by a queued action"], _executed);
        Assert.False(dispatcher.HasQueuedActions);
    }

    /// <summary>The heartbeat of each frame follows the actions that were queued before the frame.</summary>
    [Fact]
    public void TheEngineDispatcherRunsActionsOfOtherThreadsInTheNextFrame()
    {
        using var dispatcher = new NexoThreadDispatcher();
        dispatcher.GenerateHeartBeat()!.HeartBeat += () => _executed.Add("heartbeat");
        // Runs a first frame and then clears the list, so that only the frames under test are
        // compared.
        Host.RunFrames();
        _executed.Clear();

        RunOnWorkerThread(() => dispatcher.Invoke(() =>
        {
            // Unlike the manual dispatcher, an action that another thread queues during a frame
            // waits for the next one. The action on the line below is invoked on the main thread
            // and runs at once.
            RunOnWorkerThread(() => dispatcher.Invoke(() => _executed.Add("queued for the second frame")));
            dispatcher.Invoke(() => _executed.Add("immediate"));
            _executed.Add(MainThread.IsCurrent ? "on the main thread" : "on another thread");
        }));
        Assert.Empty(_executed);

        // Frame one gives "immediate", "on the main thread" and "heartbeat". Frame two gives the
        // late action and its own heartbeat.
        Host.RunFrames(2);

        Assert.Equal(["immediate", "on the main thread", "heartbeat", "queued for the second frame", "heartbeat"], _executed);
    }

    [Fact]
    public void TheEngineDispatcherHasOneHeartBeat()
    {
        using var dispatcher = new NexoThreadDispatcher();
        Assert.Same(dispatcher.GenerateHeartBeat(), dispatcher.GenerateHeartBeat());
    }

    [Fact]
    public void TheEngineDispatcherSurvivesSceneChangesAndCanBeDisposedOnAnyThread()
    {
        var dispatcher = new NexoThreadDispatcher();
        // Loading another scene normally removes the objects of the old one, but the dispatcher's
        // object has to stay.
        Scene.Load(() => { });
        Assert.NotNull(SceneObject.Find("Nexo Thread Dispatcher"));

        RunOnWorkerThread(dispatcher.Dispose);
        // After a disposal on a worker thread, the scene object only has to be gone once the next
        // frame has run.
        Host.RunFrames();

        Assert.Null(SceneObject.Find("Nexo Thread Dispatcher"));
        Assert.Empty(LoggedMessages);
    }
}
