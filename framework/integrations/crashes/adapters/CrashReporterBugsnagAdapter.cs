using System.Collections.Concurrent;
using Nexo;
using Outside;
using Outside.Crashes;
using Vrelworks.Framework.Logging;
using static Vrelworks.Framework.Services.CrashReporter.CrashReporterServiceConsts;

namespace Vrelworks.Framework.Services.CrashReporter;

/// <summary>Reports crashes through the Bugsnag SDK. The adapter is initialised when its first session starts.</summary>
public class CrashReporterBugsnagAdapter(CrashReporterBugsnagAdapterOptions? options) : ICrashReporterAdapter
{
    public const string MetaDataSection = "Global";

    /// <summary>The value that a callback returns to let the SDK send a crash report.</summary>
    private const bool ShouldSendReport = true;

    /// <summary>The value that a callback returns to let the SDK start a session.</summary>
    private const bool ShouldStartSession = true;

    private readonly Logger _logger = Logger.Factory.Create<CrashReporterBugsnagAdapter>();
    private readonly CrashReporterBugsnagAdapterOptions _options = options ?? throw new CrashReporterInvalidArgumentException(nameof(options));

    /// <summary>The registered metadata callbacks. Changed on the main thread, and read by the SDK on any thread.</summary>
    private readonly ConcurrentDictionary<string, CrashReporterDelegate.MetadataCallback> _delegateCallbacks = [];

    private ICrashReporter? _sdk;
    private CrashReporterSession? _session;
    private string? _userId;
    private bool _isInitialized;

    public event EventHandler<CrashReporterAdapterInitializedEventArgs>? OnAdapterInitialized;

    public AdapterNames Name => AdapterNames.Bugsnag;

    /// <summary>The name of the crash report section that contains the metadata.</summary>
    private string EffectiveMetadataSection =>
        string.IsNullOrEmpty(_options.OverrideMetaDataSection) ? MetaDataSection : _options.OverrideMetaDataSection;

    public static string GetReleaseStage() => "production";

    public static string GetScriptingBackend() => "CoreCLR";

    public static string GetScriptingRuntime() => ".NET";

    public static string GetApiCompatibility() => "net10.0";

    public void Initialize()
    {
        // Despite its name, UniqueLogsPerSecond is the minimum number of seconds between identical log messages.
        var settings = new CrashSettings(_options.ApiKey ?? "")
        {
            DetectsErrors = _options.AutoNotify,
            ReportedErrorKinds = GetReportedErrorKinds(),
            TracksSessions = _options.AutoCaptureSessions,
            MinimumLogInterval = TimeSpan.FromSeconds(_options.UniqueLogsPerSecond),
            MinimumMessageKind = _options.NotifyLevel,
            ReleaseStage = GetReleaseStage(),
            MaximumBreadcrumbs = _options.MaximumBreadcrumbs,
            Runtime = [GetScriptingBackend(), GetScriptingRuntime(), GetApiCompatibility()],
            OnSend = AddCallbackMetadata,
            OnSession = session =>
            {
                MainThread.Post(() => HandleSessionStarted(session));
                return ShouldStartSession;
            },
        };
        _sdk = PlatformServices.CrashCollector.Start(settings);
    }

    public void SetUserId(string userId)
    {
        _userId = userId;
        _session?.SetUser(userId, email: null, name: null);
    }

    /// <summary>
    /// Adds values to all later crash reports. Copies them, because reports are written on other threads while the caller may change the
    /// dictionary.
    /// </summary>
    public void AddMetadata(string key, IReadOnlyDictionary<string, string> value) =>
        _sdk?.AddMetadata(EffectiveMetadataSection, key, new Dictionary<string, string>(value));

    public void AddMetadata(string key, CrashReporterDelegate.MetadataCallback metadataCallback) =>
        _delegateCallbacks[key] = metadataCallback ?? throw new CrashReporterInvalidArgumentException(nameof(metadataCallback));

    public void RemoveMetadata(string key) => _delegateCallbacks.TryRemove(key, out _);

    public void RecordException(Exception e, IReadOnlyDictionary<string, string>? metadata, string? contextName)
    {
        _sdk?.Notify(e, CrashSeverity.Error, AddDetails);

        bool AddDetails(CrashReport report)
        {
            report.Context = contextName ?? report.Context;
            foreach (var (key, value) in metadata ?? new Dictionary<string, string>())
            {
                report.AddMetadata(EffectiveMetadataSection, key, value);
            }

            return ShouldSendReport;
        }
    }

    public void RecordLog(string message)
    {
        if (_isInitialized)
        {
            _sdk!.LeaveBreadcrumb("Log", new Dictionary<string, string> { ["message"] = message }, BreadcrumbKind.Log);
        }
    }

    public void SetQid(string qid) => EngineConsole.Log("[Crashlytics] Bugsnag Adapter doesn't support qid");

    public bool IsInitialized() => _isInitialized;

    public T? GetAdapter<T>()
        where T : class, ICrashReporterAdapter => this as T;

    private ReportedErrorKinds GetReportedErrorKinds() =>
        (_options.AutoDetectAnrs ? ReportedErrorKinds.NotResponding : ReportedErrorKinds.None)
        | (_options.AutoDetectAppHangs ? ReportedErrorKinds.AppHangs : ReportedErrorKinds.None)
        | (_options.AutoDetectOOMs ? ReportedErrorKinds.OutOfMemory : ReportedErrorKinds.None)
        | (_options.AutoDetectCrashes ? ReportedErrorKinds.Crashes : ReportedErrorKinds.None)
        | (_options.AutoDetectThermalKills ? ReportedErrorKinds.ThermalKills : ReportedErrorKinds.None)
        | (_options.AutoDetectNexoLog ? ReportedErrorKinds.Logged : ReportedErrorKinds.None);

    private void HandleSessionStarted(CrashReporterSession session)
    {
        _session = session;
        if (_userId != null)
        {
            session.SetUser(_userId, email: null, name: null);
        }

        _isInitialized = true;
        OnAdapterInitialized?.Invoke(this, new CrashReporterAdapterInitializedEventArgs(Name));
    }

    /// <summary>Adds the values of all metadata callbacks to a report. Called from any thread.</summary>
    /// <remarks>If a callback fails, the report is sent without its value.</remarks>
    /// <returns>Always <see cref="ShouldSendReport"/>, so that the SDK sends the report.</returns>
    private bool AddCallbackMetadata(CrashReport report)
    {
        foreach (var (key, callback) in _delegateCallbacks)
        {
            try
            {
                report.AddMetadata(EffectiveMetadataSection, key, callback());
            }
            catch (Exception e)
            {
                _logger.Error("The callback for the metadata '{0}' failed. The crash report is sent without this value.", key, e);
            }
        }

        return ShouldSendReport;
    }
}
