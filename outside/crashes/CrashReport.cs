namespace Outside.Crashes;

/// <summary>What is known of one error.</summary>
public sealed class CrashReport
{
    public DateTimeOffset Time { get; init; }

    public string ErrorClass { get; init; } = "";

    public string Message { get; set; } = "";

    public string StackTrace { get; set; } = "";

    public CrashSeverity Severity { get; init; }

    /// <summary>Whether the program has not coped with it.</summary>
    public bool IsUnhandled { get; init; }

    /// <summary>Where in the program it happened, if anybody has said so.</summary>
    public string? Context { get; set; }

    public string? UserId { get; init; }

    public string Program { get; init; } = "";

    public string ReleaseStage { get; init; } = "";

    public IReadOnlyList<string> Runtime { get; init; } = [];

    /// <summary>Texts and maps of texts, by section and key.</summary>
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

/// <summary>Something that happened before the error.</summary>
public sealed record Breadcrumb(DateTimeOffset Time, BreadcrumbKind Kind, string Message, IReadOnlyDictionary<string, string>? Metadata);
