using Nexo;
using ITimer = Quenza.Core.Util.ITimer;

namespace Quenza.Core.NexoUtil;

/// <summary>A timer that measures game time and runs its action on the engine's main thread. Can be used from any thread.</summary>
/// <remarks>After the timer has been cancelled, the action never runs, even if it was due in the next frame.</remarks>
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
            ReplaceCountdown(null);
        }
    }

    public void RestartWithTime(TimeSpan newTime)
    {
        if (!_script.IsDestroyed)
        {
            Start(newTime);
        }
    }

    /// <summary>Restarts the timer with a new delay in seconds.</summary>
    public void RestartWithTime(float newTime) => RestartWithTime(TimeSpan.FromSeconds(newTime));

    private void Start(TimeSpan delay)
    {
        var countdown = new Countdown(_action);
        ReplaceCountdown(countdown);
        _script.Invoke(() => countdown.Start(_script, delay));
    }

    private void ReplaceCountdown(Countdown? newCountdown)
    {
        var previousCountdown = Interlocked.Exchange(ref _countdown, newCountdown);
        if (previousCountdown != null)
        {
            previousCountdown.Cancel();
            _script.Invoke(previousCountdown.Stop);
        }
    }

    private sealed class Countdown(Action action)
    {
        private volatile bool _isCancelled;
        private Coroutine? _coroutine;

        public void Start(NexoThreadDispatcherScript script, TimeSpan delay)
        {
            if (!_isCancelled && !script.IsDestroyed)
            {
                _coroutine = script.StartCoroutine(NexoThreadDispatcherScript.RunAfter(delay, RunAction));
            }
        }

        /// <summary>
        /// Prevents the action from running. Can be called from any thread, whereas <see cref="Stop"/> must be called on the main thread.
        /// </summary>
        public void Cancel() => _isCancelled = true;

        public void Stop() => _coroutine?.Stop();

        private void RunAction()
        {
            if (!_isCancelled)
            {
                action();
            }
        }
    }
}
