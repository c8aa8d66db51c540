/*
 * Collects the settings of the framework's services in one pass. Initialize creates a
 * ContextBuilder and opens a named section for each service, and the PutData calls chained to
 * BeginContext fill that section. Larger sections have their own Configure methods, which receive
 * the same builder. Advertising is the exception: it goes through its own builder on the shared
 * settings instance. Keys and tokens are read by name from Secrets while Initialize runs, whereas
 * the game index is handed over as a delegate that can be called later.
 */
using Nexo;
using Vrelworks.Framework.Core.Context;
using Vrelworks.Framework.Core.Infra;
using Vrelworks.Framework.Services.Advertising;
using Vrelworks.Framework.Services.Analytics;
using Vrelworks.Framework.Services.CrashReporter;
using Vrelworks.Framework.Services.CRM;
using Vrelworks.Framework.Services.Qdk;
using Vrelworks.Framework.Services.QWebStore;
using Vrelworks.Framework.Services.QuenzaPallix;
using Vrelworks.Framework.Services.Swiftmote;
using Settings = Vrelworks.Framework.Core.Context.Context;

namespace Vrelworks.Orchado;

/// <summary>Provides the framework with the game's settings, before any service starts.</summary>
public class ContextInitializer : IContextInitializer
{
    /// <summary>The game's ID in the studio's services.</summary>
    public const string AppId = "orchadoa";

    /// <summary>The host of the web store. Links may send the player's token only to this host.</summary>
    public const string WebStoreHost = "store.vrelworks.example";

    /// <summary>
    /// 24 × 60 × 60 seconds. ConfigureAttribution passes it as the time limit of the attribution
    /// window.
    /// </summary>
    private const int SecondsPerDay = 86400;

    /// <summary>Returns how many times the player has started the game or returned to it, as a string for analytics events.</summary>
    public static string getGameIndex() => $"{Preferences.GetInt("game_index")}";

    /// <summary>
    /// The section names and keys are a contract with the framework. Where they are string literals
    /// rather than constants, the compiler does not notice a misspelling, so copy them exactly.
    /// </summary>
    public void Initialize()
    {
        var builder = ContextBuilder.Create();
        ConfigureAttribution(builder);
        ConfigureAnalytics(builder);
        builder.BeginContext("ComplianceService").PutData("HashSecretCode", Secrets.Get("compliance-hash-secret"));

        // No service of this program reads this entry.
        builder.BeginContext("ctx/abservice").PutData("4.10.0", "4.4.0");

        // The options type belongs to the Bugsnag adapter that the section below selects by name.
        // Choosing another adapter means changing the name and the options together.
        var crashReporterOptions = new CrashReporterBugsnagAdapterOptions { ApiKey = Secrets.Get("crash-reporter-key") };
        builder.BeginContext(CrashReporterServiceConsts.Context.Name)
            .PutData(CrashReporterServiceConsts.Context.KeyAdapter, CrashReporterServiceConsts.AdapterNames.Bugsnag)
            .PutData(CrashReporterServiceConsts.Context.KeyAdapterOptions, crashReporterOptions);
        // These switches are worded as negatives, so false leaves the App Tracking Transparency,
        // CCPA and GDPR handling enabled.
        builder.BeginContext("KRVNCoreComplianceService")
            .PutData("disable-compliance-appleatt", false)
            .PutData("disable-compliance-ccpa", false)
            .PutData("disable-compliance-gdpr", false);
        builder.BeginContext(SwiftmoteServiceConsts.Context.Name)
            .PutData(SwiftmoteServiceConsts.Context.KeyQuenzaAppId, Secrets.Get("publisher-app-id"));
        // Takes the same publisher ID as the section above. The web store, gift and advertising
        // settings read it too, all under one secret name, so renaming that secret affects every
        // one of these places.
        builder.BeginContext("ctx/qh4").PutData("QuenzaAppId", Secrets.Get("publisher-app-id"));
        // The callback is an object created here, once per call of Initialize, and not a delegate.
        // The service holds the prompts from then on, before any sign-in takes place.
        builder.BeginContext(QIdentityServiceConsts.Context.Name)
            .PutData(QIdentityServiceConsts.Context.KeyVApiAppSecret, Secrets.Get("logins-secret"))
            .PutData(QIdentityServiceConsts.Context.KeyAuthenticationFlowCallback, new SignInPrompts());
        builder.BeginContext(QuenzaPallixAdapterConsts.Context.SigningName)
            .PutData(QuenzaPallixAdapterConsts.Context.KeySharedSecret, Secrets.Get("experiments-secret"))
            .PutData(QuenzaPallixAdapterConsts.Context.KeySeed, Secrets.Get("experiments-seed"));
        ConfigureGifts(builder);
        // The host list and the direct link are both derived from WebStoreHost, so changing that
        // constant changes both and they cannot drift apart.
        builder.BeginContext(QWebStoreServiceConsts.Context.Name)
            .PutData(QWebStoreServiceConsts.Context.KeyQuenzaAppId, Secrets.Get("publisher-app-id"))
            .PutData(QWebStoreServiceConsts.Context.KeyHosts, new[] { WebStoreHost })
            .PutData(QWebStoreServiceConsts.Context.KeyDirectAuthLink, $"https://{WebStoreHost}");
        // Takes no builder, because the advertising settings are written through the shared
        // settings instance instead.
        ConfigureAdvertising();
    }

    /// <summary>
    /// Each event has its own number from 0 to 5, and the nth purchase maps to n + 1, so the third
    /// purchase gives 4. The first key is known only at run time. The index syntax overwrites
    /// instead of throwing on a duplicate, so if that secret equalled the name of the first
    /// purchase event, the later entry would win and the event would map to 2.
    /// </summary>
    private static void ConfigureAttribution(ContextBuilder builder) => builder.BeginContext("ctx/core-attribution")
        .PutData("skan-attr-window-time-limit", SecondsPerDay)
        .PutData("skan-custom-event-map", new Dictionary<string, int>
        {
            [Secrets.Get("attribution-event-id")] = 0,
            [AttributionEventUtils.EventTutorialComplete] = 1,
            [AttributionEventUtils.EventFirstPurchase] = 2,
            [AttributionEventUtils.EventSecondPurchase] = 3,
            [AttributionEventUtils.EventThirdPurchase] = 4,
            [AttributionEventUtils.EventFourthPurchase] = 5,
        });

    /// <summary>
    /// Supplies settings for both Adjust and AppsFlyer, while AttributionImplementationId names
    /// AppsFlyer. The two token maps are keyed by the same event constants but cover different
    /// events: day 7, day 30 and the first purchase appear only in the Adjust map. PayloadExtras
    /// holds getGameIndex itself and not its result, so each call reads the current count from the
    /// preferences. Storing the string here would freeze it at the value it had during start-up.
    /// </summary>
    private static void ConfigureAnalytics(ContextBuilder builder) => builder.BeginContext("AnalyticsService")
        .PutData("BufferType", BufferType.AsyncThreadSqlite)
        .PutData("WorkerThreadFpsFrequency", 240)
        .PutData("BatchEventCountToSent", 30)

        // This value has no effect. The framework accepts only a float (30f) and ignores an integer, so its default of 3 seconds applies.
        .PutData("MaxBatchEventCooldownInSeconds", 3)
        .PutData("AttributionImplementationId", "AppsFlyer")
        .PutData("SkipiOSNotificationRegistration", false)
        .PutData("SetupPushNotificationForiOS", true)
        .PutData("KeyAppsFlyerSetupiOSAdvertisingAttributionReportEndpoint", true)
        .PutData("ApplicationId", AppId)
        .PutData("AdjustAppToken", Secrets.Get("adjust-app-token"))
        .PutData("AdjustAttributionEventToken", "")
        .PutData("AdjustRevenueEventToken", Secrets.Get("adjust-revenue-event-token"))
        .PutData("AdjustCustomEventTokenMap", new Dictionary<string, string>
        {
            [AttributionEventUtils.EventDay7] = Secrets.Get("adjust-day-7-token"),
            [AttributionEventUtils.EventDay30] = Secrets.Get("adjust-day-30-token"),
            [AttributionEventUtils.EventFirstPurchase] = Secrets.Get("adjust-first-purchase-token"),
            [AttributionEventUtils.EventTutorialComplete] = Secrets.Get("adjust-tutorial-complete-token"),
        })
        .PutData("AppsFlyerDevKey", Secrets.Get("appsflyer-dev-key"))
        .PutData("AppsFlyerAppId", null)
        .PutData("AppsFlyerCustomEventTokenMap", new Dictionary<string, string>
        {
            [AttributionEventUtils.EventTutorialComplete] = "Tutorial Completion",
        })
        .PutData("PayloadExtras", new Dictionary<string, Func<string>> { ["game_index"] = getGameIndex });

    private static void ConfigureGifts(ContextBuilder builder)
    {
        // One receiver handles both redeemed codes and gifts, so any state it keeps is shared
        // between the two.
        var giftReceiver = new GiftReceiver();
        // The key comes from the receiver itself, so the entry always matches the product type
        // that it reports. A receiver for another product type needs its own entry here.
        var codeReceivers = new Dictionary<string, ICRMServiceRedeemCode> { [giftReceiver.GetProductType()] = giftReceiver };
        builder.BeginContext(CRMServiceConsts.Context.Name)
            .PutData(CRMServiceConsts.Context.KeyRedeemCodeImplementations, codeReceivers)
            .PutData(CRMServiceConsts.Context.KeyRedeemGiftImplementation, giftReceiver)
            .PutData(CRMServiceConsts.Context.KeyQuenzaAppId, Secrets.Get("publisher-app-id"));
    }

    /// <summary>
    /// The calls take effect on the settings instance given to Create, and the result of the chain
    /// is discarded. Rewarded, banner and interstitial ads have one slot each. The last two types
    /// are listed with empty arrays, so a lookup by type finds zero slots instead of a missing key.
    /// </summary>
    private static void ConfigureAdvertising() => AdsContext.Builder.Create(Settings.GetInstance())
        .SetQADEAppId(Secrets.Get("publisher-app-id"))
        .SetAdmob(Secrets.Get("admob-app-id"))
        .SetAppLovin(Secrets.Get("applovin-sdk-key"))
        .AppendAdSlot(new Dictionary<AdType, AdSlotDefinition[]>
        {
            [AdType.RewardedAd] = ["MOB_GROWLOOP_RWD"],
            [AdType.BannerAd] = ["MOB_GROWLOOP_BAN"],
            [AdType.InterstitialAd] = ["MOB_GROWLOOP_I12"],
            [AdType.PrestitialAd] = [],
            [AdType.CustomContent] = [],
        });
}
