using Nexo;

namespace Outside.Crashes;

public enum CrashSeverity
{
    Error,
    Warning,
    Info,
}

public enum BreadcrumbKind
{
    Manual,
    Log,
}

/// <summary>What is reported although nobody asks for it. Only those of the log happen on a desktop.</summary>
[Flags]
public enum DetectedErrors
{
    None = 0,
    NotResponding = 1,
    AppHangs = 2,
    OutOfMemory = 4,
    Crashes = 8,
    ThermalKills = 16,
    Logged = 32,
    All = 63,
}

/// <summary>How a program wants to be watched. The callbacks come from any thread.</summary>
public sealed record CrashSettings(string ApiKey)
{
    public bool DetectsErrors { get; init; } = true;

    public DetectedErrors Errors { get; init; } = DetectedErrors.All;

    /// <summary>Whether a session begins with the program.</summary>
    public bool TracksSessions { get; init; } = true;

    /// <summary>What is logged over and over is reported once in that time.</summary>
    public TimeSpan UniqueLogTime { get; init; } = TimeSpan.FromSeconds(5);

    /// <summary>The least of what is reported from the log.</summary>
    public MessageKind NotifiedMessages { get; init; } = MessageKind.Exception;

    public string ReleaseStage { get; init; } = "";

    public int MaximumBreadcrumbs { get; init; } = 50;

    /// <summary>What the program runs on.</summary>
    public IReadOnlyList<string> Runtime { get; init; } = [];

    /// <summary>Sees each report before it leaves; false drops it.</summary>
    public Func<CrashReport, bool>? OnSend { get; init; }

    /// <summary>Told of each new session; false ends it.</summary>
    public Func<CrashSession, bool>? OnSession { get; init; }
}
