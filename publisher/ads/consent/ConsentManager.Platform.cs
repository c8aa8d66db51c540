using System.Collections;
using Nexo;
using Outside.Consent;

namespace Quenza.Ads;

/// <content>Starts the platform, and brings the player's record there up to date.</content>
public sealed partial class ConsentManager
{
    private const int RETRY_LIMIT = 5;
    private const float RETRY_INTERVAL = 1;

    /// <param name="onSuccess">Told whether the player must be asked.</param>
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
            onError("RestoreUserSession cannot be invoked if the Usercentrics SDK has not yet been initialized or when vendor consent management is not used");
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

    /// <param name="onComplete">Told what went wrong, or nothing.</param>
    /// <param name="shouldHardReset">Whether all that is known here is forgotten too.</param>
    public void ClearUserSession(Action<string?> onComplete, bool shouldHardReset)
    {
        if (EnablePassiveMode)
        {
            const string Refusal = $"{Tag}: ClearUserSession cannot be invoked when Passive Mode is enabled";
            AdLogger.Warning(Refusal);
            onComplete(Refusal);
            return;
        }

        if (!IsReady)
        {
            const string Reason = "ClearUserSession cannot be invoked if the Usercentrics SDK has not yet been initialized or if vendor consent management is not used";
            AdLogger.Warning($"{Tag}: {Reason}");
            onComplete(Reason);
            return;
        }

        PlatformCall.Ask(Platform.ClearUserSession, answer =>
        {
            if (answer.ErrorMessage != null)
            {
                AdLogger.Warning($"{Tag}: Failed to ClearUserSession: {answer.ErrorMessage}");
                onComplete(answer.ErrorMessage);
                return;
            }

            Storage.Clear();
            _decisions++;
            Applier.ResetConsent();
            if (shouldHardReset)
            {
                Instance = new ConsentManager();
            }

            onComplete(null);
        });
    }

    /// <summary>Whether the platform knows decisions of somebody else, or some that the servers know nothing of.</summary>
    public bool ShouldClearUserSession(string? playerId, ConsentManagementConfiguration config) =>
        string.IsNullOrWhiteSpace(config.ControllerId)
        && ((playerId ?? "") != Storage.PlayerId || (!string.IsNullOrWhiteSpace(Storage.PlayerId) && Storage.LastUpdated != null));

    /// <summary>Whether the servers have newer decisions than the platform here.</summary>
    public bool ShouldRestore(string? playerId, ConsentManagementConfiguration config) =>
        !string.IsNullOrWhiteSpace(config.ControllerId)
        && ((playerId ?? "") != Storage.PlayerId || config.LastUpdated is not { } there || Storage.LastUpdated is not { } here || there > here);

    /// <summary>Asks the platform up to six times. If it never does as told, no network gets anything.</summary>
    private void ExecuteConsentManagementAction(ConsentManagementActionContext context, Action onSuccess, Action<string> onError, int currentRetry = 0) =>
        PlatformCall.Ask((success, error) => context.Callback(context.ControllerId, success, error), answer =>
        {
            context.ExecutionContext = answer;
            if (answer.Status is { } status)
            {
                Take(status);
                onSuccess();
            }
            else if (currentRetry < RETRY_LIMIT)
            {
                AdLogger.Info($"{Tag}: Usercentrics {context.ActionType} will be retried in {RETRY_INTERVAL} second(s)");
                AdRoutines.Start(After(RETRY_INTERVAL, () => ExecuteConsentManagementAction(context, onSuccess, onError, currentRetry + 1)));
            }
            else
            {
                AdLogger.Warning($"{Tag}: Retry limit exceeded! {context.ActionType} failed using the Usercentrics SDK \"{answer.ErrorMessage}\"");
                RefuseAll();
                SetAdEngineConsentManagementAttributes(false, ConsentManagementConfiguration?.Vendor ?? Implementation.Quenza, CmpEnabled, false);
                ClearUserSession(
                    problem =>
                    {
                        if (problem == null)
                        {
                            // The refusal was forgotten with the player.
                            ApplyAllConsent(isOptedIn: false, isSubjectToGdpr: true);
                        }

                        onError(answer.ErrorMessage ?? "");
                    },
                    shouldHardReset: true);
            }
        });

    private static IEnumerator After(float seconds, Action action)
    {
        yield return Wait.RealSeconds(seconds);
        action();
    }

    private void Take(ConsentReadyStatus status)
    {
        (CmpEnabled, ShouldCollectConsent) = (true, status.ShouldCollectConsent);
        if (ShouldCollectConsent)
        {
            RefuseAll();
        }
        else
        {
            Apply(status.Consents);
            ConsentStatusAtInitialization = new ConsentManagementStatus(ConsentManagementStatus.Read(status.Consents, Mappings));
        }

        SetAdEngineConsentManagementAttributes();
    }

    private void RefuseAll()
    {
        ApplyAllConsent(isOptedIn: false, isSubjectToGdpr: true);
        ConsentStatusAtInitialization = ConsentManagementStatus.Everywhere(Mappings, isAllowed: false);
    }
}
