using System.Collections;
using Nexo;
using Quenza.Ads;
using Quenza.Ads.TestConsole;
using Quenza.Qdk.Services.Common;
using Vrelworks.Framework.Core.Infra;
using Vrelworks.Framework.Core.Scene;
using Vrelworks.Framework.Services.Compliance;
using Vrelworks.Framework.Services.Qdk;

namespace Vrelworks.Framework.Services.Advertising;

/// <content>Starts the ad engine as soon as the player's ID is known.</content>
internal sealed partial class QADEInternal
{
    private const int CLIENT_ID_ANDROID_PHONE = 3;
    private const int CLIENT_ID_ANDROID_TABLET = 13;
    private const string ConsentSdkVersion = "2.18.4";

    /// <summary>How long to wait for the player's ID, in real seconds.</summary>
    private const float PlayerIdTimeout = 15;

    /// <summary>
    /// The time after which the start of the ad engine is reported as failed, in real seconds. The requests for its configuration alone can
    /// take 61 seconds.
    /// </summary>
    private const float InitializationTimeout = PlayerIdTimeout + 65;

    private IQidService? _qidService;
    private IQdkService? _qdkService;
    private IComplianceService? _complianceService;

    public void SetQidService(IQidService qidService) => _qidService = qidService;

    public void SetQdkService(IQdkService? qdkService) => _qdkService = qdkService;

    public void SetComplianceService(IComplianceService? complianceService) => _complianceService = complianceService;

    /// <summary>Does nothing, because every call to this ad engine names its slot.</summary>
    public void SetAdSlotManager(IAdSlotManager adSlotManager)
    {
    }

    public void Initialize()
    {
        if (SunsetActivation.IsPhase2)
        {
            ReportInitialization(isInitialized: false);
            return;
        }

        BreadcrumbRecorder.Log("Ads initialization begin.");
        CreateAdEngine();
        _qidService!.OnChanged += HandlePlayerIdChanged;
        SceneAttachment.AttachCoroutine(RunAfterDelay(InitializationTimeout, () => ReportInitialization(isInitialized: false)));
        StartEngineWithPlayerId();
    }

    private static IEnumerator RunAfterDelay(float seconds, Action action)
    {
        yield return Wait.RealSeconds(seconds);
        action();
    }

    /// <summary>
    /// Raises <see cref="OnSdkInitialized"/>, but only on the first call. If the ad engine starts after a failure was reported, only
    /// <see cref="IsInitialized"/> shows that it is running.
    /// </summary>
    private void ReportInitialization(bool isInitialized)
    {
        if (HasReportedInitialization)
        {
            return;
        }

        HasReportedInitialization = true;

        // An exception in one listener must not prevent the player's consent from being applied afterwards.
        SafeInvoker.Raise(OnSdkInitialized, this, new SdkInitializedEventArgs(isInitialized));
    }

    private void CreateAdEngine()
    {
        _logger.Debug("QADEManager instantiating and setting up...");

        // If an ad engine already exists, the new one destroys itself.
        var newAdEngine = SceneObject.Create("QADEManager").Add<QADEManager>();
        _adEngine = QADEManager.Instance ?? newAdEngine;
        if (service.IsAdhoc)
        {
            _adEngine.SetEnvironment(QAPEnvironment.production);
            _adEngine.SetDevelopmentModeEnabled(true);
        }

        _adEngine.SetContinueLoadingI12Enabled(_adsContext.GetConfigContinueLoadingInterstitial());
        _adEngine.SetAutomatedInAppPurchaseTrackingEnabled(_adsContext.GetConfigAutomatedInAppPurchaseTrackingEnabled());
        var mediator = _adsContext.GetConfigDefaultMediator();
        if (mediator != null)
        {
            _adEngine.SetDefaultMediator(mediator == AdsConsts.Mediator.GAM ? Mediator.gam : Mediator.applovin);
        }

        _adEngine.OnSDKInitialized.AddListener(OnSDKInitialized);
        _adEngine.OnSetPlayerIdCompleted.AddListener(OnSetPlayerIdCompleted);
        _adEngine.OnMakeTrackCall.AddListener(OnMakeTrackCall);
        _adEngine.OnDidTrackImpressionData.AddListener(OnDidTrackImpressionData);
    }

    private void RemoveAdEngineListeners(QADEManager adEngine)
    {
        adEngine.OnSDKInitialized.RemoveListener(OnSDKInitialized);
        adEngine.OnSetPlayerIdCompleted.RemoveListener(OnSetPlayerIdCompleted);
        adEngine.OnMakeTrackCall.RemoveListener(OnMakeTrackCall);
        adEngine.OnDidTrackImpressionData.RemoveListener(OnDidTrackImpressionData);
    }

    /// <summary>Starts the ad engine once. Passes the player's ID, unless the login fails or takes too long.</summary>
    private void StartEngineWithPlayerId()
    {
        var hasStarted = false;
        if (_qdkService is { ShouldUseLegacyAuthentication: false } qdk)
        {
            qdk.WhenLoggedIn(
                result => StartOnce(result.IsSuccessful ? qdk.AccountDetails?.GameAccount?.PlayerId.ToString() : null),
                invokeImmediatelyOnPreviousLoginError: true);
        }
        else
        {
            _qidService!.Get(StartOnce, () => StartOnce(playerId: null));
        }

        // The callbacks above may already have been called.
        if (!hasStarted)
        {
            SceneAttachment.AttachCoroutine(RunAfterDelay(PlayerIdTimeout, () => StartOnce(playerId: null)));
        }

        void StartOnce(string? playerId)
        {
            if (hasStarted || _disposed)
            {
                return;
            }

            hasStarted = true;
            _logger.Debug(playerId == null ? "QID retrieval has failed" : $"QID retrieval got success with ID: {playerId}");
            BreadcrumbRecorder.Log(playerId == null ? "Ads initialization continues with no ID." : "Ads initialization continues with ID.");
            SceneAttachment.AttachCoroutine(InitializeEngine(playerId));
        }
    }

    /// <summary>Spreads the start of the ad engine over several frames, because the player is already playing.</summary>
    private IEnumerator InitializeEngine(string? playerId)
    {
        var clientId = service.IsTablet ? CLIENT_ID_ANDROID_TABLET : CLIENT_ID_ANDROID_PHONE;
        QadeContext? context = null;
        Action[] steps =
        [
            QADEUISettingsManager.SetSettingsFromPrefs,
            () => context = CreateQADEContext(playerId),
            () => _adEngine!.InitializeSDKWithQadeContext(clientId, _adsContext.GetQADEAppId(), context, ApplicationInfo.Version),
        ];
        _logger.Debug("QADE Initializing with QadeContext. (ClientId={0})", clientId);
        foreach (var step in steps)
        {
            yield return null;
            if (_disposed || !TryRunStep(step))
            {
                yield break;
            }
        }

        BreadcrumbRecorder.Log("Ads initialization continues with the Context.");
    }

    private bool TryRunStep(Action step)
    {
        try
        {
            step();
            return true;
        }
        catch (Exception e)
        {
            _logger.Error("QADE initialization has failed with an exception.", e);
            BreadcrumbRecorder.Log("Ads initialization has failed due to an exception.");
            ReportInitialization(isInitialized: false);
            return false;
        }
    }

    private QadeContext CreateQADEContext(string? fallbackPlayerId)
    {
        var user = new UserContext();
        var loggedInQdk = _qdkService is { ShouldUseLegacyAuthentication: false, IsLoggedIn: true } ? _qdkService : null;
        var session = loggedInQdk?.Qdk?.Get<ServiceClientBase>().Session;
        if (loggedInQdk != null && session != null)
        {
            var networkId = $"{(int)session.Snid}";
            var playerId = loggedInQdk.AccountDetails?.GameAccount?.PlayerId.ToString();
            user.UserAuthInfo(networkId, playerId, session.Token, snUId: null);
            _logger.Debug("UserContext has the session of network {0} and player {1}", networkId, playerId);
        }
        else if (fallbackPlayerId != null)
        {
            user.PlayerId = fallbackPlayerId;
            _logger.Debug("UserContext has PlayerId={0}", fallbackPlayerId);
        }

        var application = new PallixContext();
        application.AddAttribute("name", Application.ProductName);
        application.AddAttribute("version", Application.Version);

        // The engine is released together with the game and has the same version.
        application.AddAttribute("nexo_version", Application.Version);

        var mediator = MediatorContext.CreateAppLovinMediatorAsDefault(_adsContext.GetAppLovinSdkKey());
        return new QadeContext(user, application, ConsentSdkVersion, mediator, cmpPassiveMode: true);
    }

    /// <summary>
    /// Updates both the session and the player ID when the account changes, so that the new player is not mistaken for the previous one.
    /// </summary>
    private void HandlePlayerIdChanged(object? sender, QidChangedEventArgs change)
    {
        var session = _qdkService?.Qdk?.Get<ServiceClientBase>().Session;
        if (session != null)
        {
            SetUserAuthInfo($"{(int)session.Snid}", change.NewValue, session.Token);
        }

        ActiveAdEngine?.SetUserPlayerId(change.NewValue);
    }

    private void OnSDKInitialized(SDK sdk, string? message)
    {
        var isInitialized = _adEngine!.IsInitialized;
        if (isInitialized)
        {
            StartFacebookTargeting();
        }

        _logger.Debug("{0} Initialized. Message: {1} and IsInitialized: {2}", sdk, message, isInitialized);
        BreadcrumbRecorder.Log($"Ads initialization ended with status: {isInitialized}");
        ReportInitialization(isInitialized);
        SetConsent();
    }

    private void OnMakeTrackCall(TrackContext call)
    {
        _logger.Debug("TrackContext: {0}", call);
        OnTrackCall?.Invoke(this, new(call.Counter, call.Kingdom, call.Phylum, call.Clazz, call.Family, call.Genus, call.Value, call.Milestone));
    }

    private void OnDidTrackImpressionData(AdImpressionData? data)
    {
        var impression = data?.GetAdImpressionDetails();
        var revenue = data?.GetAdRevenueDetails();
        _logger.Debug("AdImpressionData ImpressionDetails={0}, RevenueDetails={1}", impression, revenue);
        OnTrackImpression?.Invoke(this, new(AdImpressionPayload.FromQADE(impression), AdRevenuePayload.FromQADE(revenue)));
    }
}
