using System.Collections;
using Nexo;
using Quenza.Ads.Publishing;

namespace Quenza.Ads;

/// <summary>Determines whether ad networks may use the player's data. The ad servers specify how the player's consent is managed.</summary>
/// <remarks>
/// Consent is managed either by the ad plug-in or by a consent platform. The consent platform is started by the ad engine or, in passive
/// mode, by another part of the program.
/// </remarks>
public static class ConsentManagementUtils
{
    /// <summary>
    /// Whether the configuration is being requested or applied. The next request for the configuration waits until this has finished.
    /// </summary>
    private static bool _isInProgress;

    static ConsentManagementUtils() => StaticState.OnReset(static () => _isInProgress = false);

    /// <summary>Requests the configuration from the ad servers, then uses it to determine and apply the player's consent.</summary>
    /// <param name="onComplete">Called exactly once, even after an error.</param>
    public static void InitiateConsentManagement(ConsentManagementParameters cmpParameters, AdsRunnerBase adsRunner, Action onComplete) =>
        AdCoroutines.Start(WaitAndExecuteConsentManagement(cmpParameters, adsRunner, onComplete));

    /// <summary>Uses the given configuration to determine and apply the player's consent.</summary>
    public static void InitiateConsentManagement(ConsentManagementConfiguration? cmpConfiguration, string? playerId, Action onComplete) =>
        ProcessConsentManagementConfiguration(cmpConfiguration, onComplete, playerId);

    public static void ProcessConsentManagementConfiguration(
        ConsentManagementConfiguration? configuration, Action onComplete, string? playerId)
    {
        var run = new ConsentManagementRun(onComplete);
        run.RunStep(() => ApplyConfiguration(configuration, run, playerId));
    }

    /// <summary>Returns the consent management configuration from a response of the ad servers.</summary>
    internal static ConsentManagementConfiguration ReadConfiguration(GetConfigResponse response)
    {
        // In passive mode, the player's decisions cannot be applied without the names of the ad networks in the configuration. A response
        // that is not JSON, such as the login page of a public network, must not replace them.
        var isUnreadable = response.InitConfigDictionary == null;
        return isUnreadable && ConsentManager.Instance is { EnablePassiveMode: true, ConsentManagementConfiguration: { } current }
            ? current
            : AdEntityMapper.FromResponseToConsentManagementConfiguration(response);
    }

    /// <summary>
    /// Lets the ad plug-in determine the player's consent without a consent platform, then calls <paramref name="onComplete"/>.
    /// </summary>
    public static void OnCompleteUsingDefaults(Action onComplete)
    {
        ConsentManager.SetAdEngineConsentManagementAttributes(
            cmpShouldCollectConsent: false, Implementation.Quenza, cmpEnabled: false, cmpShouldReprompt: false);
        AdsRunnerBase.ApplyConsent();
        onComplete();
    }

    private static IEnumerator WaitAndExecuteConsentManagement(
        ConsentManagementParameters cmpParameters, AdsRunnerBase adsRunner, Action onComplete)
    {
        while (_isInProgress)
        {
            yield return null;
        }

        _isInProgress = true;
        var run = new ConsentManagementRun(() =>
        {
            _isInProgress = false;
            onComplete();
        });
        run.RunStep(() => ExecuteConsentManagement(cmpParameters, adsRunner, run));
    }

    private static void ExecuteConsentManagement(
        ConsentManagementParameters cmpParameters, AdsRunnerBase adsRunner, ConsentManagementRun run)
    {
        if (!cmpParameters.IsValid())
        {
            AdLogger.Error("Cannot initialize the consent management platform because invalid ConsentManagementParameters were passed");
            OnCompleteUsingDefaults(run.Complete);
            return;
        }

        var playerId = cmpParameters.PlayerId;
        try
        {
            new GetConfigRequest(AdsRunnerBase.KnownPlayerId, cmpParameters.AuthToken).Execute(
                response => run.RunStep(() => HandleConfigurationResponse(response, adsRunner, run, playerId)),
                failure => run.RunStep(() => HandleFailure(failure)),
                retryLimit: 5);
        }
        catch (Exception e)
        {
            AdLogger.Error($"Error occured while making a /getInitConfig call \"{e.Message}\"");
            OnCompleteUsingDefaults(run.Complete);
        }

        void HandleFailure(RequestFailedResponse failure)
        {
            AdLogger.Info(
                "Unable to parse the /getInitConfig response into a ConsentManagementConfiguration, "
                + $"falling back to Quenza Consent Management \"{failure.ErrorMessage}\"");
            OnCompleteUsingDefaults(run.Complete);
        }
    }

    private static void HandleConfigurationResponse(
        GetConfigResponse response, AdsRunnerBase adsRunner, ConsentManagementRun run, string? playerId)
    {
        var configuration = AdEntityMapper.FromResponseToInitializationConfiguration(response);
        EventLogger.Instance.Configure(configuration);
        AdsRunnerBase.ParseAndSetAuthenticatedTrafficSolutionConfiguration(adsRunner, configuration);
        var consentConfiguration = ReadConfiguration(response);
        AdLogger.Info($"Received consent management configuration: {consentConfiguration}");
        ApplyConfiguration(consentConfiguration, run, playerId);
    }

    private static void ApplyConfiguration(ConsentManagementConfiguration? configuration, ConsentManagementRun run, string? playerId)
    {
        var manager = ConsentManager.Instance;
        if (manager.EnablePassiveMode)
        {
            // Another part of the program owns the consent platform. It applies the player's decisions when they are known.
            AdLogger.Info("Consent management passive mode enabled");
            manager.ConsentManagementConfiguration = configuration
                ?? new ConsentManagementConfiguration { Vendor = Implementation.Usercentrics, Enabled = true, DpsMappings = [] };
            ConsentManager.SetAdEngineConsentManagementAttributes(
                cmpShouldCollectConsent: false, Implementation.Usercentrics, cmpEnabled: true, cmpShouldReprompt: false);
            run.Complete();
        }
        else if (configuration is not { UsingCmp: true })
        {
            OnCompleteUsingDefaults(run.Complete);
        }
        else if (!configuration.Enabled)
        {
            // If the ad servers disable the consent platform, the GDPR does not apply to the player.
            ConsentManager.SetAdEngineConsentManagementAttributes(
                cmpShouldCollectConsent: false, Implementation.Usercentrics, cmpEnabled: false, cmpShouldReprompt: false);
            ConsentManager.ApplyAllConsent(configuration.DpsMappings, isOptedIn: true, isSubjectToGdpr: false);
            run.Complete();
        }
        else
        {
            manager.Reporter.StartInitializationTimer();
            Initialize(configuration, playerId, run, () =>
            {
                manager.Reporter.StopInitializationTimerAndReport();
                run.Complete();
            });
        }
    }

    /// <summary>Starts the consent platform, then clears or restores the player's decisions if necessary.</summary>
    /// <param name="onComplete">Called at the end, even if a step reports an error.</param>
    private static void Initialize(
        ConsentManagementConfiguration configuration, string? playerId, ConsentManagementRun run, Action onComplete)
    {
        ConsentManager.Instance.Initialize(
            configuration,
            _ => run.RunStep(HandleInitialized),
            error => run.RunStep(() => HandleFailure(error)));

        void HandleInitialized() => ClearUserSession(configuration, playerId, error => run.RunStep(() => HandleCleared(error)));

        void HandleCleared(string? error)
        {
            if (string.IsNullOrWhiteSpace(error))
            {
                RestoreSession(playerId, configuration, onComplete);
                return;
            }

            AdLogger.Warning($"Failed to clear consent management session information: {error}");
            onComplete();
        }

        void HandleFailure(string error)
        {
            AdLogger.Error($"Failed to initialize the Usercentrics SDK: {error}");
            onComplete();
        }
    }

    private static void ClearUserSession(ConsentManagementConfiguration configuration, string? playerId, Action<string?> onComplete)
    {
        if (ConsentManager.Instance.ShouldClearUserSession(playerId, configuration))
        {
            ConsentManager.Instance.ClearUserSession(onComplete, shouldHardReset: false);
        }
        else
        {
            AdLogger.Info("Clearing of consent management session information is not required");
            onComplete(null);
        }
    }

    private static void RestoreSession(string? playerId, ConsentManagementConfiguration configuration, Action onComplete)
    {
        var manager = ConsentManager.Instance;
        if (!manager.ShouldRestore(playerId, configuration))
        {
            AdLogger.Info("Consent management session restoration is not required");
            manager.Storage.Flush(playerId, configuration.LastUpdated);
            onComplete();
            return;
        }

        var controllerId = configuration.ControllerId;
        manager.RestoreUserSession(controllerId, HandleRestored, HandleFailure);

        void HandleRestored()
        {
            AdLogger.Info($"Successfully restored consent management session with controller ID {controllerId}");
            manager.Storage.Flush(playerId, configuration.LastUpdated);
            onComplete();
        }

        void HandleFailure(string error)
        {
            AdLogger.Error($"Failed to restore consent management session with controller ID {controllerId}: {error}");

            // The time of the decisions is not stored, so that the next session tries to restore them again.
            onComplete();
        }
    }
}
