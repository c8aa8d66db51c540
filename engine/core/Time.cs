namespace Nexo;

/// <summary>The game time. All values refer to the current frame.</summary>
public static class Time
{
    /// <summary>
    /// The maximum time that a single frame can add to the game time, in seconds. The game itself makes up for longer absences.
    /// </summary>
    public const float MaxDeltaTime = 1f / 3f;

    /// <summary>The length of a fixed time step, in seconds.</summary>
    public const float FixedStep = 0.02f;

    static Time() => StaticState.OnReset(static () => Frame = 0);

    /// <summary>The scaled time since the last frame, in seconds. 0 while <see cref="TimeScale"/> is 0.</summary>
    /// <remarks>The time before scaling is at most <see cref="MaxDeltaTime"/>.</remarks>
    public static float DeltaTime => Current.Delta;

    /// <summary>The unscaled time since the last frame, in seconds, but at most <see cref="MaxDeltaTime"/>.</summary>
    public static float UnscaledDeltaTime => Current.UnscaledDelta;

    /// <summary>The speed of the game time. 1 is the normal speed, and 0 stops the game time.</summary>
    public static float TimeScale
    {
        get => Current.Scale;
        set => Current.Scale = value;
    }

    /// <summary>The scaled time since the game or overlay started, in seconds.</summary>
    public static float GameTime => (float)Current.ScaledTime;

    /// <summary>The unscaled time since the game or overlay started, excluding pauses, in seconds.</summary>
    public static float RealTime => (float)Current.RealTime;

    /// <summary>The unscaled time since the scene was loaded, in seconds.</summary>
    public static float SinceSceneLoaded => (float)(Current.RealTime - Current.SceneLoadedAt);

    /// <summary>The number of the current frame, starting at 1.</summary>
    public static int Frame { get; private set; }

    internal static double ExactGameTime => Current.ScaledTime;

    internal static double ExactRealTime => Current.RealTime;

    private static State Current => Stage.Current.Time;

    internal static void Advance(double seconds)
    {
        Frame++;
        var stageTime = Current;
        stageTime.UnscaledDelta = (float)Math.Clamp(seconds, 0, MaxDeltaTime);
        stageTime.Delta = stageTime.UnscaledDelta * Math.Max(0, stageTime.Scale);
        stageTime.RealTime += stageTime.UnscaledDelta;
        stageTime.ScaledTime += stageTime.Delta;
    }

    internal static void BeginScene() => Current.SceneLoadedAt = Current.RealTime;

    /// <summary>The time values of the game or of one overlay.</summary>
    internal sealed class State
    {
        public double ScaledTime { get; set; }

        public double RealTime { get; set; }

        public double SceneLoadedAt { get; set; }

        public float Delta { get; set; }

        public float UnscaledDelta { get; set; }

        public float Scale { get; set; } = 1;
    }
}
