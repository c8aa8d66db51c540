namespace Nexo;

/// <summary>Everything that lives as long as the process registers here how it becomes new again, so that each test starts clean.</summary>
public static class ProcessState
{
    private static readonly List<Action> Resets = [];

    /// <summary>How often all state has become new. What is left over from an earlier one can tell by it that nobody is interested any more.</summary>
    public static int Number { get; private set; }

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

        Number++;
        foreach (var reset in resets)
        {
            reset();
        }
    }
}
