/*
 * Forwards purchases and selected events to the attribution SDK and controls when that SDK starts.
 * Start reads the settings and creates a scene object with an AppsFlyerSceneComponent, which
 * raises OnInitialize in its first frame and so runs StartSdk. StartSdk initializes the SDK at
 * once but starts it only after AppsflyerCompliance has resolved. OnServiceReady separately queues
 * the task that reports the attribution ID. While SunsetActivation.IsPhase2 is true, Start stops
 * after reading the settings, and both TrackEvent and CreateServerRevenueEvent return without an
 * event.
 */
using System.Globalization;
using Nexo;
using Outside;
using Vrelworks.Framework.Core.PlatformUtils.FrameControlledTask;
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Services.Compliance;
using Vrelworks.Framework.Services.User;
using Settings = Vrelworks.Framework.Core.Context.Context;

namespace Vrelworks.Framework.Services.Analytics;

/// <summary>
/// Sends purchases and selected events to the attribution provider, and shares the provider's attribution data with the other adapters.
/// </summary>
public class AppsFlyerAdapter : AbstractAnalyticsAdapter
{
    public const string ImplementationId = "AppsFlyer";
    private const string AttributionIdField = "afid";
    private const string SceneObjectName = "AppsFlyerSceneComponent";

    /// <summary>The date on which the studio started to use this attribution provider.</summary>
    public static readonly DateTime EffectivenessDate = new(2021, 8, 1, 0, 0, 0, DateTimeKind.Utc);

    private string? _devKey;
    private string? _appId;
    /// <summary>
    /// TrackEvent uses the keys as its list of allowed event names and does not look at the values.
    /// Null means that no custom event is forwarded.
    /// </summary>
    private IDictionary<string, string>? _customEventTokenMap;
    private bool? _skipiOSNotificationRegistration = false;
    /// <summary>
    /// Not null once Start has created the scene object, which is how a later Start knows that it
    /// must call StartSdk itself.
    /// </summary>
    private SceneObject? _sceneObject;
    private AppsFlyerSceneComponent? _appsFlyerSceneComponent;

    /// <summary>
    /// The empty accessors accept subscribers and drop them, because this adapter raises no session
    /// events. The next two events do the same.
    /// </summary>
    public override event Action? OnSessionEnding
    {
        add { }
        remove { }
    }

    public override event Action? OnSessionEnded
    {
        add { }
        remove { }
    }

    public override event Action? OnSessionCreated
    {
        add { }
        remove { }
    }

    /// <summary>
    /// Looked up on each read, so callers get the ID that is current at that moment, or null while
    /// no user service is registered.
    /// </summary>
    internal static string? PlayerId =>
        ServiceLocator.Instance.HasService<IUserService>() ? ServiceLocator.Instance.GetService<IUserService>().GetUserId() : null;

    public override void Start()
    {
        _isReady = ReadSettings();
        if (!_isReady)
        {
            return;
        }

        if (SunsetActivation.IsPhase2)
        {
            _logger.Warn("Appsflyer cannot send any data while Sunset Phase 2 in-place.");
            return;
        }

        _logger.Debug("STARTING APPSFLYER ADAPTER!");
        VAnalytics.SetAttributionIdField(AttributionIdField);
        if (_sceneObject != null)
        {
            // The adapter has already been started once, so its scene component exists.
            StartSdk();
            return;
        }

        _sceneObject = SceneObject.Create(SceneObjectName);
        _sceneObject.KeepAcrossScenes();
        // OnInitialize and the adapter reference are static, so both can be set before the
        // component exists. They must be, because the component raises the event only once and its
        // callbacks need the adapter.
        AppsFlyerSceneComponent.OnInitialize += StartSdk;
        AppsFlyerSceneComponent.SetAdapter(this);
        _appsFlyerSceneComponent = _sceneObject.Add<AppsFlyerSceneComponent>();
    }

    public override void OnServiceReady() =>
        FrameControlledTaskManager.GlobalInstance.Push(new SendAppsFlyerAttributionIdToKorvaneTask(this), nameof(OnServiceReady));

    public override void TrackEvent(string eventName, IDictionary<string, string?>? eventData)
    {
        if (SunsetActivation.IsPhase2)
        {
            return;
        }

        if (_customEventTokenMap == null)
        {
            _logger.Debug("CustomEventTokenMap is not defined for this adapter.");
            return;
        }

        // For example, if the map holds only "level_up", then "level_up" is sent, even with null
        // data, and "level_down" is only logged.
        if (!_customEventTokenMap.ContainsKey(eventName))
        {
            _logger.Debug("Event '{0}' is not defined for this adapter.", eventName);
            return;
        }

        PlatformServices.Attribution.SendEvent(eventName, eventData?.AsReadOnly());
    }

    public override void TrackRevenue(int amount, IDictionary<string, string?>? parameters, SKUGemMapping? mapping)
    {
        if (CreateServerRevenueEvent(amount, parameters, mapping) is VXAppsFlyerEvent purchase)
        {
            PlatformServices.Attribution.SendEvent(purchase.EventName, purchase.EventValues);
        }
    }

    /// <summary>
    /// Builds the event without sending it; TrackRevenue does the sending and skips a null result.
    /// The amount is in hundredths of the currency unit: 1999 becomes "19.99" and 5 becomes "0.05".
    /// </summary>
    public override object? CreateServerRevenueEvent(int amount, IDictionary<string, string?>? parameters, SKUGemMapping? mapping)
    {
        if (SunsetActivation.IsPhase2)
        {
            return null;
        }

        // The decimal type keeps the fraction; with an int, 1999 / 100 would give 19.
        const decimal CentsPerUnit = 100;
        var revenue = amount / CentsPerUnit;
        return new VXAppsFlyerEvent("af_purchase", new OrderedDictionary<string, string?>
        {
            ["af_currency"] = GetIsoCurrencyCode(parameters),
            ["af_revenue"] = revenue.ToString("0.00", CultureInfo.InvariantCulture),
            ["af_quantity"] = "1",
        });
    }

    public override void AddConfigFromContext(string key, Func<string?> data)
    {
    }

    public override void RemoveConfigFromContext(string key)
    {
    }

    public override string GetImplementationId() => ImplementationId;

    public override void DestroyAnalyticsData()
    {
    }

    public override bool IsFullyiOS14Compliant() => true;

    /// <summary>
    /// Ignores isEnabled, so passing false does not stop the SDK; the player's choices reach it
    /// through AppsflyerCompliance instead.
    /// </summary>
    public override void Enable(bool isEnabled) =>
        _logger.Debug("AppsFlyer is fully iOS 14 compliant. So no need for enabling or disabling.");

    private bool ReadSettings()
    {
        if (!Settings.GetInstance().HasContext(AnalyticsServiceConsts.Context.Name))
        {
            _logger.Fatal("The context 'AnalyticsService' is not defined. AppsFlyerAdapter will not be initialized.");
            return false;
        }

        // The chain stops at the first setting that fails, which leaves the later fields unchanged
        // and makes Start give up.
        return SetConfigFromContext(ref _devKey, AppsFlyerAdapterConsts.Context.KeyDevKey, ConfigOptions.Required)
            && SetConfigFromContext(ref _appId, AppsFlyerAdapterConsts.Context.KeyAppId, ConfigOptions.Nullable)
            && SetConfigFromContext(ref _customEventTokenMap, AppsFlyerAdapterConsts.Context.KeyCustomEventTokenMap, ConfigOptions.Nullable)
            && SetConfigBoolFromContext(
                ref _skipiOSNotificationRegistration, AppsFlyerAdapterConsts.Context.KeySkipiOSNotificationRegistration, ConfigOptions.Nullable);
    }

    /// <summary>Starts the attribution provider's SDK. No data is sent before the player's consents are known.</summary>
    private void StartSdk()
    {
        try
        {
            _logger.Debug("Appsflyer will start once compliance resolves");
            PlatformServices.Attribution.Initialize(_devKey!, _appId, _appsFlyerSceneComponent!);
            PlatformServices.Attribution.SetCustomerUserId(PlayerId);
            var compliance = new AppsflyerCompliance();
            // Registered before compliance.Initialize, so that a chain that resolves during that
            // call still starts the SDK. An exception in a callback that runs later is outside
            // this try block.
            compliance.WhenResolved(() =>
            {
                PlatformServices.Attribution.Start();

                // The player's ID may have changed in the meantime.
                PlatformServices.Attribution.SetCustomerUserId(PlayerId);
                _logger.Debug("Starting the Appsflyer SDK has completed... ");
            });
            compliance.Initialize();
        }
        catch (Exception e)
        {
            _logger.Error("AppsFlyer couldn't be initialized due to an exception.", e);
        }
    }
}

/// <summary>
/// The strings, not the constant names, are looked up in the context, so changing one breaks games
/// that set it.
/// </summary>
public static class AppsFlyerAdapterConsts
{
    public static class Context
    {
        public const string KeyDevKey = "AppsFlyerDevKey";
        public const string KeyAppId = "AppsFlyerAppId";
        public const string KeyCustomEventTokenMap = "AppsFlyerCustomEventTokenMap";
        public const string KeySkipiOSNotificationRegistration = "SkipiOSNotificationRegistration";

        // Games set these keys, but only other platforms read them.
        public const string KeySetupPushNotificationForiOS = "SetupPushNotificationForiOS";
        public const string KeyDeepLinkingDomainPrefix = "AppsFlyerDeepLinkingDomainPrefix";
        public const string KeyAddDeepLinkingUrlSchemes = "AppsFlyerAddDeepLinkingUrlSchemes";
        public const string KeySetupiOSAdvertisingAttributionReportEndpoint = "KeyAppsFlyerSetupiOSAdvertisingAttributionReportEndpoint";
        public const string KeyAndroidDisablePreInstall = "KeyAppsFlyerAndroidDisablePreInstall";
    }
}

/// <summary>An event in the format of the attribution provider.</summary>
public sealed record VXAppsFlyerEvent(string EventName, IReadOnlyDictionary<string, string?> EventValues);
