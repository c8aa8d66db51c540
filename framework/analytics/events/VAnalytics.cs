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

/// <summary>The one client of the event SDK: it makes events, counts the player's visits, and hands all over to the buffer.</summary>
public sealed partial class VAnalytics
{
    private const string Filename = "vrel_analytics_store";
    private const string BufferFilename = "vrel_analytics_buffer";
    private const string AllFiles = "vrel_analytics_*";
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

    static VAnalytics() => ProcessState.OnReset(static () => _attributionIdField = null);

    /// <summary>Reports the start, and on a new installation this too. In the second phase of the sunset nothing is ever sent.</summary>
    /// <param name="config">Read for each event anew.</param>
    /// <param name="sceneAdapter">Runs routines; one of its own when left out.</param>
    /// <param name="httpAdapter">Sends events; chosen by the buffer's type when left out.</param>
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

    /// <summary>Ends the visit and brings everything to the disk. Nothing is sent afterwards.</summary>
    internal void Terminate()
    {
        KillSession();
        _buffer?.DestroyBuffer();
        DestroyAdapter();
    }

    /// <summary>Ends the visit, and deletes all that is kept of it and of earlier ones. What cannot be deleted waits for the next start.</summary>
    public void DestroyAnalyticsData()
    {
        Logger.Warn("Analytics data will be destroyed");
        _analyticsDataDestroyed = true;
        (_buffer as BufferThreadedSqlite)?.DeleteAtEnd();
        Terminate();
        foreach (var file in Directory.GetFiles(PathProvider.persistentDataPath!, AllFiles))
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
