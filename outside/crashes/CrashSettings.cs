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

/// <summary>
/// The kinds of errors that are reported automatically. On a desktop, only errors in the log (<see cref="Logged"/>) are detected.
/// </summary>
[Flags]
public enum ReportedErrorKinds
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

/// <summary>The settings of a crash reporter. The callbacks can be called from any thread.</summary>
public sealed record CrashSettings(string ApiKey)
{
    public bool DetectsErrors { get; init; } = true;

    public ReportedErrorKinds ReportedErrorKinds { get; init; } = ReportedErrorKinds.All;

    /// <summary>Whether to start a session for crash reports when the program starts.</summary>
    public bool TracksSessions { get; init; } = true;

    /// <summary>The minimum time between two reports of the same log message.</summary>
    public TimeSpan MinimumLogInterval { get; init; } = TimeSpan.FromSeconds(5);

    /// <summary>The least severe kind of log message that is reported.</summary>
    public MessageKind MinimumMessageKind { get; init; } = MessageKind.Exception;

    public string ReleaseStage { get; init; } = "";

    public int MaximumBreadcrumbs { get; init; } = 50;

    /// <summary>The names and versions of the software on which the program runs. They are part of each crash report.</summary>
    public IReadOnlyList<string> Runtime { get; init; } = [];

    /// <summary>Called before each report is sent. The report is discarded if the callback returns false.</summary>
    public Func<CrashReport, bool>? OnSend { get; init; }

    /// <summary>Called with each new session. The session is discarded if the callback returns false.</summary>
    public Func<CrashReporterSession, bool>? OnSession { get; init; }
}
