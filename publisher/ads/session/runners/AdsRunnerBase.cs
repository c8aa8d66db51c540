using Nexo;

namespace Quenza.Ads;

/// <summary>Starts the ad plug-in, handles its messages, and passes the configuration and the player's consent to the plug-in.</summary>
/// <remarks>The state of the session is static, because other classes use it as well.</remarks>
public abstract partial class AdsRunnerBase : IDisposable
{
    protected const string NexoSDKVersionKey = "client.nexoVersion";

    private static MediatorSdkInitializedContext _initializationResult;
    private Action<string>? OnAuthSessionFetchSuccess;
    private Action<string>? OnAuthSessionFetchFailed;

    static AdsRunnerBase() => StaticState.OnReset(static () =>
    {
        _initializationResult = default;
        CmpParameters = new ConsentManagementParameters();
        DefaultMediatorType = Mediator.applovin;
        NativeAuthToken = null;
        OnPlayerIdChangeAction = null;
        ApplyConsentAction = null;

        SessionStartSuccess = null;
        SessionStartFailure = null;
        InvalidToken = null;
        MediatorSdkInitializationFinished = null;
        MakeTrackCall = null;
        RequestIDFATrackingAuthorizationCompletion = null;
        DidTrackImpression = null;
        DidTrackImpressionData = null;
        ConsentChanged = null;
    });

    protected AdsRunnerBase() => NativeInterface.Initialize();

    /// <summary>
    /// The ID and session token of the current player, used to request the configuration and to determine the player's consent.
    /// </summary>
    public static ConsentManagementParameters CmpParameters { get; private set; } = new();

    public static bool MemoryThresholdEnabled
    {
        get;
        set
        {
            field = value;
            NativeInterface.MemoryThresholdEnabled = value;
        }
    }

    public static long MemoryThreshold
    {
        get;
        set
        {
            field = value;
            NativeInterface.MemoryThreshold = value;
        }
    }

    /// <summary>The player's ID. If none has been set, the ID from the player's session with the publisher.</summary>
    internal static string? KnownPlayerId => !string.IsNullOrWhiteSpace(CmpParameters.PlayerId)
        ? CmpParameters.PlayerId
        : QADEManager.Instance?.GetUserAuthInfo().snQid;

    /// <summary>The token of the last refreshed session that the plug-in reported, or null if there is none.</summary>
    public static string? NativeAuthToken { get; private set; }

    /// <summary>Whether the plug-in has started.</summary>
    public bool Started => NativeInterface.StartedAdsRunner;

    public bool Paused => NativeInterface.PausedAdsRunner;

    public AuthenticatedTrafficSolutionConfiguration? authenticatedTrafficSolutionConfig { get; set; }

    /// <summary>Whether the plug-in has reported that it started or failed to start.</summary>
    internal static bool HasInitializationResult => _initializationResult.hasReceivedCallback;

    /// <summary>Whether the listeners have been notified that the session has started or failed to start.</summary>
    protected static bool HasReportedInitialization => _initializationResult.hasInvokedCallback;

    /// <summary>The ad mediator to use for the next session.</summary>
    internal static Mediator DefaultMediatorType { get; set; } = Mediator.applovin;

    /// <summary>Called when the player ID has changed, or null if the plug-in has not started yet.</summary>
    protected static Action<UserContext>? OnPlayerIdChangeAction { get; set; }

    public static void SetQadeAppLoadId(long appLoadId) => NativeInterface.SetQadeAppLoadId(appLoadId);

    public static void OnPlayerIdChange(UserContext userContext) => OnPlayerIdChangeAction?.Invoke(userContext);

    /// <summary>
    /// Returns a callback that completes the start of the session or the switch to another player. Call it when consent management has
    /// finished.
    /// </summary>
    public static Action GetConsentManagementActionCompleteCallback(UserContext? userContext) =>
        () => CompleteConsentManagement(userContext);

    /// <summary>
    /// Configures how a runner identifies the player to ad networks. The configuration becomes null if the ad servers do not provide one.
    /// </summary>
    public static void ParseAndSetAuthenticatedTrafficSolutionConfiguration(
        AdsRunnerBase? runner, InitializationConfiguration? initializationConfiguration)
    {
        if (runner == null || initializationConfiguration == null)
        {
            AdLogger.Info(
                "AdsRunnerBase: Required Authenticated Traffic Solution (ATS) parameters - either adsRunner or initializationConfiguration is null");
            return;
        }

        runner.authenticatedTrafficSolutionConfig = AdEntityMapper.From(initializationConfiguration);
    }

    public abstract void Start(QadeContext? qadeContext, string? appId, int clientId, AdClientConfigOptions? options, string? appVersion);

    public void StartStandInAdLoad() => NativeInterface.StartStandInAdLoad();

    public void Pause() => NativeInterface.PauseAdsRunner();

    public void Resume() => NativeInterface.ResumeAdsRunner();

    public void SetEnvironment(QAPEnvironment environment) => NativeInterface.SetEnvironment($"{environment}");

    public void SetDefaultMediator(Mediator defaultMediator)
    {
        DefaultMediatorType = defaultMediator;
        NativeInterface.SetDefaultMediator($"{defaultMediator}");
    }

    public string? Version() => NativeInterface.Version();

    public AdImpressionDetails? GetLastBannerImpressionDetails() => NativeInterface.GetLastBannerImpressionDetails();

    public AdImpressionDetails? GetLastFullScreenImpressionDetails() => NativeInterface.GetLastFullScreenImpressionDetails();

    public QuenzaPrivacyPolicy? GetPrivacyPolicy() => NativeInterface.GetPrivacyPolicy();

    public QadeInitializedResult? GetInitializedInfo() => NativeInterface.GetAdsNetworkInfo();

    public bool ShowMediationDebugger() => NativeInterface.ShowMediationDebugger();

    public int GetNativeScreenHeight() => NativeInterface.GetNativeScreenHeight();

    public int GetNativeScreenWidth() => NativeInterface.GetNativeScreenWidth();

    public QuenzaTapjoyConsent GetTapjoyConsent()
    {
        var consentManager = ConsentManager.Instance;
        return consentManager.UsingCmp
            ? new QuenzaTapjoyConsent(consentManager.CmpEnabled, consentManager.CmpTapjoyConsent)
            : new QuenzaTapjoyConsent(GetPrivacyPolicy());
    }

    public void Dispose() => GC.SuppressFinalize(this);

    /// <summary>
    /// Requests the token of the player's session with the publisher. Calls <paramref name="success"/> with the token, or
    /// <paramref name="failure"/> with an error message.
    /// </summary>
    /// <remarks>If called again before the response has arrived, the new callbacks replace the earlier ones.</remarks>
    public void RetrieveAuthSession(Action<string> success, Action<string> failure, bool forceRefresh)
    {
        OnAuthSessionFetchSuccess = success;
        OnAuthSessionFetchFailed = failure;
        NativeInterface.RetrieveAuthSession(forceRefresh);
    }

    internal static void RaiseConsentChanged(ConsentManagementStatus? status) => ConsentChanged?.Invoke(status);

    protected static void RaiseInitializationFinished(SDK sdk, string? message, bool isInitialized) =>
        MediatorSdkInitializationFinished?.Invoke(sdk, message, isInitialized);

    protected abstract void OnMediatorSdkInitializationFinished();

    /// <summary>
    /// Selects the ad mediation platform, and makes this runner receive the ad plug-in's messages. Returns the given context, or a new one
    /// if it is null.
    /// </summary>
    /// <remarks>Must be called before a runner starts the plug-in.</remarks>
    protected QadeContext PrepareStart(QadeContext? qadeContext)
    {
        SetDefaultMediator(DefaultMediatorType);
        var context = qadeContext ?? new QadeContext();
        context.UserContext.AddCustomTargetingParameter(new(NexoSDKVersionKey, QADEConstants.SdkVersion));
        NativeInterface.CreateNativeMessageReceiver(this);
        return context;
    }

    /// <summary>
    /// Makes the ad plug-in notify the ad mediation platform that the player denies consent, unless the platform has already been notified.
    /// </summary>
    protected static void UpdateShouldCallSetUserConsentFalse(QadeContext qadeContext)
    {
        if (!ConsentManager.Instance.Storage.HasCalledSetUserConsentFalse)
        {
            qadeContext.MediatorContext?.ShouldCallSetUserConsentFalse = true;
        }
    }

    /// <summary>
    /// If the ad plug-in has notified the ad mediation platform that the player denies consent, stores this fact to prevent a second
    /// notification.
    /// </summary>
    protected static void UpdateConsentManagementStorage()
    {
        var storage = ConsentManager.Instance.Storage;
        if (!storage.HasCalledSetUserConsentFalse && NativeInterface.HasCalledSetUserConsentFalse())
        {
            storage.HasCalledSetUserConsentFalse = true;
        }
    }

    protected void InitializeAuthenticatedTrafficSolution(Action? onComplete)
    {
        var trafficConfiguration = authenticatedTrafficSolutionConfig;
        if (trafficConfiguration != null)
        {
            NativeInterface.InitializeAuthenticatedTrafficSolution(trafficConfiguration.ToJson());
        }
        else
        {
            AdLogger.Info("AdsRunnerBase: Skipping Authenticated Traffic Solution (ATS) initialization as configuration is null or empty");
        }

        onComplete?.Invoke();
    }

    /// <summary>
    /// Called when consent management has finished. The first call completes the start of the session, and later calls complete the switch
    /// to another player.
    /// </summary>
    private static void CompleteConsentManagement(UserContext? newPlayer)
    {
        var consentManager = ConsentManager.Instance;
        var isSessionStarting = HasInitializationResult && !HasReportedInitialization;
        if (isSessionStarting)
        {
            _initializationResult.hasInvokedCallback = true;
            RaiseInitializationFinished(_initializationResult.sdk, _initializationResult.log, _initializationResult.initialized ?? true);

            // In passive mode, the player's consent is not known yet.
            if (consentManager.EnablePassiveMode)
            {
                return;
            }
        }

        if (newPlayer != null)
        {
            newPlayer.OnSetPlayerIdCompleted(consentManager.CmpEnabled);
            var networkMappings = consentManager.ConsentManagementConfiguration?.DpsMappings;
            RaiseConsentChanged(networkMappings == null ? null : ConsentManagementStatus.GetCurrent(networkMappings));
        }
        else if (isSessionStarting)
        {
            RaiseConsentChanged(consentManager.ConsentStatusAtInitialization);
        }
    }

    /// <summary>
    /// The ad plug-in's report on whether the SDK of the ad mediation platform has started. Listeners are notified of it when consent
    /// management has finished.
    /// </summary>
    private struct MediatorSdkInitializedContext
    {
        public SDK sdk;
        public string? log;
        public bool? initialized;

        /// <summary>Whether the ad plug-in has sent this report.</summary>
        public bool hasReceivedCallback;

        /// <summary>Whether the listeners have been notified of this report.</summary>
        public bool hasInvokedCallback;
    }
}
