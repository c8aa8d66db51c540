using Nexo;
using ITimer = Quenza.Core.Util.ITimer;

namespace Quenza.Core.NexoUtil;

/// <summary>
/// A timer in game time whose action runs on the engine's main thread. It may be made, cancelled and restarted on any thread;
/// a cancelled countdown never fires, even when its start still waits for the next frame.
/// </summary>
public class NexoTimer : ITimer
{
    private readonly NexoThreadDispatcherScript _script;
    private readonly Action _action;
    private Countdown? _countdown;

    public NexoTimer(TimeSpan delay, Action action, NexoThreadDispatcherScript script)
    {
        _script = script;
        _action = action;
        Start(delay);
    }

    public void Cancel()
    {
        if (!_script.IsDestroyed)
        {
            Replace(null);
        }
    }

    public void RestartWithTime(TimeSpan newTime)
    {
        if (!_script.IsDestroyed)
        {
            Start(newTime);
        }
    }

    /// <summary>Starts anew with a delay in seconds.</summary>
    public void RestartWithTime(float newTime) => RestartWithTime(TimeSpan.FromSeconds(newTime));

    private void Start(TimeSpan delay)
    {
        var countdown = new Countdown(_action);
        Replace(countdown);
        _script.Invoke(() => countdown.Start(_script, delay));
    }

    private void Replace(Countdown? next)
    {
        if (Interlocked.Exchange(ref _countdown, next) is { } former)
        {
            former.IsCancelled = true;
            _script.Invoke(former.Stop);
        }
    }

    private sealed class Countdown(Action action)
    {
        private volatile bool _isCancelled;
        private Routine? _routine;

        public bool IsCancelled
        {
            set => _isCancelled = value;
        }

        public void Start(NexoThreadDispatcherScript script, TimeSpan delay)
        {
            if (!_isCancelled && !script.IsDestroyed)
            {
                _routine = script.StartRoutine(NexoThreadDispatcherScript.RunAfter(delay, Fire));
            }
        }

        public void Stop() => _routine?.Stop();

        private void Fire()
        {
            if (!_isCancelled)
            {
                action();
            }
        }
    }
}
