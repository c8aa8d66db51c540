using Nexo;

namespace Vrelworks.Framework.Services.Compliance;

/// <summary>How far the game's end of service has come.</summary>
public enum SunsetState
{
    None = 0,
    Phase1 = 1,
    Phase2 = 2,
}

/// <summary>The process-wide sunset state: in either phase nothing is sold any more, in the second nothing is sent either. Any thread.</summary>
public static class SunsetActivation
{
    static SunsetActivation() => ProcessState.OnReset(static () => State = SunsetState.None);

    /// <summary>Never raised: the state is known from the first moment on.</summary>
    public static event EventHandler? OnInitialized
    {
        add { }
        remove { }
    }

    public static SunsetState State { get; internal set; }

    public static bool IsInitialized => true;

    public static bool IsPhase1 => State == SunsetState.Phase1;

    public static bool IsPhase2 => State == SunsetState.Phase2;

    /// <summary>Calls back at once, since the state is known.</summary>
    public static bool WhenInitialized(Action? onComplete)
    {
        onComplete?.Invoke();
        return true;
    }
}
