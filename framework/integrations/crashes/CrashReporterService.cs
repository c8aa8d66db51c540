using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Services.Compliance;
using Vrelworks.Framework.Services.User;
using static Vrelworks.Framework.Services.CrashReporter.CrashReporterServiceConsts;
using Settings = Vrelworks.Framework.Core.Context.Context;

namespace Vrelworks.Framework.Services.CrashReporter;

/// <summary>Forwards all calls to the crash reporter adapter that the game has configured.</summary>
public class CrashReporterService() : AbstractService(new CrashReporterContextDef()), ICrashReporterService
{
    [ServiceDependency(typeof(IUserService))]
    private readonly IUserService? _userService = null;

    private ICrashReporterAdapter? _adapter;

    public event EventHandler<CrashReporterAdapterInitializedEventArgs>? OnAdapterInitialized;

    public void Awake()
    {
        if (SunsetActivation.IsPhase2)
        {
            logger.Warn("Cannot initialize CrashReporterService due to Sunset.");
            return;
        }

        if (_adapter != null)
        {
            logger.Warn("CrashReporter already initialized.");
            return;
        }

        _adapter = CreateAdapter();
        if (_adapter == null)
        {
            logger.Error("CrashReporter initialization result in error.");
            return;
        }

        _adapter.OnAdapterInitialized += OnInitialized;
        logger.Debug("CrashReporter initialized successfully");
    }

    public void Start()
    {
        _adapter?.Initialize();
        _adapter?.SetUserId(_userService!.GetUserId());
    }

    public void Destroy()
    {
    }

    public void SetUserId(string userId) => _adapter?.SetUserId(userId);

    public void AddMetadata(string key, IReadOnlyDictionary<string, string> value) => _adapter?.AddMetadata(key, value);

    public void AddMetadata(string key, CrashReporterDelegate.MetadataCallback metadataCallback) => _adapter?.AddMetadata(key, metadataCallback);

    public void RemoveMetadata(string key) => _adapter?.RemoveMetadata(key);

    public void RecordException(Exception e, IReadOnlyDictionary<string, string>? metadata = null, string? contextName = null) =>
        _adapter?.RecordException(e, metadata, contextName);

    public void RecordLog(string message) => _adapter?.RecordLog(message);

    public void SetQid(string qid) => _adapter?.SetQid(qid);

    public bool IsInitialized() => _adapter?.IsInitialized() == true;

    public bool IsInitialized<T>()
        where T : class, ICrashReporterAdapter => GetAdapter<T>()?.IsInitialized() == true;

    public T? GetAdapter<T>()
        where T : class, ICrashReporterAdapter => _adapter?.GetAdapter<T>();

    private ICrashReporterAdapter? CreateAdapter()
    {
        var settings = Settings.GetInstance();
        settings.TryGet(Context.Name, Context.KeyAdapter, out AdapterNames adapter);
        var options = settings.GetData(Context.Name, Context.KeyAdapterOptions);
        switch (adapter)
        {
            case AdapterNames.MultiAdapter:
                return new CrashReporterMultiAdapter(options as CrashReporterMultiAdapterOptions);
            case AdapterNames.Bugsnag:
                return new CrashReporterBugsnagAdapter(options as CrashReporterBugsnagAdapterOptions);
            default:
                logger.Warn("Unsupported Crash Reporter adapter. CrashReporter library cannot be used for this build.");
                return null;
        }
    }

    private void OnInitialized(object? sender, CrashReporterAdapterInitializedEventArgs args)
    {
        if (sender is ICrashReporterAdapter)
        {
            OnAdapterInitialized?.Invoke(sender, args);
        }
    }
}
