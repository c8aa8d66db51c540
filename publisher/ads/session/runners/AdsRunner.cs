namespace Quenza.Ads;

/// <summary>Starts the plug-in immediately, then applies the configuration and the player's consent.</summary>
public sealed class AdsRunner : AdsRunnerBase
{
    public override void Start(QadeContext? qadeContext, string? appId, int clientId, AdClientConfigOptions? options, string? appVersion)
    {
        var context = PrepareStart(qadeContext);
        UpdateShouldCallSetUserConsentFalse(context);
        NativeInterface.StartAdsRunner(
            context, appId, clientId, options, appVersion, initConfig: null, isInitializationFlow: false, forceAnynonymousAuthProvider: false);
        AdLogger.Info($"QADE SDK version: {Version()}");
    }

    protected override void OnMediatorSdkInitializationFinished()
    {
        OnPlayerIdChangeAction = newPlayer => ConfigureSession(newPlayer);
        UpdateConsentManagementStorage();
        ApplyPendingConsent();
        InitializedReport.Send(mediator: "N/A", configurationType: "native", configurationName: "N/A", sdkKey: "N/A");
        ConfigureSession(newPlayer: null);
    }

    /// <summary>
    /// Applies the configuration and the player's consent. If the player has no session with the publisher, the defaults apply.
    /// </summary>
    /// <param name="newPlayer">The player to whom the running session switches, or null if a session is starting.</param>
    private void ConfigureSession(UserContext? newPlayer)
    {
        RetrieveAuthSession(HandleSession, HandleFailure, forceRefresh: false);

        void HandleSession(string token)
        {
            NativeInterface.InvalidateAuthenticatedTrafficSolutionConfiguration();
            CmpParameters.AuthToken = token;
            ConsentManagementUtils.InitiateConsentManagement(CmpParameters, this, () => CompleteConfiguration(newPlayer));
        }

        void HandleFailure(string error)
        {
            AdLogger.Warning($"Warning: {error}");
            if (HasReportedInitialization)
            {
                // The running session keeps its configuration, so only the end of the switch to the new player is reported.
                newPlayer?.OnSetPlayerIdCompleted(ConsentManager.Instance.CmpEnabled);
            }
            else
            {
                ConsentManagementUtils.OnCompleteUsingDefaults(() => CompleteConfiguration(newPlayer));
            }
        }
    }

    private void CompleteConfiguration(UserContext? newPlayer) =>
        InitializeAuthenticatedTrafficSolution(GetConsentManagementActionCompleteCallback(newPlayer));
}
