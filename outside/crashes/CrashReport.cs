namespace Outside.Crashes;

/// <summary>A report about an error, which is sent to the crash reporting service.</summary>
public sealed class CrashReport
{
    public DateTimeOffset Time { get; init; }

    public string ErrorClass { get; init; } = "";

    public string Message { get; set; } = "";

    public string StackTrace { get; set; } = "";

    public CrashSeverity Severity { get; init; }

    /// <summary>
    /// Whether the error was unhandled. Logged errors count as unhandled. Errors reported with <see cref="ICrashReporter.Notify"/> count as
    /// handled.
    /// </summary>
    public bool IsUnhandled { get; init; }

    /// <summary>The part of the program in which the error occurred, or null if it is unknown.</summary>
    public string? Context { get; set; }

    public string? UserId { get; init; }

    public string Program { get; init; } = "";

    public string ReleaseStage { get; init; } = "";

    public IReadOnlyList<string> Runtime { get; init; } = [];

    /// <summary>Additional information about the error, by section and key. Each value is a string or a map of strings.</summary>
    public SortedDictionary<string, SortedDictionary<string, object?>> Metadata { get; init; } = [];

    public IReadOnlyList<Breadcrumb> Breadcrumbs { get; set; } = [];

    public void AddMetadata(string section, string key, object? value)
    {
        if (!Metadata.TryGetValue(section, out var values))
        {
            Metadata[section] = values = [];
        }

        values[key] = value;
    }
}

/// <summary>An event that happened before an error. Crash reports contain the latest events, to show what led to the error.</summary>
public sealed record Breadcrumb(DateTimeOffset Time, BreadcrumbKind Kind, string Message, IReadOnlyDictionary<string, string>? Metadata);
