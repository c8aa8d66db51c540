namespace Nexo;

/// <summary>Game time. All values are those of the running frame.</summary>
public static class Time
{
    /// <summary>The longest time that one frame can credit; a stay away is credited by the game itself.</summary>
    public const float LongestFrame = 1f / 3f;

    /// <summary>The fixed step in seconds.</summary>
    public const float FixedStep = 0.02f;

    private static double _gameTime;
    private static double _realTime;

    static Time() => ProcessState.OnReset(Reset);

    /// <summary>Scaled seconds since the last frame; 0 while the time scale is 0.</summary>
    public static float DeltaTime { get; private set; }

    /// <summary>Unscaled seconds since the last frame, cut off like <see cref="DeltaTime"/>.</summary>
    public static float UnscaledDeltaTime { get; private set; }

    /// <summary>How fast game time passes; 0 stands still.</summary>
    public static float TimeScale { get; set; } = 1;

    /// <summary>Scaled seconds since the start.</summary>
    public static float GameTime => (float)_gameTime;

    /// <summary>Unscaled seconds since the start, pauses left out.</summary>
    public static float RealTime => (float)_realTime;

    /// <summary>Unscaled seconds since the first scene was loaded.</summary>
    public static float SinceSceneLoaded => (float)(_realTime - SceneLoadedAt);

    /// <summary>Number of the running frame, from 1.</summary>
    public static int Frame { get; private set; }

    internal static double SceneLoadedAt { get; set; }

    internal static double ExactGameTime => _gameTime;

    internal static double ExactRealTime => _realTime;

    internal static void Advance(double seconds)
    {
        Frame++;
        UnscaledDeltaTime = (float)Math.Clamp(seconds, 0, LongestFrame);
        DeltaTime = UnscaledDeltaTime * Math.Max(0, TimeScale);
        _realTime += UnscaledDeltaTime;
        _gameTime += DeltaTime;
    }

    private static void Reset()
    {
        _gameTime = _realTime = SceneLoadedAt = 0;
        DeltaTime = UnscaledDeltaTime = 0;
        TimeScale = 1;
        Frame = 0;
    }
}
