using System.Diagnostics.CodeAnalysis;
using Nexo;

namespace Quenza.Ads;

/// <summary>
/// The way to all of the ad engine: what a session needs to begin, its events, and the ads by their slots. There is one in the process;
/// whoever wants it puts it on a scene object. Main thread only.
/// </summary>
public sealed partial class QADEManager : Component, IDisposable
{
    private const string Tag = "QADEManager";

    private static QADEManager? _instance;

    private QadeContext qadeContext = null!;
    private AdClientConfigOptions adClientConfigOptions = null!;
    private AdsRunnerBase? adsRunner;
    private bool disposed;

    static QADEManager() => ProcessState.OnReset(static () =>
    {
        (_instance, _isAdaptiveBannersEnabled) = (null, null);
        (RewardedAds, InterstitialAds, PrestitialAds, CustomContentLoaders) = (null, null, null, null);
        (TestMode, IsInitializationFlowExperimentationEnabled, IsInitializationFlowForceAnonymousAuthProvider) = (false, false, false);
        BannerAds.Clear();
        DAPs.Clear();
    });

    public static QADEManager? Instance
    {
        get
        {
            if (TestMode && !_instance.Exists())
            {
                _instance = Scene.FindAll<QADEManager>().FirstOrDefault();
                _instance?.Initialize();
            }

            return _instance.Exists() ? _instance : null;
        }
    }

    /// <summary>Asks the servers for the configuration first, and starts the plug-in with it. Counts for the next start.</summary>
    public static bool IsInitializationFlowExperimentationEnabled { get; set; }

    /// <inheritdoc cref="IsInitializationFlowExperimentationEnabled"/>
    public static bool IsInitializationFlowForceAnonymousAuthProvider { get; set; }

    /// <summary>The end of a start, successful or not, with a text for logs.</summary>
    public AdEvent<SDK, string?> OnSDKInitialized { get; } = new();

    /// <summary>Told the consents by network, or none when nobody knows them.</summary>
    public AdEvent<ConsentManagementStatus?> OnConsentChanged { get; } = new();

    public AdEvent<ulong> OnRequestIDFATrackingAuthorizationCompletion { get; } = new();

    /// <summary>For hosts that report impressions as text in their own way: they raise it themselves.</summary>
    public AdEvent<string, string> OnDidTrackImpression { get; } = new();

    public AdEvent<AdImpressionData> OnDidTrackImpressionData { get; } = new();

    public AdEvent<TrackContext> OnMakeTrackCall { get; } = new();

    public AdEvent<string> OnInvalidToken { get; } = new();

    /// <summary>The session has taken over a new player; also told whether the consent platform runs.</summary>
    public AdEvent<UserContext, bool> OnSetPlayerIdCompleted { get; } = new();

    /// <summary>Whether the last start has succeeded.</summary>
    public bool IsInitialized { get; private set; }

    public SDK? Mediator { get; private set; }

    public string? AppID { get; private set; }

    public InitializationConfiguration? InitializationConfiguration { get; set; }

    internal QadeContext Context => qadeContext;

    private static bool TestMode { get; set; }

    /// <summary>Lets <see cref="Instance"/> look for a facade in the scene.</summary>
    public static void SetTestMode(bool isOn) => TestMode = isOn;

    public static string GetSDKVersion() => QADEConstants.SdkVersion;

    public void Initialize() => (qadeContext, adClientConfigOptions) = (new QadeContext(), new AdClientConfigOptions());

    /// <summary>Ends the session. The plug-in and the ads stay, and a new session can begin.</summary>
    public void Dispose()
    {
        AdLogger.Info("QADEManager::Dispose()");
        _quenzaInGameManager?.Dispose();
        if (disposed)
        {
            return;
        }

        OnSDKInitialized.RemoveAllListeners();
        OnConsentChanged.RemoveAllListeners();
        OnSetPlayerIdCompleted.RemoveAllListeners();
        OnRequestIDFATrackingAuthorizationCompletion.RemoveAllListeners();
        StopListening();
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

    private static void WantSurface(string? surfaceName, string method)
    {
        if (string.IsNullOrEmpty(surfaceName))
        {
            AdLogger.Info($"QADE: method={method} msg=Empty surfaceName passed. You should be passing a non-empty surfaceName.");
        }
    }

    /// <summary>The slot's ad, made if there is none. None without a slot, and before a session has begun.</summary>
    private static TAd? Create<TAd>(AdSlots<TAd>? ads, string? adSlot, string warning)
        where TAd : class, IDisposable
    {
        if (IsNullOrEmptyAdSlot(adSlot, warning) || !HasBegun())
        {
            return null;
        }

        ads!.Create(adSlot);
        return ads.Find(adSlot);
    }

    private static bool HasBegun()
    {
        if (RewardedAds == null)
        {
            AdLogger.Warning("QADEManager: there are no ads before a session has begun.");
        }

        return RewardedAds != null;
    }
}
