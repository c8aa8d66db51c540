using Quenza.Ads.Publishing;

namespace Quenza.Ads;

/// <summary>
/// Requests the configuration from the ad servers and determines the player's consent, then starts the plug-in with this configuration.
/// </summary>
public sealed class InitializationAdsRunner(bool forceAnynonymousAuthProvider) : AdsRunnerBase
{
    private const int MAX_GETCONFIG_RETRIES = 2;

    private IGetConfigRequest? _customRequest;
    private Action? _sendInitializedReport;
    private Action<string?> _startPlugin = static _ => { };
    private bool _isNativeLayerDisabled;

    /// <summary>Returns whether mediation is enabled. It is enabled unless the ad servers disable it.</summary>
    public static bool IsMediatorEnabled(Dictionary<string, object?>? initConfig) =>
        !CollectionUtil.GetBool(CollectionUtil.GetDictionary(initConfig, "qade_network_init"), "disable_mediator", defaultValue: false);

    /// <summary>Sets the request to use for fetching the configuration. By default, a new request is created each time.</summary>
    public void SetGetConfigRequest(IGetConfigRequest request) => _customRequest = request;

    public override void Start(QadeContext? qadeContext, string? appId, int clientId, AdClientConfigOptions? options, string? appVersion)
    {
        var context = PrepareStart(qadeContext);
        _startPlugin = configuration =>
        {
            UpdateShouldCallSetUserConsentFalse(context);
            NativeInterface.StartAdsRunner(
                context, appId, clientId, options, appVersion, configuration, isInitializationFlow: true, forceAnynonymousAuthProvider);
            AdLogger.Info($"QADE SDK version: {Version()}");
        };
        NativeInterface.InitializeAuthManager(context, appId, forceAnynonymousAuthProvider);
        ConfigureSession(newPlayer: null, forceRefresh: false, retryCount: 0);
    }

    protected override void OnMediatorSdkInitializationFinished()
    {
        OnPlayerIdChangeAction = newPlayer =>
        {
            // The configuration for the previous player must not be used any longer.
            NativeInterface.InvalidateAuthenticatedTrafficSolutionConfiguration();
            ConfigureSession(newPlayer, forceRefresh: false, retryCount: 0);
        };
        UpdateConsentManagementStorage();
        _sendInitializedReport?.Invoke();

        // Discard any earlier configuration before the new one is passed to the plug-in below.
        NativeInterface.InvalidateAuthenticatedTrafficSolutionConfiguration();

        // The player's consent is applied before authenticated traffic starts.
        ApplyPendingConsent();
        InitializeAuthenticatedTrafficSolution(GetConsentManagementActionCompleteCallback(userContext: null));
    }

    /// <summary>
    /// Requests the player's session and the configuration, determines the player's consent, and then starts or updates the plug-in.
    /// </summary>
    /// <param name="newPlayer">The player to whom the running session switches, or null if a session is starting.</param>
    private void ConfigureSession(UserContext? newPlayer, bool forceRefresh, int retryCount)
    {
        RetrieveAuthSession(RequestConfiguration, HandleFailure, forceRefresh);

        void RequestConfiguration(string token)
        {
            var request = _customRequest ?? new GetConfigRequest(KnownPlayerId, token);
            request.Execute(
                response => HandleConfigurationResponse(response, newPlayer),
                failure => HandleRequestFailure(failure, newPlayer, retryCount),
                MAX_GETCONFIG_RETRIES);
        }

        void HandleFailure(string error)
        {
            AdLogger.Warning($"Unable to retrieve auth session: {error}");
            ReportFailure(newPlayer, error);
        }
    }

    private void HandleConfigurationResponse(GetConfigResponse response, UserContext? newPlayer)
    {
        _sendInitializedReport = () => InitializedReport.Send(response.InitConfigDictionary);
        var configuration = AdEntityMapper.FromResponseToInitializationConfiguration(response);
        EventLogger.Instance.Configure(configuration);
        _isNativeLayerDisabled = configuration.GetConfig("nativeLayerDisabled", defaultValue: false);
        AdLogger.Info($"nativeLayerDisabled: {_isNativeLayerDisabled}");
        ParseAndSetAuthenticatedTrafficSolutionConfiguration(this, configuration);
        ConsentManagementUtils.ProcessConsentManagementConfiguration(
            ConsentManagementUtils.ReadConfiguration(response),
            () => StartOrUpdatePlugin(response.InitConfig, newPlayer),
            CmpParameters.PlayerId);
    }

    /// <summary>Starts the plug-in with a new configuration, or updates the running plug-in after a switch to another player.</summary>
    private void StartOrUpdatePlugin(string? configuration, UserContext? newPlayer)
    {
        if (newPlayer != null)
        {
            NativeInterface.UpdateAdConfiguration(configuration);
            _sendInitializedReport?.Invoke();
            InitializeAuthenticatedTrafficSolution(GetConsentManagementActionCompleteCallback(newPlayer));
        }
        else if (_isNativeLayerDisabled)
        {
            AdLogger.Info("QADE core disabled.");
            RaiseInitializationFinished(SDK.unknown, "QADE core disabled.", isInitialized: false);
        }
        else
        {
            _startPlugin(configuration);
        }
    }

    private void HandleRequestFailure(RequestFailedResponse failure, UserContext? newPlayer, int retryCount)
    {
        var isSessionInvalid = failure.IsAuthSessionExpired || failure.IsAuthException || failure.IsNetworkTokenInvalid;
        if (isSessionInvalid && retryCount < MAX_GETCONFIG_RETRIES)
        {
            AdLogger.Info("AuthSession invalid. Retrying...");
            ConfigureSession(newPlayer, forceRefresh: true, retryCount + 1);
            return;
        }

        AdLogger.Error($"Error requesting configs: {failure.ErrorMessage}");
        ReportFailure(newPlayer, failure.ErrorMessage);
    }

    /// <summary>Reports that the session could not be started, or that it could not switch to another player.</summary>
    private static void ReportFailure(UserContext? newPlayer, string? error)
    {
        if (newPlayer == null)
        {
            RaiseInitializationFinished(SDK.unknown, error, isInitialized: false);
        }
        else
        {
            newPlayer.OnSetPlayerIdCompleted(ConsentManager.Instance.CmpEnabled);
        }
    }
}
