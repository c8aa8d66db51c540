namespace Quenza.Ads;

/// <summary>Starts the plug-in immediately, then applies the configuration and the player's consent.</summary>
public sealed class AdsRunner : AdsRunnerBase
{
    public override void Start(QadeContext? qadeContext, string? appId, int clientId, AdClientConfigOptions? options, string? appVersion)
    {
        var context = Prepare(qadeContext);
        UpdateShouldCallSetUserConsentFalse(context);
        NativeInterface.StartAdsRunner(
            context, appId, clientId, options, appVersion, initConfig: null, isInitializationFlow: false, forceAnynonymousAuthProvider: false);
        AdLogger.Info($"QADE SDK version: {Version()}");
    }

    protected override void OnMediatorSdkInitializationFinished()
    {
        OnPlayerIdChangeAction = user => Configure(user);
        UpdateConsentManagementStorage();
        ApplyHeldConsent();
        InitializedReport.Send("N/A", "native", "N/A", "N/A");
        Configure(null);
    }

    /// <summary>Applies configuration and consent for a player. If the player has no session with the publisher, the defaults apply.</summary>
    private void Configure(UserContext? user) => RetrieveAuthSession(
        token =>
        {
            NativeInterface.InvalidateAuthenticatedTrafficSolutionConfiguration();
            CmpParameters.AuthToken = token;
            ConsentManagementUtils.InitiateConsentManagement(CmpParameters, this, () => Finish(user));
        },
        error =>
        {
            AdLogger.Warning($"Warning: {error}");
            if (!IsStartOver)
            {
                ConsentManagementUtils.OnCompleteUsingDefaults(() => Finish(user));
            }
            else
            {
                user?.OnSetPlayerIdCompleted(ConsentManager.Instance.CmpEnabled);
            }
        },
        forceRefresh: false);

    private void Finish(UserContext? user) => InitializeAuthenticatedTrafficSolution(GetConsentManagementActionCompleteCallback(user));
}
