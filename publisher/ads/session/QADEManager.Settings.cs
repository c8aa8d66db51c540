/*
 * Lets the game change settings before or during a session, and query or pause the session.
 * Several settings are stored in properties as well as sent on, because adsRunner exists only from
 * StartRunner until Dispose, and a new session has to receive the stored values again. Calls that
 * need a runner do nothing or return a default value when there is none. The player's data goes to
 * the user context of qadeContext and consent calls go to ConsentManager, so those do not depend
 * on adsRunner here.
 */
namespace Quenza.Ads;

/// <content>Settings, the player's data, and control of the running session.</content>
public sealed partial class QADEManager
{
    /// <summary>Whether the plug-in sends additional messages, which are rarely needed.</summary>
    public bool IsExtendedCallbacksEnabled { get; private set; }

    public QAPEnvironment Environment { get; private set; } = QAPEnvironment.production;

    /// <summary>Whether the game is under development. Sessions that start in this mode write more messages to the log.</summary>
    public bool DevelopmentModeEnabled { get; private set; }

    public bool AutomatedInAppPurchaseTrackingEnabled { get; private set; }

    public bool NetworksTestModeEnabled { get; private set; }

    public bool ContinueLoadingI12Enabled { get; private set; }

    /// <summary>Whether the ad engine has started the consent platform itself.</summary>
    public bool CmpEnabled => ConsentManager.Instance.CmpEnabled;

    public string CmpDefaultSettingsId
    {
        get => ConsentManager.Instance.DefaultSettingsId;
        set => ConsentManager.Instance.DefaultSettingsId = value;
    }

    public QuenzaTapjoyConsent? TapjoyConsent => adsRunner?.GetTapjoyConsent();

    public QadeInitializedResult? InitializedResult => adsRunner?.GetInitializedInfo();

    /// <summary>
    /// False on this platform, where RequestTrackingAuthorization does nothing and
    /// TrackingAuthorizationStatus returns 0.
    /// </summary>
    public static bool CanRequestTrackingAuthorization() => NativeInterfaceHelper.CanRequestTrackingAuthorization();

    public static void RequestTrackingAuthorization() => NativeInterfaceHelper.RequestTrackingAuthorization();

    public static ulong TrackingAuthorizationStatus() => NativeInterfaceHelper.TrackingAuthorizationStatus();

    /// <summary>
    /// Works with or without a session: a running one is told at once, and StartRunner passes the
    /// stored value to the next.
    /// </summary>
    public void SetEnvironment(QAPEnvironment environment)
    {
        Environment = environment;
        adsRunner?.SetEnvironment(environment);
    }

    public QAPEnvironment GetEnvironment() => Environment;

    /// <summary>
    /// Passes the default ad mediator to the plug-in, now and whenever another session starts. Has no effect if no session is running.
    /// </summary>
    public void SetDefaultMediator(Mediator mediator) => adsRunner?.SetDefaultMediator(mediator);

    /// <summary>
    /// Initialize must have run, because it creates the options object. The flag is also kept here
    /// because the options cannot be read back, and InitializeSDKWithQadeContext copies it to them
    /// again at each start.
    /// </summary>
    public void SetDevelopmentModeEnabled(bool isOn)
    {
        DevelopmentModeEnabled = isOn;
        adClientConfigOptions.DevelopmentModeEnabled = isOn;
    }

    public void SetContinueLoadingI12Enabled(bool isOn)
    {
        ContinueLoadingI12Enabled = isOn;
        adClientConfigOptions.ContinueLoadingI12Enabled = isOn;
    }

    public void SetNetworksTestModeEnabled(bool isOn)
    {
        NetworksTestModeEnabled = isOn;
        adClientConfigOptions.NetworksTestModeEnabled = isOn;
    }

    public void SetAutomatedInAppPurchaseTrackingEnabled(bool isOn)
    {
        // This property is the only record of the choice, because the setter of the options does
        // nothing.
        AutomatedInAppPurchaseTrackingEnabled = isOn;
        adClientConfigOptions.AutomatedInAppPurchaseTrackingEnabled = isOn;
    }

    public void SetExtendedCallbacksEnabled(bool isOn)
    {
        // The value is stored because calls to the plug-in have no effect until
        // NativeInterface.Initialize has found it. StartRunner calls this method again with the
        // stored value.
        IsExtendedCallbacksEnabled = isOn;
        NativeInterface.SetExtendedCallbacksEnabled(isOn);
    }

    public void SetAppID(string? appId) => ClientParameters.Instance.AppId = appId;

    /// <summary>
    /// InitializeSDKWithQadeContext overwrites the version and the client ID with its own arguments
    /// once they pass validation, so values set before a start do not survive it.
    /// </summary>
    public void SetAppVersion(string? appVersion) => ClientParameters.Instance.AppVersion = appVersion;

    public void SetClientID(int clientId) => ClientParameters.Instance.ClientId = clientId;

    public string? GetAppId() => AppID;

    public int GetClientId() => ClientParameters.Instance.ClientId;

    public void Pause()
    {
        AdLogger.Trace(Tag, "Pause");
        // Both checks matter. The runner exists before ReportSessionStart sets IsInitialized, and
        // Dispose clears the runner but does not itself reset IsInitialized.
        if (IsInitialized)
        {
            adsRunner?.Pause();
        }
    }

    public void Resume()
    {
        AdLogger.Trace(Tag, "Resume");
        if (IsInitialized)
        {
            adsRunner?.Resume();
        }
    }

    /// <summary>
    /// Without a runner this returns true while IsStarted returns false, so a paused result does
    /// not prove that there is a session to resume.
    /// </summary>
    public bool IsPaused() => adsRunner?.Paused ?? true;

    public bool IsStarted() => adsRunner?.Started == true;

    /// <summary>
    /// The comparison with true turns the null of a missing runner into false.
    /// </summary>
    public bool ShowMediationDebugger() => adsRunner?.ShowMediationDebugger() == true;

    public QuenzaPrivacyPolicy? GetPrivacyPolicy() => adsRunner?.GetPrivacyPolicy();

    public int? GetNativeScreenHeight() => adsRunner?.GetNativeScreenHeight();

    public int? GetNativeScreenWidth() => adsRunner?.GetNativeScreenWidth();

    public void SetUserAuthInfo(string? snId, string? snQid, string? snAuthToken) =>
        qadeContext.UserContext.UserAuthInfo(snId, snQid, snAuthToken, snUId: null);

    public UserAuthInfo GetUserAuthInfo() => qadeContext.UserContext.GetUserAuthInfo();

    /// <summary>
    /// Sets the current player. <see cref="OnSetPlayerIdCompleted"/> is raised when the session has switched to this player.
    /// </summary>
    public void SetUserPlayerId(string? playerId)
    {
        var userContext = qadeContext.UserContext;
        // Earlier subscriptions are cleared first, so that setting the player repeatedly does not
        // raise OnSetPlayerIdCompleted several times for one switch. The new subscription comes
        // before the assignment, so a completion cannot be missed however soon it follows.
        userContext.ClearOnSetPlayerIdCompletedSubscriptions();
        userContext.SetPlayerIdCompleted += OnSetPlayerIdCompleted.Invoke;
        userContext.PlayerId = playerId;
    }

    public void SetUserFacebook(string? id, string? token)
    {
        qadeContext.UserContext.FacebookId = id;
        qadeContext.UserContext.FacebookToken = token;
    }

    public void SetUserQLive(string? id, string? token)
    {
        qadeContext.UserContext.QLiveId = id;
        qadeContext.UserContext.QLiveToken = token;
    }

    public void SetUserKbx(string? id, string? token)
    {
        qadeContext.UserContext.KbxId = id;
        qadeContext.UserContext.KbxToken = token;
    }

    /// <summary>
    /// Can be used before a session starts, because StartRunner has the user context send its
    /// parameters just before it starts the runner.
    /// </summary>
    public void AddCustomTargetingParameter(string key, string? value) =>
        qadeContext.UserContext.AddCustomTargetingParameter(new(key, value));

    public void RemoveCustomTargetingParameter(string key) => qadeContext.UserContext.RemoveCustomTargetingParameter(key);

    public void RemoveAllCustomTargetingParameters() => qadeContext.UserContext.RemoveAllCustomTargetingParameters();

    public void SetAppNetworkUserId(string? id) => qadeContext.UserContext.AppNetworkUserId = id;

    public void ShowConsentSettingsDialog(bool showCloseButton, Action<string?> onDismissed) =>
        ConsentManager.Instance.ShowConsentSettingsDialog(showCloseButton, onDismissed);

    public void ReadyToCollectConsent() => ConsentManager.Instance.ReadyToCollectConsent();

    public void ReadyToApplyConsent() => ConsentManager.Instance.ReadyToApplyConsent();

    public void SignalNotSubjectToGdpr() => ConsentManager.Instance.SignalNotSubjectToGdpr();
}
