/*
 * Times idle frames, actions posted from a worker thread, and a round trip to a background thread,
 * each next to an alternative from the engine or .NET. The measurements share one host, whose
 * frames run on the calling thread.
 */
using Nexo;
using Quenza.Core.NexoUtil;
using Quenza.Core.Util;

namespace Benchmarks;

internal sealed class PublisherDispatcherTopic : Topic
{
    private const int ActionCount = 1000;
    private int _completedActions;

    public override string Name => "publisher dispatchers, compared with those of the engine and .NET";

    public override void Run(ResultTable table)
    {
        using var host = new HeadlessHost();
        table.Measure("an idle frame without a dispatcher", () => host.RunFrames());
        // Created after the first measurement, so that the baseline frame runs without it.
        using var engineDispatcher = new NexoThreadDispatcher();
        table.Measure("an idle frame with the engine's dispatcher", () => host.RunFrames());
        table.Measure(
            "a frame with 1,000 actions posted by another thread", () => RunActionsOfWorker(host, engineDispatcher.Invoke), limit: 1);
        table.Measure("the same with the engine's MainThread.Post", () => RunActionsOfWorker(host, MainThread.Post));

        using var backgroundDispatcher = new SingleThreadDispatcher();
        // An automatic reset clears the signal after each wait, so every repetition waits for its
        // own action.
        using var hasRun = new AutoResetEvent(initialState: false);
        table.Measure("run an action on a background dispatcher and wait for it", () =>
        {
            backgroundDispatcher.Invoke(() => hasRun.Set());
            hasRun.WaitOne();
        });
        table.Measure("the same with the thread pool", () =>
        {
            ThreadPool.QueueUserWorkItem(_ => hasRun.Set());
            hasRun.WaitOne();
        });
    }

    private void RunActionsOfWorker(HeadlessHost host, Action<Action> invoke)
    {
        // Waiting for the worker before running the frame ensures that all 1,000 actions have been
        // posted by then. The frame would otherwise compete with the posting, and some actions
        // could slip into a later one.
        Task.Run(() =>
        {
            for (var i = 0; i < ActionCount; i++)
            {
                invoke(() => _completedActions++);
            }
        }).Wait();
        host.RunFrames();
    }
}
