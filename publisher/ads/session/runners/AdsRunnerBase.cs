using Nexo;

namespace Quenza.Ads;

/// <summary>
/// Owns the session with the plug-in: starts it, follows its messages, and brings configuration and consents to it. What is known of the
/// session belongs to the process, so that players, consents and configuration find it.
/// </summary>
public abstract partial class AdsRunnerBase : IDisposable
{
    protected const string NexoSDKVersionKey = "client.nexoVersion";

    private static MediatorSdkInitializedContext _report;
    private Action<string>? OnAuthSessionFetchSuccess;
    private Action<string>? OnAuthSessionFetchFailed;

    static AdsRunnerBase() => ProcessState.OnReset(static () =>
    {
        (_report, CmpParameters, DefaultMediatorType) = (default, new(), Mediator.applovin);
        (NativeAuthToken, OnPlayerIdChangeAction, ApplyConsentAction) = (null, null, null);
        (SessionStartSuccess, SessionStartFailure, InvalidToken, MediatorSdkInitializationFinished, MakeTrackCall) = (null, null, null, null, null);
        (RequestIDFATrackingAuthorizationCompletion, DidTrackImpression, DidTrackImpressionData, ConsentChanged) = (null, null, null, null);
    });

    protected AdsRunnerBase() => NativeInterface.Initialize();

    /// <summary>For whom the session works. Consents and configuration read it too.</summary>
    public static ConsentManagementParameters CmpParameters { get; private set; } = new();

    public static bool MemoryThresholdEnabled
    {
        get;
        set => NativeInterface.MemoryThresholdEnabled = field = value;
    }

    public static long MemoryThreshold
    {
        get;
        set => NativeInterface.MemoryThreshold = field = value;
    }

    /// <summary>Who plays, also when only his session at the publisher says so.</summary>
    internal static string? KnownPlayerId => !string.IsNullOrWhiteSpace(CmpParameters.PlayerId)
        ? CmpParameters.PlayerId
        : QADEManager.Instance?.GetUserAuthInfo().snQid;

    /// <summary>The plug-in's own session, as it was last renewed.</summary>
    public static string? NativeAuthToken { get; private set; }

    /// <summary>Asks the plug-in.</summary>
    public bool Started => NativeInterface.StartedAdsRunner;

    public bool Paused => NativeInterface.PausedAdsRunner;

    public AuthenticatedTrafficSolutionConfiguration? authenticatedTrafficSolutionConfig { get; set; }

    /// <summary>Whether the plug-in has told how its start went.</summary>
    internal static bool HasMediationReport => _report.hasReceivedCallback;

    /// <summary>Whether everybody who waits for the start has heard of its end.</summary>
    protected static bool IsStartOver => _report.hasInvokedCallback;

    /// <summary>With whom the next session begins.</summary>
    internal static Mediator DefaultMediatorType { get; set; } = Mediator.applovin;

    /// <summary>What a new player sets going; none before the plug-in has started.</summary>
    protected static Action<UserContext>? OnPlayerIdChangeAction { get; set; }

    public static void SetQadeAppLoadId(long appLoadId) => NativeInterface.SetQadeAppLoadId(appLoadId);

    public static void OnPlayerIdChange(UserContext userContext) => OnPlayerIdChangeAction?.Invoke(userContext);

    /// <summary>What ends the work on a player: the first time the start is over, later only those hear of it who wait for the player.</summary>
    public static Action GetConsentManagementActionCompleteCallback(UserContext? userContext) => () => Complete(userContext);

    /// <summary>Gives a runner what the servers say of authenticated traffic, or nothing when they do not speak of it.</summary>
    public static void ParseAndSetAuthenticatedTrafficSolutionConfiguration(AdsRunnerBase? runner, InitializationConfiguration? initializationConfiguration)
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

    public QuenzaTapjoyConsent GetTapjoyConsent() => ConsentManager.Instance is { UsingCmp: true } consents
        ? new QuenzaTapjoyConsent(consents.CmpEnabled, consents.CmpTapjoyConsent)
        : new QuenzaTapjoyConsent(GetPrivacyPolicy());

    public void Dispose() => GC.SuppressFinalize(this);

    /// <summary>Asks the plug-in for a session at the publisher. One of both hears of it; a later call takes their place.</summary>
    public void RetrieveAuthSession(Action<string> success, Action<string> failure, bool forceRefresh)
    {
        (OnAuthSessionFetchSuccess, OnAuthSessionFetchFailed) = (success, failure);
        NativeInterface.RetrieveAuthSession(forceRefresh);
    }

    internal static void RaiseConsentChanged(ConsentManagementStatus? status) => ConsentChanged?.Invoke(status);

    protected static void RaiseInitializationFinished(SDK sdk, string? message, bool isInitialized) =>
        MediatorSdkInitializationFinished?.Invoke(sdk, message, isInitialized);

    protected abstract void OnMediatorSdkInitializationFinished();

    /// <summary>What both runners do before they reach for the plug-in.</summary>
    protected QadeContext Prepare(QadeContext? qadeContext)
    {
        SetDefaultMediator(DefaultMediatorType);
        var context = qadeContext ?? new QadeContext();
        context.UserContext.AddCustomTargetingParameter(new(NexoSDKVersionKey, QADEConstants.SdkVersion));
        NativeInterface.CreateNativeMessageReceiver(this);
        return context;
    }

    /// <summary>Has the plug-in tell a network that the player refuses, unless it has done so.</summary>
    protected static void UpdateShouldCallSetUserConsentFalse(QadeContext qadeContext)
    {
        if (!ConsentManager.Instance.Storage.HasCalledSetUserConsentFalse)
        {
            qadeContext.MediatorContext?.ShouldCallSetUserConsentFalse = true;
        }
    }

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
        if (authenticatedTrafficSolutionConfig is { } config)
        {
            NativeInterface.InitializeAuthenticatedTrafficSolution(config.ToJson());
        }
        else
        {
            AdLogger.Info("AdsRunnerBase: Skipping Authenticated Traffic Solution (ATS) initialization as configuration is null or empty");
        }

        onComplete?.Invoke();
    }

    private static void Complete(UserContext? userContext)
    {
        var consents = ConsentManager.Instance;
        if (_report is { hasReceivedCallback: true, hasInvokedCallback: false })
        {
            _report.hasInvokedCallback = true;
            RaiseInitializationFinished(_report.sdk, _report.log, _report.initialized ?? true);
            if (consents.EnablePassiveMode)
            {
                return;
            }

            if (userContext == null)
            {
                RaiseConsentChanged(consents.ConsentStatusAtInitialization);
                return;
            }
        }

        if (userContext != null)
        {
            userContext.OnSetPlayerIdCompleted(consents.CmpEnabled);
            var mappings = consents.ConsentManagementConfiguration?.DpsMappings;
            RaiseConsentChanged(mappings == null ? null : ConsentManagementStatus.Present(mappings));
        }
    }

    /// <summary>How the plug-in's start went, kept until consents are settled.</summary>
    private struct MediatorSdkInitializedContext
    {
        public SDK sdk;
        public string? log;
        public bool? initialized;
        public bool hasReceivedCallback;
        public bool hasInvokedCallback;
    }
}
