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

/// <summary>What this device offers to its programs. Put something else in its place before the program starts.</summary>
public static class PlatformServices
{
    static PlatformServices()
    {
        Reset();
        ProcessState.OnReset(Reset);
    }

    public static PhoneSettings Phone { get; private set; } = null!;

    /// <summary>Everything that is called by the name of a Java class.</summary>
    public static JavaBridge Java { get; private set; } = null!;

    public static AdvertisingId AdvertisingId { get; private set; } = null!;

    public static IAppSetId AppSetId { get; set; } = null!;

    public static TrackingQuestion TrackingQuestion { get; private set; } = null!;

    /// <summary>None on platforms like this one.</summary>
    public static IInstallAttribution? InstallAttribution { get; set; }

    public static IConsentPlatform ConsentPlatform { get; set; } = null!;

    public static IAttribution Attribution { get; set; } = null!;

    public static IFirebase Firebase { get; set; } = null!;

    public static IShop Shop { get; set; } = null!;

    /// <summary>Has to run before the shop opens.</summary>
    public static IOnlineServices OnlineServices { get; set; } = null!;

    public static ISocialNetwork SocialNetwork { get; set; } = null!;

    public static IAppleSignInPlatform AppleSignIn { get; set; } = null!;

    public static IMailbox Mailbox { get; set; } = null!;

    public static IBrowser Browser { get; set; } = null!;

    /// <summary>Adds a page inside the program, which takes the place of its frame.</summary>
    public static Func<Rectangle, IWebView> AddWebView { get; set; } = null!;

    /// <summary>What the ad plug-in of this device brings.</summary>
    public static SimulatedAds Ads { get; private set; } = null!;

    public static INotificationCentre Notifications { get; set; } = null!;

    public static ICrashCollector CrashCollector { get; set; } = null!;

    public static IPushService Push { get; set; } = null!;

    private static void Reset()
    {
        Phone = new PhoneSettings();
        Java = PhoneClasses.Create();
        AdvertisingId = new AdvertisingId();
        AppSetId = new DesktopAppSetId();
        TrackingQuestion = new TrackingQuestion();
        InstallAttribution = null;
        ConsentPlatform = new SimulatedConsentPlatform();
        Attribution = new SimulatedAttribution();
        Firebase = new SimulatedFirebase();
        Shop = new SimulatedShop();
        OnlineServices = new SimulatedOnlineServices();
        SocialNetwork = new SimulatedNetwork();
        AppleSignIn = new NoAppleSignIn();
        Mailbox = new SimulatedMailbox();
        Browser = new SimulatedBrowser();
        AddWebView = static frame => new SimulatedWebView(frame);
        Ads = new SimulatedAds();
        (Notifications as IDisposable)?.Dispose();
        Notifications = new DesktopNotificationCentre();
        CrashCollector = new CrashFolder();
        Push = new DesktopPushService();
    }
}
