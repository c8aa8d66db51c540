/*
 * Turns log messages and handled exceptions into crash reports and passes the accepted ones to the
 * callback given at construction. Hear, which the log calls, and Notify both lead to Report, which
 * copies the collected breadcrumbs and metadata and starts a thread for Finish. There, callbacks
 * may reject the report before it is cleaned and kept. The lock guards the breadcrumbs, the
 * metadata and the remembered messages, because several threads can use them at once.
 */
using Nexo;

namespace Outside.Crashes;

/// <summary>Reports unhandled errors, which it finds in the log, and errors that the program reports itself.</summary>
/// <remarks>Each report is completed on its own thread, for which the failing thread waits briefly.</remarks>
internal sealed class CrashWatch : ICrashReporter
{
    private const int MessagesRemembered = 100;
    /// <summary>
    /// Only the wait ends after this time; the thread that completes the report continues.
    /// </summary>
    private static readonly TimeSpan Patience = TimeSpan.FromSeconds(1);

    /// <summary>Whether this thread is completing a report. Messages that it logs meanwhile must not cause further reports.</summary>
    [ThreadStatic]
    private static bool _isReporting;

    private readonly Lock _gate = new();
    private readonly CrashSettings _settings;
    private readonly Action<CrashReport> _keep;
    private readonly List<(string Section, string Key, object? Value)> _metadata = [];
    private readonly Queue<Breadcrumb> _breadcrumbs = [];
    private readonly Dictionary<string, long> _reported = [];
    /// <summary>
    /// Stays null until OpenSession succeeds, and for good if sessions are off or the callback
    /// rejects the session. Reports then carry no user ID, and log messages leave no breadcrumbs.
    /// Volatile, because a pool thread sets it while others read it.
    /// </summary>
    private volatile CrashSession? _session;

    public CrashWatch(CrashSettings settings, Action<CrashReport> keep)
    {
        _settings = settings;
        _keep = keep;
        // Subscribed only after the fields are set, because Hear reads the settings and a message
        // can arrive at once.
        EngineConsole.MessageLogged += Hear;
        if (settings.TracksSessions)
        {
            ThreadPool.QueueUserWorkItem(_ => Guard.Run(OpenSession));
        }
    }

    public void AddMetadata(string section, string key, object? value)
    {
        // A null key would make every later report fail.
        ArgumentNullException.ThrowIfNull(key);
        lock (_gate)
        {
            _metadata.Add((section, key, value));
        }
    }

    /// <summary>
    /// Skips the checks that Hear makes, so repeated errors are each reported, even if error
    /// detection is off.
    /// </summary>
    public void Notify(Exception error, CrashSeverity severity, Func<CrashReport, bool>? complete = null)
    {
        // Only the full text contains the stack traces of inner exceptions.
        var stackTrace = error.InnerException == null ? error.StackTrace ?? "" : $"{error}";
        Report(error.GetType().Name, error.Message, stackTrace, severity, isUnhandled: false, complete);
    }

    public void LeaveBreadcrumb(string message, IReadOnlyDictionary<string, string>? metadata, BreadcrumbKind kind)
    {
        lock (_gate)
        {
            _breadcrumbs.Enqueue(new Breadcrumb(Clock.Source.GetUtcNow(), kind, message, metadata));
            while (_breadcrumbs.Count > _settings.MaximumBreadcrumbs)
            {
                _breadcrumbs.Dequeue();
            }
        }
    }

    /// <summary>
    /// Ranks the kinds for IsReportable, independently of the enum's numeric values. With Error (3)
    /// as the threshold, exceptions (4) and errors pass, but assertions (2) do not.
    /// </summary>
    private static int Weight(MessageKind kind) => kind switch
    {
        MessageKind.Exception => 4,
        MessageKind.Error => 3,
        MessageKind.Assertion => 2,
        MessageKind.Warning => 1,
        _ => 0,
    };

    private void OpenSession()
    {
        var session = new CrashSession();
        if (_settings.OnSession?.Invoke(session) != false)
        {
            _session = session;
        }
    }

    private void Hear(string message, string stackTrace, MessageKind kind)
    {
        if (_isReporting)
        {
            return;
        }

        // The kind is checked first, so that messages that are not reportable take no place among
        // the remembered ones.
        if (IsReportable(kind) && IsNew(message))
        {
            var (errorClass, text) = SplitMessage(message, kind);
            var severity = kind == MessageKind.Warning ? CrashSeverity.Warning : CrashSeverity.Error;
            Report(errorClass, text, stackTrace, severity, isUnhandled: true, complete: null);
        }

        // Comes after the report, so that a message is not among the breadcrumbs of its own
        // report.
        if (_session != null)
        {
            LeaveBreadcrumb(message, metadata: null, BreadcrumbKind.Log);
        }
    }

    private bool IsReportable(MessageKind kind) =>
        _settings.DetectsErrors && _settings.Errors.HasFlag(DetectedErrors.Logged) && Weight(kind) >= Weight(_settings.NotifiedMessages);

    /// <summary>Splits a logged exception into its type and its message. Other messages are reported under their kind.</summary>
    private static (string ErrorClass, string Message) SplitMessage(string message, MessageKind kind)
    {
        // Only the first separator counts: "IOException: Disk full: C" is cut at index 11 into
        // "IOException" and "Disk full: C".
        var separator = kind == MessageKind.Exception ? message.IndexOf(": ", StringComparison.Ordinal) : -1;
        return separator < 0 ? ($"{kind}", message) : (message[..separator], message[(separator + 2)..]);
    }

    /// <summary>
    /// Checks and records under one lock, so that only one of two threads with the same message
    /// reports it. A rejected repeat keeps the old time: with an interval of 5 seconds, a message
    /// logged every second is reported at 0, 5 and 10 seconds.
    /// </summary>
    private bool IsNew(string message)
    {
        lock (_gate)
        {
            if (_reported.TryGetValue(message, out var last) && Clock.Source.GetElapsedTime(last) < _settings.UniqueLogTime)
            {
                return false;
            }

            // Bounds the memory used by forgetting all messages at once, so a recent one can be
            // reported again early.
            if (_reported.Count == MessagesRemembered)
            {
                _reported.Clear();
            }

            _reported[message] = Clock.Source.GetTimestamp();
            return true;
        }
    }

    private void Report(string name, string message, string trace, CrashSeverity severity, bool isUnhandled, Func<CrashReport, bool>? complete)
    {
        var report = new CrashReport
        {
            Time = Clock.Source.GetUtcNow(),
            ErrorClass = name,
            Message = message,
            StackTrace = trace,
            Severity = severity,
            IsUnhandled = isUnhandled,
            UserId = _session?.UserId,
            Program = $"{Application.ProductName} {Application.Version}",
            ReleaseStage = _settings.ReleaseStage,
            Runtime = _settings.Runtime,
        };
        // Takes a snapshot and releases the lock before the callbacks run, so they can add
        // metadata or breadcrumbs themselves without waiting for this thread.
        lock (_gate)
        {
            report.Breadcrumbs = [.. _breadcrumbs];
            _metadata.ForEach(entry => report.AddMetadata(entry.Section, entry.Key, entry.Value));
        }

        // The program may end as soon as this method returns, so wait for the report.
        var thread = new Thread(() => Guard.Run(() => Finish(report, complete))) { Name = "crash report" };
        thread.Start();
        thread.Join(Patience);
    }

    private void Finish(CrashReport report, Func<CrashReport, bool>? complete)
    {
        // Marks only this thread and needs no reset, because the thread ends after this one
        // report.
        _isReporting = true;
        if (IsWanted(_settings.OnSend, report) && IsWanted(complete, report))
        {
            // Comes after the callbacks, so that details they add are cleaned too.
            Clean(report);
            _keep(report);
        }
    }

    /// <summary>Returns whether a callback accepts a report. If the callback throws an exception, the report is sent anyway.</summary>
    private static bool IsWanted(Func<CrashReport, bool>? callback, CrashReport report)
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

    private static void Clean(CrashReport report)
    {
        report.Message = CleanText.Of(report.Message);
        report.StackTrace = CleanText.OfTrace(report.StackTrace);
        report.Context = report.Context == null ? null : CleanText.Of(report.Context);
        // Makes changed copies, so the breadcrumbs in the queue stay as they were recorded.
        report.Breadcrumbs = [.. report.Breadcrumbs.Select(static crumb => crumb with
        {
            Message = CleanText.Of(crumb.Message),
            Metadata = crumb.Metadata?.ToDictionary(static entry => entry.Key, static entry => $"{CleanText.Of(entry.Key, entry.Value)}"),
        })];
        foreach (var values in report.Metadata.Values)
        {
            foreach (var (key, value) in values.ToArray())
            {
                values[key] = CleanText.Of(key, value);
            }
        }
    }
}
