using Quenza.Core.ErrorHandling;

namespace Quenza.Core.Util;

/// <summary>Base class of dispatchers that do not need the engine. Uses thread pool timers and heartbeats.</summary>
/// <typeparam name="TSelf">The derived class. Exceptions thrown by actions are logged under its name.</typeparam>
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
        Preconditions.False(IsDisposed, "disposed") ? _timerFactory.CreateTimerBase(delay, CreateTimerCallback(action)) : null;

    public override IHeartBeat? GenerateHeartBeat() =>
        Preconditions.False(IsDisposed, "disposed") ? _heartBeatFactory.CreateTimerHeartBeat(this, HeartBeatPeriod) : null;

    /// <summary>Wraps an action in the callback that a timer calls after its delay.</summary>
    protected virtual Action CreateTimerCallback(Action action) => () => Invoke(action);

    protected static void Run(Action action) => SafeAction.Run<TSelf>(action);

    internal abstract override bool TryInvoke(Action action, Action? onDropped = null);
}
