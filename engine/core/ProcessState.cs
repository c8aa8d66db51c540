namespace Nexo;

/// <summary>Everything that lives as long as the process registers here how it becomes new again, so that each test starts clean.</summary>
public static class ProcessState
{
    private static readonly List<Action> Resets = [];

    /// <summary>Adds a reset; called once by each holder of process-wide state, usually from its static constructor.</summary>
    public static void OnReset(Action reset)
    {
        lock (Resets)
        {
            Resets.Add(reset);
        }
    }

    /// <summary>Brings all registered state back to that of a fresh process.</summary>
    public static void Reset()
    {
        Action[] resets;
        lock (Resets)
        {
            resets = [.. Resets];
        }

        foreach (var reset in resets)
        {
            reset();
        }
    }
}
