namespace Quenza.Core.Util;

/// <summary>Runs every action immediately on the calling thread. Timers run their actions on a worker thread.</summary>
public class ImmediateThreadDispatcher : PortableThreadDispatcher<ImmediateThreadDispatcher>
{
    public ImmediateThreadDispatcher(ITimerFactory? timerFactory = null, IHeartBeatFactory? heartBeatFactory = null)
        : base(timerFactory, heartBeatFactory)
    {
    }

    protected override void Dispose(bool disposing) => IsDisposed = true;

    protected override Action CreateTimerCallback(Action action) => action;

    internal override bool TryInvoke(Action action, Action? onDropped = null)
    {
        if (IsDisposed)
        {
            return false;
        }

        Run(action);
        return true;
    }
}
