using Nexo;
using Vrelworks.Framework.Core.PlatformUtils.AppLifeCycle;
using Vrelworks.Framework.Core.PlatformUtils.Threading;
using Vrelworks.Framework.Core.Providers;
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Logging;
using Vrelworks.Framework.Services.Analytics.Events;
using Vrelworks.Framework.Services.Analytics.Events.Buffers;
using Vrelworks.Framework.Services.Analytics.Events.Upload;
using Vrelworks.Framework.Services.Compliance;

namespace Vrelworks.Framework.Services.Analytics;

/// <summary>The implementation of the event SDK. Creates events, manages the player's sessions and passes events to the buffer.</summary>
public sealed partial class VAnalytics
{
    private const string Filename = "vrel_analytics_store";
    private const string BufferFilename = "vrel_analytics_buffer";
    private const string FilePattern = "vrel_analytics_*";
    private const string IsInstallSent = "installSent";
    private const string SceneObjectName = "_vrel_analytics";
    private static readonly Logger Logger = Logger.Factory.Create<VAnalytics>();

    private readonly VAConfig _config;
    private readonly IKRVNCoreComplianceService? _coreComplianceService;
    private readonly DictionaryFile? _storage;
    private ISceneAdapter? _adapter;
    private SceneObject? _object;
    private IHttpAdapter? _httpAdapter;
    private IBuffer? _buffer;
    private AnalyticsEventLifeCycleSubscriber? _appLifeCycleAnalyticsEventSubscriber;

    static VAnalytics() => StaticState.OnReset(static () => _attributionIdField = null);

    /// <summary>
    /// Starts the SDK and reports the login. The first start also reports the installation. After the game's online services have been shut
    /// down (sunset phase 2), no events are sent.
    /// </summary>
    /// <param name="config">The settings. Later changes apply to new events.</param>
    /// <param name="sceneAdapter">Runs coroutines, or null to create an adapter.</param>
    /// <param name="httpAdapter">Sends events, or null to choose an adapter by the buffer type.</param>
    public VAnalytics(VAConfig config, ISceneAdapter? sceneAdapter = null, IHttpAdapter? httpAdapter = null)
    {
        _config = config;
        if (ServiceLocator.Instance.HasService<IKRVNCoreComplianceService>())
        {
            _coreComplianceService = ServiceLocator.Instance.GetService<IKRVNCoreComplianceService>();
        }

        if (SunsetActivation.IsPhase2)
        {
            Logger.DebugExtended("Cannot send any Analytics Events while in Sunset Phase 2 in-place.");
            return;
        }

        ThreadDispatcher.EnsureGlobalInstanceCreatedOnMainThread();
        _storage = new DictionaryFile(Filename);
        InitAdapter(sceneAdapter, httpAdapter);
        InitBuffer();
        InitSession();
        if (!_storage.HasKey(IsInstallSent))
        {
            TrackInstall();
        }

        TrackLogin();
    }

    public VAConfig Config => _config;

    public bool HasPendingEvents() => _buffer?.HasPendingEvents() == true;

    /// <summary>Ends the session and writes all events to disk. No events are sent afterwards.</summary>
    internal void Terminate()
    {
        KillSession();
        _buffer?.DestroyBuffer();
        DestroyAdapter();
    }

    /// <summary>Ends the session and deletes the files of the SDK. Files that cannot be deleted are logged and stay on disk.</summary>
    public void DestroyAnalyticsData()
    {
        Logger.Warn("Analytics data will be destroyed");
        _analyticsDataDestroyed = true;
        (_buffer as BufferThreadedSqlite)?.DeleteDatabaseOnClose();
        Terminate();
        foreach (var file in Directory.GetFiles(PathProvider.persistentDataPath!, FilePattern))
        {
            try
            {
                File.Delete(file);
            }
            catch (Exception e)
            {
                Logger.ErrorExtended("An error occured while deleting analytics data", e);
            }
        }
    }

    private void InitAdapter(ISceneAdapter? sceneAdapter, IHttpAdapter? httpAdapter)
    {
        _appLifeCycleAnalyticsEventSubscriber = new AnalyticsEventLifeCycleSubscriber(this);
        AppLifeCycleManager.RegisterSortedEventSubscriber(_appLifeCycleAnalyticsEventSubscriber);
        if (sceneAdapter == null)
        {
            _object = SceneObject.Create(SceneObjectName);
            sceneAdapter = _object.Add<SceneAdapter>();
        }

        _adapter = sceneAdapter;

        // The SQLite buffer sends many events at the same time, for which HTTP/2 needs only one connection.
        if (httpAdapter == null && _config.BufferType == BufferType.AsyncThreadSqlite)
        {
            Http2Adapter.SetHttp2PingTimeout(_config.Http2PingTimeout);
            httpAdapter = new Http2Adapter();
        }

        _httpAdapter = httpAdapter ?? new HttpAdapter(sceneAdapter);
    }

    private void InitBuffer()
    {
        _buffer = BufferFactory.Create(BufferFilename, _config, _adapter!, _httpAdapter!);
        _buffer.KickQueue();
    }

    private void DestroyAdapter()
    {
        if (_appLifeCycleAnalyticsEventSubscriber == null)
        {
            return;
        }

        Logger.Info("Destroying scene adapter.");
        AppLifeCycleManager.UnregisterSortedEventSubscriber(_appLifeCycleAnalyticsEventSubscriber);
        _appLifeCycleAnalyticsEventSubscriber = null;
        _adapter?.RemoveListeners();
        _object?.Destroy();
        _object = null;
    }
}
