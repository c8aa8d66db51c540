using System.Diagnostics;
using Nexo;
using Quenza.Core.QLogger;
using Quenza.Core.Util;
using Vrelworks.Framework.Core.Exceptions;
using Vrelworks.Framework.Core.Infra;
using Vrelworks.Framework.Core.Services.Utils;
using Vrelworks.Framework.Core.Threading;
using Vrelworks.Framework.Services.Persistence;
using Vrelworks.Framework.Services.User;
using Environment = Vrelworks.Framework.Core.Infra.Environment;
using Logger = Vrelworks.Framework.Logging.Logger;
using Settings = Vrelworks.Framework.Core.Context.Context;

namespace Vrelworks.Framework.Services.Qdk;

/// <summary>Builds the publisher's services, runs their life-cycle and loads the studio's services that speak to them. Main thread only.</summary>
internal sealed partial class QdkServiceInternal(IQdkService parent)
{
    private readonly IQdkService _parent = parent ?? throw new ArgumentNullException(nameof(parent));
    private readonly TaskCompletionSource<bool> _qdkStartTaskCompletionSource = new();
    private readonly Logger _logger = Logger.Factory.Create<QdkServiceInternal>();
    private Settings? _context;
    private IQIdentityService? _qIdentityService;
    private IPersistencyService? _persistencyService;
    private IUserService? _userService;
    private string _quenzaAppId = "";
    private IQdkConfigurationCallback? _qdkConfigurationCallback;

    public Quenza.Core.Qdk? Qdk { get; private set; }

    public void SetContext(Settings context) => _context = context;

    public void SetPersistencyService(IPersistencyService? persistencyService) => _persistencyService = persistencyService;

    public void SetUserService(IUserService? userService) => _userService = userService;

    public void Initialize()
    {
        ReadConfigurationCallback();
        ConfigureLog();
        _quenzaAppId = VQH4ParamManager.GetQAppId(_context!) ?? throw VXExceptionHelper.CreateException(
            VXCoreErrors.ServiceParametersAreNotSetInContext, nameof(QdkServiceInternal), ["QuenzaAppId"]);
        var start = Stopwatch.GetTimestamp();
        try
        {
            Qdk = BuildContainer();
            StartLifecycle(Qdk);
            _qdkStartTaskCompletionSource.Task.ContinueOnMainThread(_logger, _ => _logger.Debug("Qdk Started"));
            _logger.Debug("Qdk initialized.");
            EngineConsole.Log($"The publisher's services are ready after {Stopwatch.GetElapsedTime(start).TotalMilliseconds:F1} ms.");
        }
        catch (Exception e)
        {
            // The player comes to the farm without the publisher, too.
            _logger.Error("The publisher's services could not be started.", e);
        }

        LoadSkeletonServices();
    }

    private static string[] LogLines() => ApplicationInfo.Environment == Environment.Production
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
        var loaded = Config.Load(LogLines());
        if (loaded.IsSuccessful)
        {
            Config.Current = loaded.Config;
        }
        else
        {
            _logger.Warn("Error loading configuration file: " + loaded.Error);
        }
    }

    private void StartLifecycle(Quenza.Core.Qdk qdk)
    {
        if (SceneObject.Find(QdkServiceConsts.ControllerName) != null)
        {
            _logger.Warn("QdkLifecycle has already initialized! Please contact with Infra team.");
            return;
        }

        var controller = SceneObject.Create(QdkServiceConsts.ControllerName).Add<QdkController>();
        qdk.Get<IApplicationLifecycleConsumer>().Started += OnQdkStarted;
        qdk.Get<IApplicationLifecycleProducer>().Start();
        controller.SetQdk(qdk);
    }

    private void OnQdkStarted() => _qdkStartTaskCompletionSource.TrySetResult(true);

    private void LoadSkeletonServices()
    {
        ServiceUtils.LoadDependency<IQApiService, QApiService>();
        ServiceUtils.LoadDependency<IQH4ProxyService, QH4ProxyService>();
        _qIdentityService = ServiceUtils.LoadDependency<IQIdentityService, QIdentityService>();
        ServiceUtils.LoadDependency<IQidService, QidService>();
    }
}
