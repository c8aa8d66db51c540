namespace Nexo;

/// <summary>Game time. All values are those of the running frame.</summary>
public static class Time
{
    /// <summary>The longest time that one frame can credit; a stay away is credited by the game itself.</summary>
    public const float LongestFrame = 1f / 3f;

    /// <summary>The fixed step in seconds.</summary>
    public const float FixedStep = 0.02f;

    static Time() => ProcessState.OnReset(static () => Frame = 0);

    /// <summary>Scaled seconds since the last frame; 0 while the time scale is 0.</summary>
    public static float DeltaTime => Own.Delta;

    /// <summary>Unscaled seconds since the last frame, cut off like <see cref="DeltaTime"/>.</summary>
    public static float UnscaledDeltaTime => Own.UnscaledDelta;

    /// <summary>How fast game time passes; 0 stands still.</summary>
    public static float TimeScale
    {
        get => Own.Scale;
        set => Own.Scale = value;
    }

    /// <summary>Scaled seconds since the start.</summary>
    public static float GameTime => (float)Own.Scaled;

    /// <summary>Unscaled seconds since the start, pauses left out.</summary>
    public static float RealTime => (float)Own.Real;

    /// <summary>Unscaled seconds since the first scene was loaded.</summary>
    public static float SinceSceneLoaded => (float)(Own.Real - Own.SceneLoadedAt);

    /// <summary>Number of the running frame, from 1.</summary>
    public static int Frame { get; private set; }

    internal static double ExactGameTime => Own.Scaled;

    internal static double ExactRealTime => Own.Real;

    private static State Own => Stage.Current.Time;

    internal static void Advance(double seconds)
    {
        var own = Own;
        Frame++;
        own.UnscaledDelta = (float)Math.Clamp(seconds, 0, LongestFrame);
        own.Delta = own.UnscaledDelta * Math.Max(0, own.Scale);
        own.Real += own.UnscaledDelta;
        own.Scaled += own.Delta;
    }

    internal static void BeginScene() => Own.SceneLoadedAt = Own.Real;

    /// <summary>How far the time of a stage has come.</summary>
    internal sealed class State
    {
        public double Scaled { get; set; }

        public double Real { get; set; }

        public double SceneLoadedAt { get; set; }

        public float Delta { get; set; }

        public float UnscaledDelta { get; set; }

        public float Scale { get; set; } = 1;
    }
}
