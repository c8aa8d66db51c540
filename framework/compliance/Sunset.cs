using Nexo;

namespace Vrelworks.Framework.Services.Compliance;

/// <summary>How far the game's end of service has come.</summary>
public enum SunsetState
{
    None = 0,
    Phase1 = 1,
    Phase2 = 2,
}

/// <summary>The process-wide sunset state; in its second phase nothing is sent any more.</summary>
public static class SunsetActivation
{
    static SunsetActivation() => ProcessState.OnReset(static () => State = SunsetState.None);

    public static SunsetState State { get; internal set; }

    public static bool IsPhase2 => State == SunsetState.Phase2;
}
