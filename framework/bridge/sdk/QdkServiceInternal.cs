using System.Diagnostics;
using Nexo;
using Quenza.Core.QLogger;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;
using Vrelworks.Framework.Core.Exceptions;
using Vrelworks.Framework.Core.Infra;
using Vrelworks.Framework.Services.Persistence;
using Vrelworks.Framework.Services.User;
using Environment = Vrelworks.Framework.Core.Infra.Environment;
using Logger = Vrelworks.Framework.Logging.Logger;
using ServiceUtils = Vrelworks.Framework.Core.Services.Utils.ServiceUtils;
using Settings = Vrelworks.Framework.Core.Context.Context;

namespace Vrelworks.Framework.Services.Qdk;

/// <summary>Builds the publisher's SDK, runs its life cycle and loads the studio's services that use it.</summary>
/// <remarks>Must be used on the main thread.</remarks>
internal sealed partial class QdkServiceInternal(IQdkService parent)
{
    private readonly IQdkService _parent = parent ?? throw new ArgumentNullException(nameof(parent));
    private readonly Logger _logger = Logger.Factory.Create<QdkServiceInternal>();
    private Settings? _context;
    private IQIdentityService? _qIdentityService;
    private IPersistencyService? _persistencyService;
    private IUserService? _userService;
    private string _quenzaAppId = "";
    private IQdkConfigurationCallback? _qdkConfigurationCallback;
    private SceneObject? _controllerObject;

    public Quenza.Core.Qdk? Qdk { get; private set; }

    public QdkLogin Session { get; } = new(Logger.Factory.Create<QdkServiceInternal>());

    public void SetContext(Settings context) => _context = context;

    public void SetPersistencyService(IPersistencyService? persistencyService) => _persistencyService = persistencyService;

    public void SetUserService(IUserService? userService) => _userService = userService;

    public void Initialize()
    {
        ReadConfigurationCallback();
        ConfigureLog();
        _quenzaAppId = VQH4ParamManager.GetQAppId(_context!) ?? throw VXExceptionHelper.CreateException(
            VXCoreErrors.ServiceParametersAreNotSetInContext, nameof(QdkServiceInternal), ["QuenzaAppId"]);
        var client = TryStartSdk() ? Qdk!.Get<ServiceClientBase>() : null;
        try
        {
            LoadDependentServices(client);

            // The first login starts in the next frame, when this service is registered and other services can access it.
            MainThread.Post(Session.Start);
        }
        catch
        {
            StopSdk();
            throw;
        }
    }

    private static string[] GetLogRules() => ApplicationInfo.Environment == Environment.Production
        ? ["/enable/warn/.*/console", "/enable/error/.*/console"]
        :
        [
            "/enable/warn/.*/console",
            "/enable/error/.*/console",
            "/enable/info/.*/console",
            "/enable/debug/.*/console",
            "/enable/trace/.*/console",
        ];

    private void ReadConfigurationCallback()
    {
        if (!_context!.TryGet(
            QdkServiceConsts.Context.Name, QdkServiceConsts.Context.KeyQdkConfigureCallback, out _qdkConfigurationCallback, out var reason))
        {
            _logger.Warn("Cannot get IQdkConfigurationCallback from Context: " + reason);
        }
    }

    private void ConfigureLog()
    {
        var loadResult = Config.Load(GetLogRules());
        if (loadResult.IsSuccessful)
        {
            Config.Current = loadResult.Config;
        }
        else
        {
            _logger.Warn("Error loading configuration file: " + loadResult.Error);
        }
    }

    /// <summary>
    /// Builds and starts the publisher's SDK. Returns false instead of throwing an exception if this fails, because the game can be played
    /// without the SDK.
    /// </summary>
    private bool TryStartSdk()
    {
        var startTimestamp = Stopwatch.GetTimestamp();
        try
        {
            Qdk = BuildSdk();
            if (SceneObject.Find(QdkServiceConsts.ControllerName) != null)
            {
                _logger.Warn("QdkLifecycle has already initialized! Please contact with Infra team.");
                return false;
            }

            _controllerObject = SceneObject.Create(QdkServiceConsts.ControllerName);
            var controller = _controllerObject.Add<QdkController>();
            Qdk.Get<IApplicationLifecycleProducer>().Start();
            controller.SetQdk(Qdk);
            _logger.Debug("Qdk initialized.");
            EngineConsole.Log(
                $"The publisher's services are ready after {Stopwatch.GetElapsedTime(startTimestamp).TotalMilliseconds:F1} ms.");
            return true;
        }
        catch (Exception e)
        {
            _logger.Error("The publisher's services could not be started.", e);
            StopSdk();
            return false;
        }
    }

    /// <summary>
    /// Removes the SDK after a failed start, so that the start can be retried. If the SDK could not be built, services that it had already
    /// created keep running.
    /// </summary>
    private void StopSdk()
    {
        _controllerObject?.DestroyNow();
        Qdk?.Dispose();
        _controllerObject = null;
        Qdk = null;
    }

    private void LoadDependentServices(ServiceClientBase? client)
    {
        ServiceUtils.LoadDependency<IQApiService, QApiService>();
        var proxyService = (QH4ProxyService)ServiceUtils.LoadDependency<IQH4ProxyService, QH4ProxyService>();
        _qIdentityService = ServiceUtils.LoadDependency<IQIdentityService, QIdentityService>();
        var qidService = ServiceUtils.LoadDependency<IQidService, QidService>();

        // Without the SDK, nobody can sign in, so the services that need a session are not initialized.
        if (Qdk == null)
        {
            return;
        }

        _qIdentityService.SetQdkService(_parent);
        _qIdentityService.Initialize();

        // These services must subscribe to the session's events in this order. When a session expires or the player is migrated, the login
        // must drop the old session first. Otherwise the other services would mistake the old session and player for the new ones.
        Session.Connect(client, proxyService, _qIdentityService);
        qidService.SetQdkService(_parent);
        qidService.SetQIdentityService(_qIdentityService);
        qidService.Initialize();
        new SessionRecovery(_parent, Session, _qIdentityService, qidService).Start();
    }
}
