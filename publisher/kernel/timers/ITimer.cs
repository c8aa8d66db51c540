namespace Quenza.Core.Util;

/// <summary>Runs an action once after a delay.</summary>
public interface ITimer
{
    void Cancel();

    /// <summary>Restarts the timer with a new delay, even if the action has already run.</summary>
    void RestartWithTime(TimeSpan newTime);
}

public interface ITimerFactory
{
    /// <summary>Creates and starts a timer.</summary>
    ITimer CreateTimerBase(TimeSpan delay, Action action);
}
