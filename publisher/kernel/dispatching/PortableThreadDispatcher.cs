using Quenza.Core.ErrorHandling;

namespace Quenza.Core.Util;

/// <summary>What the dispatchers share that need no engine: refusal after disposal, and timers and beats of the worker pool.</summary>
/// <typeparam name="TSelf">The dispatcher, under whose name exceptions of actions are logged.</typeparam>
public abstract class PortableThreadDispatcher<TSelf> : ThreadDispatcherBase
    where TSelf : PortableThreadDispatcher<TSelf>
{
    private static readonly TimeSpan HeartBeatPeriod = TimeSpan.FromSeconds(0.1);
    private readonly ITimerFactory _timerFactory;
    private readonly IHeartBeatFactory _heartBeatFactory;

    protected PortableThreadDispatcher(ITimerFactory? timerFactory, IHeartBeatFactory? heartBeatFactory)
    {
        _timerFactory = timerFactory ?? new ThreadedTimerFactory();
        _heartBeatFactory = heartBeatFactory ?? new TimerHeartBeatFactory();
    }

    public override void Invoke(Action action)
    {
        if (Preconditions.False(IsDisposed, "disposed"))
        {
            TryInvoke(action);
        }
    }

    public override ITimer? StartTimer(TimeSpan delay, Action action) =>
        Preconditions.False(IsDisposed, "disposed") ? _timerFactory.CreateTimerBase(delay, Expiry(action)) : null;

    public override IHeartBeat? GenerateHeartBeat() =>
        Preconditions.False(IsDisposed, "disposed") ? _heartBeatFactory.CreateTimerHeartBeat(this, HeartBeatPeriod) : null;

    /// <summary>What a timer runs when its time has come.</summary>
    protected virtual Action Expiry(Action action) => () => Invoke(action);

    protected static void Run(Action action) => SafeAction.Run<TSelf>(action);

    internal abstract override bool TryInvoke(Action action, Action? lost = null);
}
