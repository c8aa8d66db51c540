namespace Nexo;

/// <summary>The settings of the engine's own analytics. The engine only stores these settings and sends no data.</summary>
public static class EngineAnalytics
{
    static EngineAnalytics() => StaticState.OnReset(static () =>
    {
        StartsAutomatically = true;
        IsInitialized = false;
        IsEnabled = false;
        IsTrackingLimited = false;
        ReportsDevice = false;
        ReportsPerformance = false;
    });

    /// <summary>
    /// Whether analytics start automatically. Set this to false before the first scene to ask for the player's consent first.
    /// </summary>
    public static bool StartsAutomatically { get; set; } = true;

    public static bool IsInitialized { get; private set; }

    public static bool IsTrackingLimited { get; set; }

    public static bool IsEnabled { get; set; }

    public static bool ReportsDevice { get; set; }

    public static bool ReportsPerformance { get; set; }

    /// <summary>Starts analytics. Only needed if <see cref="StartsAutomatically"/> is false.</summary>
    public static void ResumeInitialization() => IsInitialized = IsEnabled = true;
}
