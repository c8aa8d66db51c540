namespace Outside.Crashes;

/// <summary>An outside company that collects what goes wrong in programs.</summary>
public interface ICrashCollector
{
    /// <summary>Watches the program until it ends.</summary>
    ICrashReporter Start(CrashSettings settings);
}

/// <summary>The company's part in the program. Any thread may use it.</summary>
public interface ICrashReporter
{
    /// <summary>Adds a text, or a map of texts, to each later report.</summary>
    void AddMetadata(string section, string key, object? value);

    /// <summary>Reports an error that the program has coped with.</summary>
    /// <param name="complete">Adds to the report, on any thread; false drops it.</param>
    void Notify(Exception error, CrashSeverity severity, Func<CrashReport, bool>? complete = null);

    /// <summary>Keeps what has just happened; the last of it comes with each report.</summary>
    void LeaveBreadcrumb(string message, IReadOnlyDictionary<string, string>? metadata, BreadcrumbKind kind);
}
