using System.Diagnostics.CodeAnalysis;
using Nexo;

namespace Quenza.Ads;

/// <summary>
/// The entry point of the ad engine. Starts a session, raises its events, and manages the ads of all slots. Must be used on the main
/// thread.
/// </summary>
/// <remarks>Add a single instance to a scene object.</remarks>
public sealed partial class QADEManager : Component, IDisposable
{
    private const string Tag = "QADEManager";

    private static QADEManager? _instance;

    private QadeContext qadeContext = null!;
    private AdClientConfigOptions adClientConfigOptions = null!;
    private AdsRunnerBase? adsRunner;
    private bool disposed;

    static QADEManager() => StaticState.OnReset(static () =>
    {
        _instance = null;
        _isAdaptiveBannersEnabled = null;
        TestMode = false;
        IsInitializationFlowExperimentationEnabled = false;
        IsInitializationFlowForceAnonymousAuthProvider = false;

        RewardedAds = null;
        InterstitialAds = null;
        PrestitialAds = null;
        CustomContentLoaders = null;
        BannerAds.Clear();
        DAPs.Clear();
    });

    public static QADEManager? Instance
    {
        get
        {
            if (TestMode && !_instance.Exists())
            {
                // The manager may be part of the scene without having been created yet.
                _instance = Scene.FindAll<QADEManager>().FirstOrDefault();
                _instance?.Initialize();
            }

            return _instance.Exists() ? _instance : null;
        }
    }

    /// <summary>Whether the next session requests the configuration from the ad servers before starting the plug-in.</summary>
    public static bool IsInitializationFlowExperimentationEnabled { get; set; }

    /// <summary>
    /// Whether the next session signs in anonymously. Only used together with <see cref="IsInitializationFlowExperimentationEnabled"/>.
    /// </summary>
    public static bool IsInitializationFlowForceAnonymousAuthProvider { get; set; }

    /// <summary>Raised when a session has started or failed to start. The arguments include a message for logs.</summary>
    public AdEvent<SDK, string?> OnSDKInitialized { get; } = new();

    /// <summary>
    /// Raised when consent has changed. The argument contains the decision for each ad network, or is null if the decisions are unknown.
    /// </summary>
    public AdEvent<ConsentManagementStatus?> OnConsentChanged { get; } = new();

    public AdEvent<ulong> OnRequestIDFATrackingAuthorizationCompletion { get; } = new();

    /// <summary>
    /// Never raised by the ad engine, which reports impressions through <see cref="OnDidTrackImpressionData"/>. Other code can raise it.
    /// </summary>
    public AdEvent<string, string> OnDidTrackImpression { get; } = new();

    public AdEvent<AdImpressionData> OnDidTrackImpressionData { get; } = new();

    public AdEvent<TrackContext> OnMakeTrackCall { get; } = new();

    public AdEvent<string> OnInvalidToken { get; } = new();

    /// <summary>
    /// Raised when the session has switched to a new player. The second argument specifies whether the consent platform is running.
    /// </summary>
    public AdEvent<UserContext, bool> OnSetPlayerIdCompleted { get; } = new();

    /// <summary>Whether the last attempt to start a session succeeded.</summary>
    public bool IsInitialized { get; private set; }

    public SDK? Mediator { get; private set; }

    public string? AppID { get; private set; }

    public InitializationConfiguration? InitializationConfiguration { get; set; }

    internal QadeContext Context => qadeContext;

    private static bool TestMode { get; set; }

    /// <summary>Sets whether <see cref="Instance"/> searches the scene for a manager if none has been created yet.</summary>
    public static void SetTestMode(bool isOn) => TestMode = isOn;

    public static string GetSDKVersion() => QADEConstants.SdkVersion;

    public void Initialize()
    {
        qadeContext = new QadeContext();
        adClientConfigOptions = new AdClientConfigOptions();
    }

    /// <summary>Ends the session, but does not stop the plug-in. Another session can be started.</summary>
    /// <remarks>Banners and dynamic ad placements can be used in the next session. All other ads must be created again.</remarks>
    public void Dispose()
    {
        AdLogger.Info("QADEManager::Dispose()");

        // The in-game module can exist even if no session is running.
        _quenzaInGameManager?.Dispose();
        if (disposed)
        {
            return;
        }

        OnSDKInitialized.RemoveAllListeners();
        OnConsentChanged.RemoveAllListeners();
        OnSetPlayerIdCompleted.RemoveAllListeners();
        OnRequestIDFATrackingAuthorizationCompletion.RemoveAllListeners();
        UnsubscribeFromRunner();
        adsRunner?.Dispose();
        adsRunner = null;
        Credit.CreditAvailable -= CreditAvailable;
        disposed = true;
    }

    protected override void OnCreated()
    {
        if (_instance.Exists() && _instance != this)
        {
            Object.Destroy();
            AdLogger.Warning("Another instance of QADEManager already exists. Destroying this object");
            return;
        }

        Initialize();
        _instance = this;
        Object.KeepAcrossScenes();
    }

    private static bool IsNullOrEmptyAdSlot([NotNullWhen(false)] string? adSlot, string warning)
    {
        if (string.IsNullOrEmpty(adSlot))
        {
            AdLogger.Warning(warning);
            return true;
        }

        return false;
    }

    private static void LogMissingSurface(string? surfaceName, string method)
    {
        if (string.IsNullOrEmpty(surfaceName))
        {
            AdLogger.Info($"QADE: method={method} msg=Empty surfaceName passed. You should be passing a non-empty surfaceName.");
        }
    }

    /// <summary>
    /// Returns the ad of a slot, creating it if necessary. Returns null if the slot is missing or no session has started yet.
    /// </summary>
    private static TAd? GetOrCreateAd<TAd>(AdRegistry<TAd>? registry, string? adSlot, string warning)
        where TAd : class, IDisposable
    {
        if (IsNullOrEmptyAdSlot(adSlot, warning) || !CheckSessionStarted())
        {
            return null;
        }

        registry!.CreateIfMissing(adSlot);
        return registry.Find(adSlot);
    }

    /// <summary>Returns whether a session has been started, and logs a warning if not.</summary>
    private static bool CheckSessionStarted()
    {
        // The ad registries are created when the first session starts.
        if (RewardedAds != null)
        {
            return true;
        }

        AdLogger.Warning("QADEManager: ads cannot be created before a session has started.");
        return false;
    }
}
