using System.Collections;
using Nexo;
using Outside.Consent;

namespace Quenza.Ads;

/// <content>Starts the consent platform and synchronises the player's decisions with it.</content>
public sealed partial class ConsentManager
{
    private const int RETRY_LIMIT = 5;
    private const float RETRY_INTERVAL = 1;

    /// <param name="onSuccess">Receives true if the player must be asked for consent.</param>
    public void Initialize(ConsentManagementConfiguration? config, Action<bool> onSuccess, Action<string> onError)
    {
        if (EnablePassiveMode)
        {
            onError("Initialize cannot be invoked when Passive Mode is enabled");
            return;
        }

        if (config is not { Enabled: true, UsingCmp: true })
        {
            onError(
                "Initialize cannot be invoked with a null configuration or with a configuration that does not enable CMP "
                + "and does not specify the vendor: Usercentrics");
            return;
        }

        ConsentManagementConfiguration = config;
        var settings = new ConsentPlatformSettings(config.SettingsId ?? DefaultSettingsId, RulesetId: null, StatusBarColor: null);
        ExecuteConsentManagementAction(
            new(ConsentManagementAction.Initialize, (_, success, error) => Platform.Initialize(settings, success, error)),
            () => onSuccess(ShouldCollectConsent),
            onError);
    }

    public void RestoreUserSession(string? controllerId, Action onSuccess, Action<string> onError)
    {
        if (EnablePassiveMode)
        {
            onError("RestoreUserSession cannot be invoked when Passive Mode is enabled");
        }
        else if (!IsReady)
        {
            onError(
                "RestoreUserSession cannot be invoked if the Usercentrics SDK has not yet been initialized "
                + "or when vendor consent management is not used");
        }
        else if (string.IsNullOrWhiteSpace(controllerId))
        {
            onError("The provided controllerId is invalid. It is either null, empty or only contains whitespace characters");
        }
        else
        {
            ExecuteConsentManagementAction(
                new(ConsentManagementAction.RestoreUserSession, Platform.RestoreUserSession, controllerId), onSuccess, onError);
        }
    }

    /// <param name="onComplete">Receives an error message, or null on success.</param>
    /// <param name="shouldHardReset">Whether to also replace this manager with a new one.</param>
    public void ClearUserSession(Action<string?> onComplete, bool shouldHardReset)
    {
        if (EnablePassiveMode)
        {
            const string Message = "ClearUserSession cannot be invoked when Passive Mode is enabled";
            AdLogger.Warning($"{Tag}: {Message}");
            onComplete($"{Tag}: {Message}");
            return;
        }

        if (!IsReady)
        {
            const string Message = "ClearUserSession cannot be invoked if the Usercentrics SDK has not yet been initialized "
                + "or if vendor consent management is not used";
            AdLogger.Warning($"{Tag}: {Message}");
            onComplete(Message);
            return;
        }

        ConsentPlatformRequest.Send(Platform.ClearUserSession, HandleResponse);

        void HandleResponse(CallbackExecutionContext response)
        {
            if (response.ErrorMessage != null)
            {
                AdLogger.Warning($"{Tag}: Failed to ClearUserSession: {response.ErrorMessage}");
                onComplete(response.ErrorMessage);
                return;
            }

            Storage.Clear();

            // Responses to requests that were sent before the session was cleared are ignored.
            _consentVersion++;
            Applier.ResetConsent();
            if (shouldHardReset)
            {
                Instance = new ConsentManager();
            }

            onComplete(null);
        }
    }

    /// <summary>
    /// Returns whether the consent decisions stored on this device must be deleted. This is the case if the ad servers have no decisions
    /// for this player.
    /// </summary>
    public bool ShouldClearUserSession(string? playerId, ConsentManagementConfiguration config)
    {
        // The ad servers know the player's decisions. If those on this device differ, they are replaced instead of deleted.
        if (!string.IsNullOrWhiteSpace(config.ControllerId))
        {
            return false;
        }

        var storedPlayerId = Storage.PlayerId;
        var isOtherPlayer = (playerId ?? "") != storedPlayerId;
        if (isOtherPlayer)
        {
            return true;
        }

        var hasStoredDecision = !string.IsNullOrWhiteSpace(storedPlayerId) && Storage.LastUpdated != null;
        return hasStoredDecision;
    }

    /// <summary>
    /// Returns whether the consent decisions on this device must be replaced with those from the ad servers. This is the case if the local
    /// decisions belong to another player or are outdated.
    /// </summary>
    /// <remarks>If the time of the local decisions or of those on the ad servers is unknown, the local ones count as outdated.</remarks>
    public bool ShouldRestore(string? playerId, ConsentManagementConfiguration config)
    {
        if (string.IsNullOrWhiteSpace(config.ControllerId))
        {
            return false;
        }

        var isOtherPlayer = (playerId ?? "") != Storage.PlayerId;
        if (isOtherPlayer || config.LastUpdated == null)
        {
            return true;
        }

        var storedTime = Storage.LastUpdated;
        return storedTime == null || config.LastUpdated > storedTime;
    }

    /// <summary>
    /// Sends a request to the consent platform, up to six times. If all attempts fail, consent is denied for all ad networks.
    /// </summary>
    private void ExecuteConsentManagementAction(
        ConsentManagementActionContext context, Action onSuccess, Action<string> onError, int currentRetry = 0)
    {
        ConsentPlatformRequest.Send((success, error) => context.Callback(context.ControllerId, success, error), HandleResponse);

        void HandleResponse(CallbackExecutionContext response)
        {
            context.ExecutionContext = response;
            var status = response.Status;
            if (status != null)
            {
                ApplyReadyStatus(status);
                onSuccess();
            }
            else if (currentRetry < RETRY_LIMIT)
            {
                AdLogger.Info($"{Tag}: Usercentrics {context.ActionType} will be retried in {RETRY_INTERVAL} second(s)");
                AdCoroutines.Start(
                    RunAfterDelay(RETRY_INTERVAL, () => ExecuteConsentManagementAction(context, onSuccess, onError, currentRetry + 1)));
            }
            else
            {
                AdLogger.Warning(
                    $"{Tag}: Retry limit exceeded! {context.ActionType} failed using the Usercentrics SDK \"{response.ErrorMessage}\"");
                DenyAllAndReset(() => onError(response.ErrorMessage ?? ""));
            }
        }
    }

    private void DenyAllAndReset(Action onComplete)
    {
        DenyAllConsent();
        SetAdEngineConsentManagementAttributes(
            cmpShouldCollectConsent: false,
            ConsentManagementConfiguration?.Vendor ?? Implementation.Quenza,
            CmpEnabled,
            cmpShouldReprompt: false);
        ClearUserSession(HandleCleared, shouldHardReset: true);

        void HandleCleared(string? error)
        {
            if (error == null)
            {
                // Clearing the session has also reset the consent in the plug-in.
                ApplyAllConsent(isOptedIn: false, isSubjectToGdpr: true);
            }

            onComplete();
        }
    }

    private static IEnumerator RunAfterDelay(float seconds, Action action)
    {
        yield return Wait.RealSeconds(seconds);
        action();
    }

    private void ApplyReadyStatus(ConsentReadyStatus status)
    {
        CmpEnabled = true;
        ShouldCollectConsent = status.ShouldCollectConsent;
        if (ShouldCollectConsent)
        {
            // No ad network may use the player's data until the player has decided.
            DenyAllConsent();
        }
        else
        {
            FetchDataAndApplyDecisions(status.Consents);
            var isAllowedByNetwork = ConsentManagementStatus.MapConsentsToNetworks(status.Consents, NetworkMappings);
            ConsentStatusAtInitialization = new ConsentManagementStatus(isAllowedByNetwork);
        }

        SetAdEngineConsentManagementAttributes();
    }

    private void DenyAllConsent()
    {
        ApplyAllConsent(isOptedIn: false, isSubjectToGdpr: true);
        ConsentStatusAtInitialization = ConsentManagementStatus.CreateForAllNetworks(NetworkMappings, isAllowed: false);
    }
}
