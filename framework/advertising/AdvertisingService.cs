/*
 * Ties the game's advertising calls to an internal adapter that runs the ad engine. The
 * constructor creates the adapter, Awake reads the settings and builds one API object for each
 * kind of ad, and Start hands over the other services, initializes the adapter and subscribes to
 * its events. Destroy undoes this in turn. The calls must come in that order, because the adapter
 * needs its slots before it is initialized. Start and Destroy do nothing if the adapter finds the
 * settings invalid.
 */
using Vrelworks.Framework.Core.Infra;
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Services.Compliance;
using Vrelworks.Framework.Services.Qdk;
using Settings = Vrelworks.Framework.Core.Context.Context;

namespace Vrelworks.Framework.Services.Advertising;

/// <summary>
/// The game's advertising service. Shows advertisements in the slots declared in the settings, using the publisher's ad engine.
/// </summary>
public class AdvertisingService : AbstractService, IAdvertisingService
{
    /// <summary>
    /// This class never assigns the three services; being readonly, they can only be filled in from
    /// outside by reflection, which must happen before Start.
    /// </summary>
    [ServiceDependency(typeof(IQidService))]
    private readonly IQidService? _qidService = null;

    [ServiceDependency(typeof(IQdkService))]
    private readonly IQdkService? _qdkService = null;

    [ServiceDependency(typeof(IComplianceService))]
    private readonly IComplianceService? _complianceService = null;

    /// <summary>
    /// Exists from construction on, so events can be subscribed to and the state queried before
    /// Awake.
    /// </summary>
    private readonly IAdvertisingInternal _advertisingInternal;
    /// <summary>
    /// Null means not validated yet. After the first check the answer stays, so settings that are
    /// completed later have no effect on this instance.
    /// </summary>
    private bool? _internalAdapterValidationCache;

    /// <summary>
    /// The factory receives this service half built: IsTablet is already set, but Targeting and the
    /// API objects are still null.
    /// </summary>
    public AdvertisingService()
    {
        IsTablet = DeviceInfo.IsTablet();
        _advertisingInternal = InternalFactory.Create(this);
        Targeting = new TargetingApi(this, _advertisingInternal);
    }

    /// <summary>
    /// The three events keep no handlers here; subscribing and unsubscribing go straight to the
    /// adapter.
    /// </summary>
    public event EventHandler<SdkInitializedEventArgs>? OnSdkInitialized
    {
        add => _advertisingInternal.OnSdkInitialized += value;
        remove => _advertisingInternal.OnSdkInitialized -= value;
    }

    public event EventHandler<TrackCallEventArgs>? OnTrackCall
    {
        add => _advertisingInternal.OnTrackCall += value;
        remove => _advertisingInternal.OnTrackCall -= value;
    }

    public event EventHandler<TrackImpressionEventArgs>? OnTrackImpression
    {
        add => _advertisingInternal.OnTrackImpression += value;
        remove => _advertisingInternal.OnTrackImpression -= value;
    }

    /// <summary>
    /// Null until Awake has run, so callers must check it, and null again once Destroy has cleaned
    /// up.
    /// </summary>
    public IAdTypeApiBannerAd? BannerAd { get; private set; }

    public IAdTypeApiInterstitialAd? InterstitialAd { get; private set; }

    public IAdTypeApiPrestitialAd? PrestitialAd { get; private set; }

    public IAdTypeApiRewardedAd? RewardedAd { get; private set; }

    public ICustomContentApi? CustomContent { get; private set; }

    public ITargetingApi Targeting { get; }

    public bool IsInitialized => _advertisingInternal.IsInitialized;

    public bool HasReportedInitialization => _advertisingInternal.HasReportedInitialization;

    public bool IsDisabled => _advertisingInternal.IsDisabled;

    /// <summary>
    /// Holds the enum's default value until Awake has read the settings.
    /// </summary>
    public AdSlotPickBehavior PickBehavior { get; private set; }

    public bool IsTablet { get; }

    public bool IsAdhoc => false;

    /// <summary>
    /// Needs the advertising settings to be declared beforehand. It only prepares objects; the ad
    /// engine is not created until Start.
    /// </summary>
    public void Awake()
    {
        var settings = Settings.GetInstance();
        if (IsAdhoc)
        {
            AdTestContextInitializer.Initialize(settings);
        }

        // Checked before anything is read, so that a missing declaration stops here with a clear
        // message and not later as missing slots.
        if (!settings.HasContext(AdsConsts.Context.Name))
        {
            throw new InvalidOperationException("AdsContext context has not been declared before the initialization of this Service. Please fix this first.");
        }

        var context = AdsContext.Fetcher.Create(settings);
        // Settings that name no behavior get Ordered.
        PickBehavior = context.GetAdSlotPickBehavior() ?? AdSlotPickBehavior.Ordered;

        var slots = new AdSlotManager(context.GetAdSlots(), context.GetTestAdSlots());
        LogSlotCounts(slots.Repository, isTest: false);
        if (IsAdhoc)
        {
            LogSlotCounts(slots.TestRepository, isTest: true);
        }

        // The adapter and all API objects share this one slot manager, so they work with the same
        // slots.
        _advertisingInternal.SetAdSlotManager(slots);
        BannerAd = new AdTypeApiBannerAd(this, _advertisingInternal, slots);
        InterstitialAd = new AdTypeApiInterstitialAd(this, _advertisingInternal, slots);
        PrestitialAd = new AdTypeApiPrestitialAd(this, _advertisingInternal, slots);
        RewardedAd = new AdTypeApiRewardedAd(this, _advertisingInternal, slots);
        CustomContent = new CustomContentApi(this, _advertisingInternal, slots);
    }

    /// <summary>
    /// With invalid settings this returns without an exception and the engine is not initialized.
    /// That check comes first, so a missing QID service is then not reported either.
    /// </summary>
    public void Start()
    {
        if (!IsInternalAdapterValidated())
        {
            return;
        }

        // Only this service is required; the other two are handed over even if they are null.
        if (_qidService == null)
        {
            throw new InvalidOperationException("QIDService is not loaded before the AdvertisingService. Cannot continue.");
        }

        // The services are handed over before Initialize, because that call creates the engine and
        // the adapter must have them by then.
        _advertisingInternal.SetQidService(_qidService);
        _advertisingInternal.SetQdkService(_qdkService);
        _advertisingInternal.SetComplianceService(_complianceService);
        _advertisingInternal.Initialize();

        // Initialize creates the ad engine, which raises these events. The engine starts in a later frame, so no event is missed.
        _advertisingInternal.SubscribeBannerAdEvents();
        _advertisingInternal.SubscribePrestitialAdEvents();
        _advertisingInternal.SubscribeInterstitialAdEvents();
        _advertisingInternal.SubscribeRewardedAdEvents();
        _advertisingInternal.SubscribeCustomContentEvents();
    }

    /// <summary>
    /// Uses the same cached check as Start, so an adapter that was never initialized for lack of
    /// valid settings is not torn down either.
    /// </summary>
    public void Destroy()
    {
        if (!IsInternalAdapterValidated())
        {
            return;
        }

        // The handlers are removed while the adapter is still alive; Dispose has to come after
        // them.
        _advertisingInternal.UnsubscribeBannerAdEvents();
        _advertisingInternal.UnsubscribePrestitialAdEvents();
        _advertisingInternal.UnsubscribeInterstitialAdEvents();
        _advertisingInternal.UnsubscribeRewardedAdEvents();
        _advertisingInternal.UnsubscribeCustomContentEvents();
        _advertisingInternal.Dispose();

        // Dropping the references makes later callers see null, but code that has kept an API
        // object still holds it.
        BannerAd = null;
        InterstitialAd = null;
        PrestitialAd = null;
        RewardedAd = null;
    }

    public void Disable() => _advertisingInternal.Disable();

    public void Enable() => _advertisingInternal.Enable();

    /// <summary>
    /// Each call gives a new guard bound to this service, and the callback may be null.
    /// </summary>
    public IGuardInitialization CreateGuardInitializationZone(Action<bool>? onContinue) => new GuardInitialization(this, onContinue);

    /// <summary>Returns whether the settings contain all required app IDs and keys. The result is cached.</summary>
    internal bool IsInternalAdapterValidated() => _internalAdapterValidationCache ??= _advertisingInternal.Validate();

    /// <summary>
    /// Reports every kind of ad, including those without slots, and never stops the start. With two
    /// banner slots and nothing else, it writes one debug line with the count 2 and four warnings.
    /// </summary>
    private void LogSlotCounts(IAdSlotRepository slots, bool isTest)
    {
        foreach (var type in Enum.GetValues<AdType>())
        {
            var count = slots.GetCount(type);
            if (count > 0)
            {
                logger.Debug(
                    "'{0}' context has {1} AdSlot declared for AdType '{2}'. (TestMode={3})", AdsConsts.Context.Name, count, type, isTest);
            }
            else
            {
                logger.Warn("'{0}' context has no AdSlots for AdType '{1}'. (TestMode={2})", AdsConsts.Context.Name, type, isTest);
            }
        }
    }
}
