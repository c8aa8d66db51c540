/*
 * Gives the game typed access to its services, so that callers need not know the service locator.
 * The getters go through Get, which asks ServiceLocator on each call and keeps no reference, so
 * they depend on the service having been registered before. LoadServices registers the game's own
 * services. GetGiftService differs, because it loads its service on demand.
 */
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Services.Advertising;
using Vrelworks.Framework.Services.Analytics;
using Vrelworks.Framework.Services.AudioService;
using Vrelworks.Framework.Services.Compliance;
using Vrelworks.Framework.Services.CRM;
using Vrelworks.Framework.Services.IAP;
using Vrelworks.Framework.Services.Notification;
using Vrelworks.Framework.Services.Persistence;
using Vrelworks.Framework.Services.User;
using ServiceUtils = Vrelworks.Framework.Core.Services.Utils.ServiceUtils;

namespace Vrelworks.Orchado;

/// <summary>Provides access to all game services.</summary>
public static partial class GameServices
{
    public static IPersistencyService GetDB() => Get<IPersistencyService>();

    public static IAnalyticsService GetAnalytics() => Get<IAnalyticsService>();

    public static IComplianceService GetGDPRClientService() => Get<IComplianceService>();

    public static IUserService GetUserService() => Get<IUserService>();

    public static IKRVNAttributionService GetKRVNAttributionService() => Get<IKRVNAttributionService>();

    public static IMusicAudio GetAudioService() => Get<IMusicAudio>();

    /// <summary>
    /// Registered by StartAdvertising and not by LoadServices. Main starts advertising only after
    /// the farm has been opened, and a failure there is merely logged, so the game can be running
    /// without this service.
    /// </summary>
    public static IAdvertisingService GetAdService() => Get<IAdvertisingService>();

    public static INotificationService GetNotificationService() => Get<INotificationService>();

    public static IStore GetStore() => Get<IStore>();

    public static IPurchaseHandlerService GetPurchaseHandlerService() => Get<IPurchaseHandlerService>();

    /// <summary>
    /// The game's own notification logic, as opposed to the framework's service from
    /// GetNotificationService. LoadServices initializes it.
    /// </summary>
    public static INotification GetNotificationProvider() => Get<INotification>();

    public static AlarmProvider GetAlarm() => Get<AlarmProvider>();

    public static OrderProvider GetOrders() => Get<OrderProvider>();

    public static AdManager GetAdManager() => Get<AdManager>();

    public static StoreManager GetStoreManager() => Get<StoreManager>();

    public static OfferProvider GetOffers() => Get<OfferProvider>();

    public static DailyChallengeProvider GetDailyChallenge() => Get<DailyChallengeProvider>();

    /// <summary>Returns the service for gifts and gift codes, and starts it on the first call.</summary>
    public static ICRMService GetGiftService() => ServiceUtils.LoadDependency<ICRMService, CRMService>();

    /// <summary>Plays a sound effect once, at normal volume and pitch.</summary>
    public static void PlayEffect(string effect) => ((IAudio)GetAudioService()).PlayEffect(effect, volume: 1, pitch: 1, isLoop: false);

    /// <summary>
    /// T must be the type used at registration, which is often an interface: IStore finds the
    /// IAPStoreServiceAdapter.
    /// </summary>
    private static T Get<T>() => ServiceLocator.Instance.GetService<T>();
}
