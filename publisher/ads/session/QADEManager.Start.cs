/*
 * Starts a session in a fixed order: refuse if one is running, validate the parameters, adopt the
 * context, fill ClientParameters and the options, subscribe to the runner's events, then create
 * and start the runner. The outcome arrives through ReportSessionStart, which the runner's event
 * calls and which also reports invalid parameters. A non-null adsRunner marks a running session,
 * so Dispose has to clear it, and undo the subscriptions, before another start is accepted.
 */
using System.Globalization;

namespace Quenza.Ads;

/// <content>Starts a session.</content>
public sealed partial class QADEManager
{
    /// <summary>Returns a description of the invalid parameters, or an empty string if all are valid.</summary>
    public string ValidateInitializeSDKParameters(int clientId, string? appId, string? appVersion) =>
        (string.IsNullOrEmpty(appId) ? "Empty appID " : "")
        + (string.IsNullOrEmpty(appVersion) ? "Empty appVersion " : "")
        + (clientId <= 0 ? $"Invalid clientId: {clientId}" : "");

    public void InitializeSDKWithQadeContext(int clientId, string? appId, QadeContext? context, string? appVersion)
    {
        // Must be set first, because the other overload takes the app ID from this property and
        // not from an argument.
        AppID = appId;
        InitializeSDKWithQadeContext(clientId, context, appVersion);
    }

    /// <summary>Starts a session. <see cref="OnSDKInitialized"/> is raised when the session has started or failed to start.</summary>
    /// <param name="context">The session context. Missing values are copied from the previous context.</param>
    public void InitializeSDKWithQadeContext(int clientId, QadeContext? context, string? appVersion)
    {
        if (adsRunner != null)
        {
            AdLogger.Warning("QADEManager: a session is already running. Dispose it before you start another one.");
            return;
        }

        // All problems are joined into one text. For example, a null app ID and client ID 0 with a
        // valid version give "Empty appID Invalid clientId: 0".
        var error = ValidateInitializeSDKParameters(clientId, AppID, appVersion);
        if (error.Length > 0)
        {
            AdLogger.Error($"InitializeSDKWithQadeContext error: {error}");
            // Reports the failure to the same listeners as a real start. No runner exists yet, so
            // the caller can try again without calling Dispose.
            ReportSessionStart(SDK.unknown, error, initialized: false);
            return;
        }

        if (context != null)
        {
            // Missing values must be copied before the assignment below, which drops the previous
            // context. With a null argument, the current context stays in use.
            context.UserContext.CopyMissingValues(qadeContext.UserContext);
            qadeContext = context;
            qadeContext.ReapplyConsentSettings();
        }

        var client = ClientParameters.Instance;
        client.ClientId = clientId;
        client.AppId = AppID;
        client.AppVersion = appVersion;
        client.SdkVersion = QADEConstants.SdkVersion;
        client.NexoVersion = ClientParameters.EngineVersion;

        adClientConfigOptions.DevelopmentModeEnabled = DevelopmentModeEnabled;
        adClientConfigOptions.ContinueLoadingI12Enabled = ContinueLoadingI12Enabled;
        adClientConfigOptions.NetworksTestModeEnabled = NetworksTestModeEnabled;

        // Subscribing comes first so that an event raised while the runner starts is not lost.
        SubscribeToRunner();
        StartRunner();
    }

    private void SubscribeToRunner()
    {
        AdsRunnerBase.ConsentChanged += OnConsentChanged.Invoke;
        AdsRunnerBase.MediatorSdkInitializationFinished += ReportSessionStart;
        AdsRunnerBase.RequestIDFATrackingAuthorizationCompletion += HandleTrackingAuthorization;
        AdsRunnerBase.DidTrackImpressionData += OnDidTrackImpressionData.Invoke;
        AdsRunnerBase.MakeTrackCall += OnMakeTrackCall.Invoke;
        AdsRunnerBase.InvalidToken += OnInvalidToken.Invoke;
    }

    private void UnsubscribeFromRunner()
    {
        // The runner's events are static, so they would keep calling this manager after its runner
        // is gone. This list must mirror SubscribeToRunner; a delegate made again from the same
        // object and method equals the earlier one, so it is removed.
        AdsRunnerBase.ConsentChanged -= OnConsentChanged.Invoke;
        AdsRunnerBase.MediatorSdkInitializationFinished -= ReportSessionStart;
        AdsRunnerBase.RequestIDFATrackingAuthorizationCompletion -= HandleTrackingAuthorization;
        AdsRunnerBase.DidTrackImpressionData -= OnDidTrackImpressionData.Invoke;
        AdsRunnerBase.MakeTrackCall -= OnMakeTrackCall.Invoke;
        AdsRunnerBase.InvalidToken -= OnInvalidToken.Invoke;
    }

    private void StartRunner()
    {
        AdLogger.SetSessionVariables(DevelopmentModeEnabled ? AdLogger.LogLevel.Trace : AdLogger.LogLevel.Warning);
        AdLogger.Info($"DevelopmentModeEnabled {DevelopmentModeEnabled}");
        // Dispose skips its session cleanup while this is true, so a session that follows a
        // disposed one could not be ended without this reset.
        disposed = false;
        adsRunner = IsInitializationFlowExperimentationEnabled
            ? new InitializationAdsRunner(IsInitializationFlowForceAnonymousAuthProvider)
            : new AdsRunner();

        // The plug-in can respond as early as the next frame, so the ad registries must exist by then.
        ConstructPrestitialAd();
        ConstructInterstitialAd();
        ConstructRewardedAd();
        ConstructCustomContent();
        SetExtendedCallbacksEnabled(IsExtendedCallbacksEnabled);
        adsRunner.SetEnvironment(Environment);
        qadeContext.UserContext.SendCustomTargetingParameters();
        adsRunner.Start(qadeContext, AppID, ClientParameters.Instance.ClientId, adClientConfigOptions, ClientParameters.Instance.AppVersion);
        AdLogger.Info($"Using {adsRunner.GetType().Name}");
        adClientConfigOptions.AutomatedInAppPurchaseTrackingEnabled = AutomatedInAppPurchaseTrackingEnabled;
    }

    /// <summary>
    /// The state is updated before the event is raised, so listeners already see the new
    /// IsInitialized and Mediator.
    /// </summary>
    private void ReportSessionStart(SDK sdk, string? message, bool initialized)
    {
        IsInitialized = initialized;
        Mediator = sdk;
        InitQuenzaInGameManagerIfEnabled(sdk);
        OnSDKInitialized.Invoke(sdk, message);
    }

    private void HandleTrackingAuthorization(string text)
    {
        // NumberStyles.None accepts digits only: "3" raises the event with 3, while an empty text,
        // "-1", " 3" or a number too large for ulong raises nothing.
        if (ulong.TryParse(text, NumberStyles.None, CultureInfo.InvariantCulture, out var status))
        {
            OnRequestIDFATrackingAuthorizationCompletion.Invoke(status);
        }
    }
}
