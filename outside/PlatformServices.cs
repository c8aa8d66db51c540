using Nexo;
using Outside.Advertising;
using Outside.Apple;
using Outside.Attribution;
using Outside.Consent;
using Outside.Crashes;
using Outside.Firebase;
using Outside.Identifiers;
using Outside.Mail;
using Outside.Notifications;
using Outside.Pages;
using Outside.Phone;
using Outside.Shop;
using Outside.Social;

namespace Outside;

/// <summary>
/// The services of the device and of third parties, such as the shop and the browser. By default, all of them are simulated.
/// </summary>
/// <remarks>Other implementations must be set before the game starts.</remarks>
public static class PlatformServices
{
    static PlatformServices()
    {
        Reset();
        StaticState.OnReset(Reset);
    }

    public static SimulatedPhone Phone { get; private set; } = null!;

    /// <summary>Gives access to the phone's Java classes by name.</summary>
    public static JavaBridge Java { get; private set; } = null!;

    public static AdvertisingId AdvertisingId { get; private set; } = null!;

    public static IAppSetId AppSetId { get; set; } = null!;

    public static TrackingPermission TrackingPermission { get; private set; } = null!;

    /// <summary>
    /// The platform's service that tells advertisers how valuable new players are, or null if there is none, as on desktops.
    /// </summary>
    public static IInstallAttribution? InstallAttribution { get; set; }

    public static IConsentPlatform ConsentPlatform { get; set; } = null!;

    public static IAttributionSdk Attribution { get; set; } = null!;

    public static IFirebase Firebase { get; set; } = null!;

    public static IShop Shop { get; set; } = null!;

    /// <summary>The online services of the shop. They must be started before the shop is opened.</summary>
    public static IOnlineServices OnlineServices { get; set; } = null!;

    public static ISocialNetwork SocialNetwork { get; set; } = null!;

    public static IAppleSignInPlatform AppleSignIn { get; set; } = null!;

    public static IMailbox Mailbox { get; set; } = null!;

    public static IBrowser Browser { get; set; } = null!;

    /// <summary>Creates a web view that covers the given rectangle of the game.</summary>
    public static Func<UiTransform, IWebView> CreateWebView { get; set; } = null!;

    /// <summary>The simulated advertisements of the device's ad plug-in.</summary>
    public static SimulatedAds Ads { get; private set; } = null!;

    public static INotificationCentre Notifications { get; set; } = null!;

    public static ICrashCollector CrashCollector { get; set; } = null!;

    public static IPushService Push { get; set; } = null!;

    private static void Reset()
    {
        Phone = new SimulatedPhone();
        Java = PhoneClasses.Create();
        AdvertisingId = new AdvertisingId();
        AppSetId = new DesktopAppSetId();
        TrackingPermission = new TrackingPermission();
        InstallAttribution = null;
        ConsentPlatform = new SimulatedConsentPlatform();
        Attribution = new SimulatedAttribution();
        Firebase = new SimulatedFirebase();
        Shop = new SimulatedShop();
        OnlineServices = new SimulatedOnlineServices();
        SocialNetwork = new SimulatedNetwork();
        AppleSignIn = new UnsupportedAppleSignIn();
        Mailbox = new SimulatedMailbox();
        Browser = new SimulatedBrowser();
        CreateWebView = static frame => new SimulatedWebView(frame);
        Ads = new SimulatedAds();
        (Notifications as IDisposable)?.Dispose();
        Notifications = new DesktopNotificationCentre();
        CrashCollector = new CrashReportFolder();
        Push = new DesktopPushService();
    }
}
