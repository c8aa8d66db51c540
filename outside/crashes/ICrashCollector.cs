namespace Outside.Crashes;

/// <summary>A service that collects crash reports.</summary>
public interface ICrashCollector
{
    /// <summary>Reports errors from now on, until the program ends.</summary>
    ICrashReporter Start(CrashSettings settings);
}

/// <summary>Sends reports to the crash reporting service. Can be called from any thread.</summary>
public interface ICrashReporter
{
    /// <summary>Adds a string, or a map of strings, to all later reports.</summary>
    void AddMetadata(string section, string key, object? value);

    /// <summary>Reports an error that the program has handled.</summary>
    /// <param name="onSend">Adds details to the report. Called on any thread. The report is discarded if it returns false.</param>
    void Notify(Exception error, CrashSeverity severity, Func<CrashReport, bool>? onSend = null);

    /// <summary>Records an event. Each report contains the latest events.</summary>
    void LeaveBreadcrumb(string message, IReadOnlyDictionary<string, string>? metadata, BreadcrumbKind kind);
}
