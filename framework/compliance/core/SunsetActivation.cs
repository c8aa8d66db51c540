using Nexo;

namespace Vrelworks.Framework.Services.Compliance;

/// <summary>The phases in which the game's online services are shut down permanently.</summary>
public enum SunsetState
{
    None = 0,
    Phase1 = 1,
    Phase2 = 2,
}

/// <summary>The current phase of the permanent shutdown of the game's online services (sunset). Can be used from any thread.</summary>
/// <remarks>In both phases, the game sells nothing. In the second phase, it also sends nothing to the servers.</remarks>
public static class SunsetActivation
{
    static SunsetActivation() => StaticState.OnReset(static () => State = SunsetState.None);

    /// <summary>Never raised, because the sunset phase is known from the start.</summary>
    public static event EventHandler? OnInitialized
    {
        add { }
        remove { }
    }

    public static SunsetState State { get; internal set; }

    public static bool IsInitialized => true;

    public static bool IsPhase1 => State == SunsetState.Phase1;

    public static bool IsPhase2 => State == SunsetState.Phase2;

    /// <summary>Calls the action immediately and returns true, because the sunset phase is known from the start.</summary>
    public static bool WhenInitialized(Action? onComplete)
    {
        onComplete?.Invoke();
        return true;
    }
}
