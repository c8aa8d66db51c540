using Nexo;
using Quenza.Core.NexoUtil;
using Quenza.Core.Util;

namespace Benchmarks;

internal sealed class PublisherDispatcherTopic : Topic
{
    private const int ActionCount = 1000;
    private int _completedActions;

    public override string Name => "publisher dispatchers, beside the engine's own posting and the worker pool";

    public override void Run(ResultTable table)
    {
        using var host = new HeadlessHost();
        table.Measure("an idle frame without a dispatcher", () => host.RunFrames());
        using var engine = new NexoThreadDispatcher();
        table.Measure("an idle frame with the engine's dispatcher", () => host.RunFrames());
        table.Measure("a frame with 1,000 actions posted by another thread", () => RunActionsOfWorker(host, engine.Invoke), limit: 1);
        table.Measure("the same with the engine's MainThread.Post", () => RunActionsOfWorker(host, MainThread.Post));

        using var background = new SingleThreadDispatcher();
        using var done = new AutoResetEvent(initialState: false);
        table.Measure("run an action on a background dispatcher and wait for it", () =>
        {
            background.Invoke(() => done.Set());
            done.WaitOne();
        });
        table.Measure("the same with the thread pool", () =>
        {
            ThreadPool.QueueUserWorkItem(_ => done.Set());
            done.WaitOne();
        });
    }

    private void RunActionsOfWorker(HeadlessHost host, Action<Action> invoke)
    {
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
