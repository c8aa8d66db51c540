namespace Quenza.Core.Util;

/// <summary>Runs one action once after a delay.</summary>
public interface ITimer
{
    void Cancel();

    /// <summary>Starts anew with another delay, whether the action has run or not.</summary>
    void RestartWithTime(TimeSpan newTime);
}

public interface ITimerFactory
{
    /// <summary>Makes a timer that is already running.</summary>
    ITimer CreateTimerBase(TimeSpan delay, Action action);
}
