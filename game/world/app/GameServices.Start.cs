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

/// <summary>Starts the framework, and the game's own services over it.</summary>
public static partial class GameServices
{
    private static Action? callback;

    static GameServices() => ProcessState.OnReset(static () => callback = null);

    /// <param name="callback">Runs once, when every service can be used.</param>
    public static void Initialize(Action callback)
    {
        GameServices.callback = callback;
        VXApp.OnInitCompleted += InitVXAppCallback;
        VXApp.RunStartupStep("Some of the game's services could not be started.", static () => VXApp.Init(new VXAppConfig(
            ContextInitializer.AppId,
            OnABRegisterSuccess,
            OnABRegisterFail,
            OnABExitTest,
            OnABTestBootFlowCompleted,
            onDeleteDataFromDeviceCallback: DeleteDataFromDevice,
            forceCultureThreadInfo: "invariant",
            contextInitializer: new ContextInitializer())));
    }

    /// <summary>Erases everything that this device knows of the player. The running farm is not saved any more.</summary>
    public static void DeleteDataFromDevice()
    {
        DataDeletion.Start();
        SavedGame.Close();

        // The publisher's services write down what they have not sent, so they end first.
        Get<IQdkService>().Qdk?.Dispose();
        (PlatformServices.CrashCollector as CrashFolder)?.Clear();
        GetAnalytics().DestroyAnalyticsData();
        GetDB().DeleteAll();
        PlayerFiles.Delete();
    }

    /// <summary>Starts the advertisements. Whatever is wrong with them, the farm is played on without.</summary>
    public static void StartAdvertising()
    {
        try
        {
            ServiceUtils.LoadMissingServices((typeof(IAdvertisingService), static () => new AdvertisingService()));
        }
        catch (Exception e)
        {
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
        VXApp.OnInitCompleted -= InitVXAppCallback;
        VXApp.RunStartupStep("The game's own services could not be started.", static () =>
        {
            LoadServices();
            callback?.Invoke();
            callback = null;
        });
    }

    private static void LoadServices()
    {
        ServiceUtils.LoadMissingServices((typeof(IFacebookService), static () => new FacebookService(null, null, false)));
        Get<IFacebookService>().Initialize();
        ServiceUtils.LoadMissingServices(
            (typeof(IMusicAudio), static () => new AudioProvider()),
            (typeof(AlarmProvider), static () => new AlarmProvider { debugMode = true }),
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
