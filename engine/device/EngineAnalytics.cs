namespace Nexo;

/// <summary>The switches of the engine's own statistics. It keeps them and sends nothing.</summary>
public static class EngineAnalytics
{
    static EngineAnalytics() => ProcessState.OnReset(static () =>
    {
        StartsAtLaunch = true;
        IsInitialized = IsEnabled = HasLimitedTracking = ReportsDevice = ReportsPerformance = false;
    });

    /// <summary>Whether it begins by itself; whoever asks for consent first switches this off before the first scene.</summary>
    public static bool StartsAtLaunch { get; set; } = true;

    public static bool IsInitialized { get; private set; }

    public static bool HasLimitedTracking { get; set; }

    public static bool IsEnabled { get; set; }

    public static bool ReportsDevice { get; set; }

    public static bool ReportsPerformance { get; set; }

    /// <summary>Begins what was held back at launch.</summary>
    public static void ResumeInitialization() => IsInitialized = IsEnabled = true;
}
