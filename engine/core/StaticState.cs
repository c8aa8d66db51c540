namespace Nexo;

/// <summary>Resets all process-wide state, so that each test starts clean.</summary>
public static class StaticState
{
    private static readonly List<Action> Resets = [];

    /// <summary>
    /// The number of times the process-wide state has been reset. Callbacks can compare this number with an earlier value to detect that
    /// they are obsolete.
    /// </summary>
    public static int ResetCount { get; private set; }

    /// <summary>
    /// Registers an action that resets process-wide state. Each class with such state calls this method once, usually in its static
    /// constructor.
    /// </summary>
    public static void OnReset(Action reset)
    {
        lock (Resets)
        {
            Resets.Add(reset);
        }
    }

    /// <summary>Resets all registered state to that of a new process.</summary>
    public static void Reset()
    {
        Action[] resets;
        lock (Resets)
        {
            resets = [.. Resets];
        }

        ResetCount++;
        foreach (var reset in resets)
        {
            reset();
        }
    }
}
