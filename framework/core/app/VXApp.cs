using System.Globalization;
using Nexo;
using Vrelworks.Framework.Core.Caching;
using Vrelworks.Framework.Core.Exceptions;
using Vrelworks.Framework.Core.Infra;
using Vrelworks.Framework.Core.PlatformUtils.AppLifeCycle;
using Vrelworks.Framework.Core.PlatformUtils.Threading;
using Vrelworks.Framework.Core.Scene;
using Vrelworks.Framework.Logging;
using Settings = Vrelworks.Framework.Core.Context.Context;

namespace Vrelworks.Framework.Core.App;

/// <summary>
/// Starts the studio's framework once per process. Applies the settings and the culture, prepares the caches, and then starts the services
/// in four tiers. Must be used on the main thread.
/// </summary>
/// <remarks>
/// Before the second and the fourth tier, startup waits for signals from services. These waits have timeouts. Only a dialog can keep
/// startup waiting indefinitely.
/// </remarks>
public static partial class VXApp
{
    private static readonly Logger Logger = Logger.Factory.Create(typeof(VXApp));
    private static bool _ctxInitialized;
    private static VXAppConfig? _appConfig;

    static VXApp() => StaticState.OnReset(Reset);

    /// <summary>Raised when all services are running. If a listener throws, <see cref="Retry"/> raises the event again.</summary>
    public static event EventHandler? OnInitCompleted;

    /// <summary>Raised with the reason if startup cannot continue. <see cref="Retry"/> repeats the failed step.</summary>
    public static event Action<string>? OnInitFailed;

    public static bool Initialized { get; private set; }

    public static string? AppId => GetCoreAppSetting("KEY__VX_APP_ID", CoreAppConsts.Context.KeyVXAppId) as string;

    public static Mode RunMode => GetCoreAppSetting("KEY__APP_RUN_MODE", CoreAppConsts.Context.KeyAppRunMode) as Mode? ?? Mode.Debug;

    public static void Init(VXAppConfig appConfig)
    {
        if (Initialized)
        {
            Logger.Debug("Vrelworks Core App already initialized, skipping init this request!!!");
            return;
        }

        Logger.Debug("Starting initialization Vrelworks Core App =================================================");
        _appConfig = appConfig;

        // The publisher's logger writes to the console only if it is first used on the main thread.
        _ = Quenza.Core.QLogger.Config.Current;
        InitializeContext(appConfig);
        UpdateThreadCultureInfo(appConfig.ForceCultureThreadInfo);
        AppLifeCycleManager.Initialize();
        StartStartupTimer();
        InitializeCache();
        Logger.Info("Starting VXErrorRepository...");
        VXErrorRepository.Start();
        ValidateAppSettings(appConfig);
        CreateCoreAppContext(appConfig);
        _ctxInitialized = CheckContextsInitialized();
        StartThreadDispatcher();
        Logger.Info($"Starting core frameworks... [{_ctxInitialized}]");
        LoadCoreTier1Services();
    }

    public static bool IsFirstInstallSession() => _krvnCoreAttributionService?.IsFirstInstallSession ?? false;

    public static long GetFirstInstallTimestamp() => _krvnCoreAttributionService?.GetFirstInstallTimestamp() ?? -1;

    private static object? GetCoreAppSetting(string constantName, string key)
    {
        if (!_ctxInitialized)
        {
            throw VXExceptionHelper.CreateException(
                VXCoreErrors.ServiceParametersAreNotSetInContext, typeof(VXApp), ["CoreAppConsts.Context." + constantName]);
        }

        return Settings.GetInstance().GetData(CoreAppConsts.Context.Name, key);
    }

    private static void InitializeContext(VXAppConfig appConfig)
    {
        if (appConfig.ContextInitializer == null)
        {
            Logger.Debug("ContextInitializer is not provided in VXAppConfig.");
            return;
        }

        try
        {
            Logger.Debug("ContextInitializer is provided in VXAppConfig. Trying to initialize...");
            appConfig.ContextInitializer.Initialize();
            Logger.Debug("ContextInitializer execution is success.");
        }
        catch (Exception e)
        {
            Logger.Error("ContextInitializer initializing has been failed with an exception: " + e.Message, e);
        }
    }

    /// <summary>Sets the culture of the current thread and the default culture of new threads.</summary>
    /// <param name="cultureName">The name of the culture, or "invariant", or null to keep the system's culture.</param>
    private static void UpdateThreadCultureInfo(string? cultureName)
    {
        if (cultureName == null)
        {
            return;
        }

        Logger.Debug("Current Culture = {0}", CultureInfo.CurrentCulture);
        var isInvariant = cultureName.Equals("invariant", StringComparison.OrdinalIgnoreCase);
        if (isInvariant)
        {
            Logger.Debug("Culture info overwriting for current thread to Invariant");
        }
        else
        {
            Logger.Debug("Culture info overwriting for current thread: {0}", cultureName);
        }

        var culture = isInvariant ? CultureInfo.InvariantCulture : CultureInfo.GetCultureInfo(cultureName, predefinedOnly: true);
        CultureInfo.DefaultThreadCurrentCulture = culture;
        CultureInfo.DefaultThreadCurrentUICulture = culture;
        CultureInfo.CurrentCulture = culture;
        CultureInfo.CurrentUICulture = culture;
        Logger.Debug("Current Culture After Modification = {0}", CultureInfo.CurrentCulture.DisplayName);
    }

    private static void InitializeCache()
    {
        try
        {
            Cache.Initialize();
            SceneAttachment.AttachCoroutine(Cache.RunGarbageCollectorInCoroutine(force: false));
        }
        catch (Exception e)
        {
            Logger.Error("Caching mechanism threw an exception: " + e.Message, e);
        }
    }

    private static void ValidateAppSettings(VXAppConfig appConfig)
    {
        if (!appConfig.Validate())
        {
            throw VXExceptionHelper.CreateException(VXCoreErrors.SdkNotConfiguredProperlyToRun, typeof(VXApp), [typeof(VXApp).FullName]);
        }
    }

    private static void CreateCoreAppContext(VXAppConfig appConfig)
    {
        Logger.Info("Creating CoreApp context.");
        CoreAppContextInitializer.Run(appConfig);
    }

    private static bool CheckContextsInitialized() =>
        Settings.GetInstance().HasContext(CoreAppConsts.Context.Name) && Settings.GetInstance().HasContext("AnalyticsService");

    private static void StartThreadDispatcher()
    {
        try
        {
            // The first access creates the dispatcher.
            _ = ThreadDispatcher.GlobalInstance;
        }
        catch (Exception e)
        {
            Logger.Error("ThreadDispatcher could NOT initialized due to an exception.", e);
        }
    }
}
