using Nexo;
using Vrelworks.Framework.Core.App;
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Services.ABTest;
using Vrelworks.Framework.Services.Advertising;
using Vrelworks.Framework.Services.AudioService;
using Vrelworks.Framework.Services.Facebook;
using Vrelworks.Framework.Services.IAP;
using Vrelworks.Framework.Services.Notification;

namespace Vrelworks.Orchado;

/// <summary>Starts the framework, and the game's own services over it.</summary>
public static partial class GameServices
{
    private const string AppId = "orchadoa";
    private static Action? callback;

    static GameServices() => ProcessState.OnReset(static () => callback = null);

    /// <param name="callback">Runs once, when every service can be used.</param>
    public static void Initialize(Action callback)
    {
        GameServices.callback = callback;
        VXApp.OnInitCompleted += InitVXAppCallback;
        VXApp.Init(new VXAppConfig(
            AppId,
            OnABRegisterSuccess,
            OnABRegisterFail,
            onDeleteDataFromDeviceCallback: DeleteDataFromDevice,
            forceCultureThreadInfo: "invariant",
            contextInitializer: new ContextInitializer()));
    }

    /// <summary>Erases everything that this device knows of the player. The running farm is not saved any more.</summary>
    public static void DeleteDataFromDevice()
    {
        SavedGame.Close();
        GetAnalytics().DestroyAnalyticsData();
        GetDB().DeleteAll();
        Preferences.DeleteAll();
        Preferences.Save();
    }

    private static void InitVXAppCallback(object? sender, EventArgs args)
    {
        VXApp.OnInitCompleted -= InitVXAppCallback;
        LoadSocialNetwork();
        LoadGameServices();
        GetNotificationProvider().Init();
        GetNotificationProvider().RegisterNotificationService();
        callback?.Invoke();
        callback = null;
    }

    private static void LoadSocialNetwork()
    {
        ServiceLocator.Instance.LoadServices(new() { [typeof(IFacebookService)] = new FacebookService(null, null, false) });
        Get<IFacebookService>().Initialize();
    }

    private static void LoadGameServices() => ServiceLocator.Instance.LoadServices(new()
    {
        [typeof(IMusicAudio)] = new AudioProvider(),
        [typeof(IAdvertisingService)] = new AdvertisingService(),
        [typeof(AlarmProvider)] = new AlarmProvider(),
        [typeof(OrderProvider)] = new OrderProvider(),
        [typeof(AdManager)] = new AdManager(),
        [typeof(IStoreService)] = new StoreService(),
        [typeof(IPurchaseHandlerService)] = new PurchaseHandlerService(),
        [typeof(IStore)] = new IAPStoreServiceAdapter(new StoreConfig()),
        [typeof(StoreManager)] = new StoreManager(),
        [typeof(INotificationService)] = new NotificationService(),
        [typeof(INotification)] = new NotificationProvider(),
        [typeof(OfferProvider)] = new OfferProvider(),
        [typeof(DailyChallengeProvider)] = new DailyChallengeProvider(),
    });

    private static void OnABRegisterSuccess(object? sender, ABTestEventArgs args) => EngineConsole.Log("AB register success");

    private static void OnABRegisterFail(object? sender, ABTestErrorArgs args) => EngineConsole.Log("AB register fails");
}
