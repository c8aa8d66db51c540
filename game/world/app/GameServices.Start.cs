/*
 * Starts the game's services in two stages. Initialize stores the caller's callback and starts the
 * framework; when VXApp reports completion, InitVXAppCallback loads the game's own services and
 * invokes the callback, which lets Main start the farm. Both stages run through
 * VXApp.RunStartupStep, each with its own error message. Advertising is left out of this sequence
 * and is started later through StartAdvertising. The framework also receives DeleteDataFromDevice,
 * to call when the player's data must be removed.
 */
using Nexo;
using Outside;
using Outside.Crashes;
using Vrelworks.Framework.Core.App;
using Vrelworks.Framework.Core.Services.Utils;
using Vrelworks.Framework.Services.ABTest;
using Vrelworks.Framework.Services.Advertising;
using Vrelworks.Framework.Services.AudioService;
using Vrelworks.Framework.Services.Facebook;
using Vrelworks.Framework.Services.IAP;
using Vrelworks.Framework.Services.Notification;
using Vrelworks.Framework.Services.Qdk;

namespace Vrelworks.Orchado;

/// <content>Starts the framework and then the game's own services.</content>
public static partial class GameServices
{
    /// <summary>
    /// Bridges the two stages: set by Initialize, and cleared once it has been invoked.
    /// </summary>
    private static Action? _onServicesReady;

    static GameServices() => StaticState.OnReset(static () => _onServicesReady = null);

    /// <summary>Starts all services.</summary>
    /// <param name="onServicesReady">Called once, when all services are ready.</param>
    public static void Initialize(Action onServicesReady)
    {
        GameServices._onServicesReady = onServicesReady;
        // Subscribes before the framework starts, so that its completion cannot be missed, however
        // quickly it comes.
        VXApp.OnInitCompleted += InitVXAppCallback;
        VXApp.RunStartupStep("Some of the game's services could not be started.", StartFramework);
    }

    /// <summary>Deletes all data about the player from this device. After that, the current game can no longer be saved.</summary>
    public static void DeleteDataFromDevice()
    {
        DataDeletion.Start();
        // Must come before the deletions, because a pause or the end of the farm triggers a save
        // that would bring the deleted data back.
        SavedGame.DisableSaving();

        // The publisher's services write unsent events to disk when they are disposed, so dispose them before deleting the files.
        Get<IQdkService>().Qdk?.Dispose();
        (PlatformServices.CrashCollector as CrashReportFolder)?.Clear();
        GetAnalytics().DestroyAnalyticsData();
        GetDB().DeleteAll();
        PlayerFiles.Delete();
    }

    /// <summary>Starts the advertising service. If that fails, the game continues without advertisements.</summary>
    public static void StartAdvertising()
    {
        try
        {
            ServiceUtils.LoadMissingServices((typeof(IAdvertisingService), static () => new AdvertisingService()));
        }
        catch (Exception e)
        {
            // The exception stops here, so a failure is only logged and the caller carries on.
            EngineConsole.LogException(e);
        }
    }

    public static void OnSuccess()
    {
    }

    public static void OnFail() => EngineConsole.Log("AB Test >>>>>>>>>>>> Game starting from ab test on fail");

    public static void OnProgress()
    {
    }

    private static void InitVXAppCallback(object? sender, EventArgs args)
    {
        // Unsubscribes first, so that a repeated event cannot load the services or start the game
        // a second time.
        VXApp.OnInitCompleted -= InitVXAppCallback;
        VXApp.RunStartupStep("The game's own services could not be started.", static () =>
        {
            LoadServices();
            // Runs only if LoadServices has returned normally. If it throws, the callback is not
            // invoked and the game does not start.
            _onServicesReady?.Invoke();
            _onServicesReady = null;
        });
    }

    /// <summary>
    /// The A/B test handlers only log or do nothing. The second stage waits for
    /// VXApp.OnInitCompleted and not for any of them.
    /// </summary>
    private static void StartFramework() => VXApp.Init(new VXAppConfig(
        ContextInitializer.AppId,
        OnABRegisterSuccess,
        OnABRegisterFail,
        OnABExitTest,
        OnABTestBootFlowCompleted,
        onDeleteDataFromDeviceCallback: DeleteDataFromDevice,
        forceCultureThreadInfo: "invariant",
        contextInitializer: new ContextInitializer()));

    private static void LoadServices()
    {
        // Facebook is loaded and initialized on its own, before the other services are created.
        ServiceUtils.LoadMissingServices((typeof(IFacebookService), static () => new FacebookService(null, null, disableLimitedLogin: false)));
        Get<IFacebookService>().Initialize();
        // Each type on the left is the key under which the getters of GameServices ask for the
        // service. AudioProvider is therefore found as IMusicAudio, and PlayEffect also needs it
        // to implement IAudio.
        ServiceUtils.LoadMissingServices(
            (typeof(IMusicAudio), static () => new AudioProvider()),
            (typeof(AlarmProvider), static () => new AlarmProvider()),
            (typeof(OrderProvider), static () => new OrderProvider()),
            (typeof(AdManager), static () => new AdManager()),
            (typeof(IStoreService), static () => new StoreService()),
            (typeof(IPurchaseHandlerService), static () => new PurchaseHandlerService()),
            (typeof(IStore), static () => new IAPStoreServiceAdapter(new StoreConfig())),
            (typeof(StoreManager), static () => new StoreManager()),
            (typeof(INotificationService), static () => new NotificationService()),
            (typeof(INotification), static () => new NotificationProvider()),
            (typeof(OfferProvider), static () => new OfferProvider()),
            (typeof(DailyChallengeProvider), static () => new DailyChallengeProvider()));
        // The provider is set up last, when the notification service and all the other services in
        // the list have been loaded.
        GetNotificationProvider().Init();
        GetNotificationProvider().RegisterNotificationService();
    }

    private static void OnABRegisterSuccess(object? sender, ABTestEventArgs args) => EngineConsole.Log("AB register success");

    private static void OnABRegisterFail(object? sender, ABTestErrorArgs args) => EngineConsole.Log("AB register fails");

    private static void OnABExitTest(object? sender, ABTestEventArgs args)
    {
    }

    private static void OnABTestBootFlowCompleted(object? sender, EventArgs args)
    {
    }
}
