using Nexo;

namespace Outside.Crashes;

/// <summary>
/// Creates crash reports for unhandled errors, which the engine logs, and for errors that the program reports itself.
/// </summary>
/// <remarks>Each report is completed on its own thread, for which the failing thread waits briefly.</remarks>
internal sealed class CrashReporter : ICrashReporter
{
    private const int MaximumRecentMessages = 100;
    private static readonly TimeSpan ReportTimeout = TimeSpan.FromSeconds(1);

    /// <summary>Whether this thread is creating a report. Messages that it logs in the meantime must not cause further reports.</summary>
    [ThreadStatic]
    private static bool _isReporting;

    private readonly Lock _lock = new();
    private readonly CrashSettings _settings;
    private readonly Action<CrashReport> _saveReport;
    private readonly List<(string Section, string Key, object? Value)> _metadata = [];
    private readonly Queue<Breadcrumb> _breadcrumbs = [];
    private readonly Dictionary<string, long> _lastReportTimes = [];
    private volatile CrashReporterSession? _session;

    public CrashReporter(CrashSettings settings, Action<CrashReport> saveReport)
    {
        _settings = settings;
        _saveReport = saveReport;
        EngineConsole.MessageLogged += OnMessageLogged;
        if (settings.TracksSessions)
        {
            ThreadPool.QueueUserWorkItem(_ => SafeInvoker.Run(OpenSession));
        }
    }

    public void AddMetadata(string section, string key, object? value)
    {
        // A null key would make every later report fail.
        ArgumentNullException.ThrowIfNull(key);
        lock (_lock)
        {
            _metadata.Add((section, key, value));
        }
    }

    public void Notify(Exception error, CrashSeverity severity, Func<CrashReport, bool>? onSend = null)
    {
        // Only the full text contains the stack traces of inner exceptions.
        var stackTrace = error.InnerException == null ? error.StackTrace ?? "" : $"{error}";
        CreateReport(error.GetType().Name, error.Message, stackTrace, severity, isUnhandled: false, onSend);
    }

    public void LeaveBreadcrumb(string message, IReadOnlyDictionary<string, string>? metadata, BreadcrumbKind kind)
    {
        lock (_lock)
        {
            _breadcrumbs.Enqueue(new Breadcrumb(Clock.Source.GetUtcNow(), kind, message, metadata));
            while (_breadcrumbs.Count > _settings.MaximumBreadcrumbs)
            {
                _breadcrumbs.Dequeue();
            }
        }
    }

    private static int GetSeverityRank(MessageKind kind) => kind switch
    {
        MessageKind.Exception => 4,
        MessageKind.Error => 3,
        MessageKind.Assertion => 2,
        MessageKind.Warning => 1,
        _ => 0,
    };

    private void OpenSession()
    {
        var session = new CrashReporterSession();
        if (_settings.OnSession?.Invoke(session) != false)
        {
            _session = session;
        }
    }

    private void OnMessageLogged(string message, string stackTrace, MessageKind kind)
    {
        // An error in the creation of a report must not cause another report.
        if (_isReporting)
        {
            return;
        }

        if (IsReportable(kind) && TryMarkAsReported(message))
        {
            var (errorClass, errorMessage) = SplitMessage(message, kind);
            var severity = kind == MessageKind.Warning ? CrashSeverity.Warning : CrashSeverity.Error;
            CreateReport(errorClass, errorMessage, stackTrace, severity, isUnhandled: true, onSend: null);
        }

        if (_session != null)
        {
            LeaveBreadcrumb(message, metadata: null, BreadcrumbKind.Log);
        }
    }

    private bool IsReportable(MessageKind kind) =>
        _settings.DetectsErrors
        && _settings.ReportedErrorKinds.HasFlag(ReportedErrorKinds.Logged)
        && GetSeverityRank(kind) >= GetSeverityRank(_settings.MinimumMessageKind);

    /// <summary>
    /// Splits a log message about an exception into the exception's type and its message. For other log messages, the kind of the message
    /// replaces the type.
    /// </summary>
    private static (string ErrorClass, string Message) SplitMessage(string message, MessageKind kind)
    {
        var separator = kind == MessageKind.Exception ? message.IndexOf(": ", StringComparison.Ordinal) : -1;
        return separator < 0 ? ($"{kind}", message) : (message[..separator], message[(separator + 2)..]);
    }

    /// <summary>
    /// Marks a log message as reported. Returns false if the same message was already reported a moment ago and must not be reported again.
    /// </summary>
    private bool TryMarkAsReported(string message)
    {
        lock (_lock)
        {
            if (_lastReportTimes.TryGetValue(message, out var lastTime)
                && Clock.Source.GetElapsedTime(lastTime) < _settings.MinimumLogInterval)
            {
                return false;
            }

            // Limits the memory. At worst, a message is reported again too early.
            if (_lastReportTimes.Count == MaximumRecentMessages)
            {
                _lastReportTimes.Clear();
            }

            _lastReportTimes[message] = Clock.Source.GetTimestamp();
            return true;
        }
    }

    private void CreateReport(
        string errorClass, string message, string stackTrace, CrashSeverity severity, bool isUnhandled, Func<CrashReport, bool>? onSend)
    {
        var report = new CrashReport
        {
            Time = Clock.Source.GetUtcNow(),
            ErrorClass = errorClass,
            Message = message,
            StackTrace = stackTrace,
            Severity = severity,
            IsUnhandled = isUnhandled,
            UserId = _session?.UserId,
            Program = $"{Application.ProductName} {Application.Version}",
            ReleaseStage = _settings.ReleaseStage,
            Runtime = _settings.Runtime,
        };
        lock (_lock)
        {
            report.Breadcrumbs = [.. _breadcrumbs];
            _metadata.ForEach(entry => report.AddMetadata(entry.Section, entry.Key, entry.Value));
        }

        // The program may end as soon as this method returns, so wait for the report.
        var thread = new Thread(() => SafeInvoker.Run(() => CompleteReport(report, onSend))) { Name = "crash report" };
        thread.Start();
        thread.Join(ReportTimeout);
    }

    private void CompleteReport(CrashReport report, Func<CrashReport, bool>? onSend)
    {
        // This thread ends after the report, so the flag is never reset.
        _isReporting = true;
        if (IsAccepted(_settings.OnSend, report) && IsAccepted(onSend, report))
        {
            RedactReport(report);
            _saveReport(report);
        }
    }

    /// <summary>Returns whether a callback accepts a report. If the callback throws an exception, the report is sent anyway.</summary>
    private static bool IsAccepted(Func<CrashReport, bool>? callback, CrashReport report)
    {
        try
        {
            return callback?.Invoke(report) != false;
        }
        catch (Exception e)
        {
            EngineConsole.LogException(e);
            return true;
        }
    }

    private static void RedactReport(CrashReport report)
    {
        report.Message = TextRedactor.Redact(report.Message);
        report.StackTrace = TextRedactor.RedactStackTrace(report.StackTrace);
        report.Context = report.Context == null ? null : TextRedactor.Redact(report.Context);
        report.Breadcrumbs = [.. report.Breadcrumbs.Select(RedactBreadcrumb)];
        foreach (var values in report.Metadata.Values)
        {
            foreach (var (key, value) in values.ToArray())
            {
                values[key] = TextRedactor.Redact(key, value);
            }
        }
    }

    private static Breadcrumb RedactBreadcrumb(Breadcrumb breadcrumb) => breadcrumb with
    {
        Message = TextRedactor.Redact(breadcrumb.Message),
        Metadata = breadcrumb.Metadata?.ToDictionary(
            static entry => entry.Key, static entry => $"{TextRedactor.Redact(entry.Key, entry.Value)}"),
    };
}
