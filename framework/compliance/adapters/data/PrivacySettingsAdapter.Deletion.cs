using Nexo;
using Quenza.Authentication;
using Vrelworks.Framework.Core.Caching;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Internal;
using Vrelworks.Framework.Core.Scene;
using Vrelworks.Framework.Services.Compliance.UI;
using Names = Vrelworks.Framework.Services.Compliance.ComplianceServiceConsts.Analytics;

namespace Vrelworks.Framework.Services.Compliance;

/// <content>Deletion of the player's data, first on the servers and then on this device.</content>
public sealed partial class PrivacySettingsAdapter
{
    public bool IsDeletionPending => PendingDeletion.Exists(Services.Persistency);

    public void ResumeDeletion(IDialogManager dialogManager, Action onFailed)
    {
        logger.Warn("The program ended before the servers had deleted the player's data. Sending the request again...");
        dialogManager.EnqueueLoading();
        SafeInvoker.FireAndForget(RequestDeletion(dialogManager, onFailed));
    }

    public void EnqueueDeletePersonalDataDialog(IDialogManager dialogManager, Action? onDismiss, Action? onError)
    {
        dialogManager.EnqueueDeletePersonalDataDialog(
            result =>
            {
                if (result.ResultType != ResultType.Success)
                {
                    logger.Debug("DeletePersonalDataDialog has been dismissed with result: {0}", result.ResultType);
                    onDismiss?.Invoke();
                    return;
                }

                Track(Names.DeletePersonalData, Names.ConfirmFirst);
                logger.Debug("DeletePersonalDataDialog deleted needs to be confirmed.");
                dialogManager.EnqueueDeletePersonalDataConfirmationDialog(
                    confirmation => HandleConfirmation(confirmation, dialogManager, onDismiss, onError), onDismiss);
            },
            onDismiss);
    }

    private void HandleConfirmation(Result result, IDialogManager dialogManager, Action? onDismiss, Action? onError)
    {
        if (result.ResultType != ResultType.Success)
        {
            logger.Debug("DeletePersonalData Dialog has dismissed with result {0}", result.ResultType);
            onDismiss?.Invoke();
            return;
        }

        logger.Debug("DeletePersonalData has been confirmed");
        Track(Names.DeletePersonalData, Names.ConfirmSecond);
        dialogManager.EnqueueLoading();
        bool? hasConsented = _gdprAdapter is { IsApplicable: true } ? _gdprAdapter.Consent == ConsentStatus.Accept : null;
        PendingDeletion.Save(Services.Persistency, hasConsented);

        // The acceptance of the terms must reach the backend before the deletion. If it arrived later, the backend would store data about
        // the player again.
        _tosAdapter!.SyncIfNecessary(isSynchronized =>
        {
            if (!isSynchronized)
            {
                logger.Error("TOS Synchronization is not complete.");
                PendingDeletion.Cancel(Services.Persistency);
                dialogManager.EnqueueErrorDialog(ErrorType.ConnectionError, onError);
                return;
            }

            PendingDeletion.BlockOtherRequests();
            SafeInvoker.FireAndForget(RequestDeletion(dialogManager, onError));
        });
    }

    private async Task RequestDeletion(IDialogManager dialogManager, Action? onError)
    {
        try
        {
            await WaitForSentChoices();
            foreach (var accountId in FindAbandonedAccountIds())
            {
                await RequestAccountDeletion(accountId);
            }

            await RequestAccountDeletion();
        }
        catch (Exception e)
        {
            logger.Error("Cannot delete the player's data: " + e.Message);

            // The servers may have deleted the data even though the response was lost. So the player's choices must be sent again.
            IComplianceAdapter?[] adapters = [_tosAdapter, _gdprAdapter, _ccpaAdapter, _ageGateAdapter];
            foreach (var adapter in adapters)
            {
                adapter?.MarkAsResynchronize();
            }

            PendingDeletion.Cancel(Services.Persistency);
            dialogManager.EnqueueErrorDialog(ErrorType.Default, onError);
            return;
        }

        FinishDeletion(dialogManager);
    }

    /// <summary>Waits until all requests that contain the player's choices have ended.</summary>
    /// <remarks>If a choice reached the backend after the deletion, the backend would store data about the player again.</remarks>
    private async Task WaitForSentChoices()
    {
        IComplianceAdapter?[] adapters = [_gdprAdapter, _ccpaAdapter, _ageGateAdapter];
        foreach (var adapter in adapters)
        {
            if (adapter?.ShouldSynchronize() == true)
            {
                // Waits for the request that is already running. A new request is blocked and fails immediately.
                await ComplianceServiceInternal.Synchronize(adapter);
            }
        }
    }

    /// <param name="accountId">The ID of an earlier account, or null for the player's current account.</param>
    private Task RequestAccountDeletion(
        string? accountId = null) => URApiInternalAbstract.ToTask<PostDeletePersonalDataResponse>((onSuccess, onFail) =>
        Rest.PostDeletePersonalData(
            _tosAdapter!.IsAccepted, PendingDeletion.GetConsent(Services.Persistency), onSuccess, onFail, accountId));

    /// <summary>
    /// Returns the IDs of earlier anonymous accounts, including those that the player has signed out of. Only this device knows these IDs,
    /// so only this device can request their deletion.
    /// </summary>
    /// <remarks>Other accounts are not included, because they may belong to other people.</remarks>
    private IEnumerable<string> FindAbandonedAccountIds()
    {
        try
        {
            var currentAccountId = Services.Persistency.GetString(ComplianceServiceConsts.PersistencyComplianceQidValue, null);
            var accountStore = Services.QdkService.Qdk?.Get<AccountStoreBase>();
            var accounts = accountStore?.GetAccounts() ?? [];
            return accounts
                .Where(static account => account is { IsAnonymous: true, GameAccount: not null })
                .Select(static account => $"{account.GameAccount!.PlayerId}")
                .Union(accountStore?.GetDeletedAnonymousPlayerIds() ?? [])
                .Where(accountId => accountId != currentAccountId);
        }
        catch (Exception e)
        {
            logger.Error("The accounts of this device cannot be read.", e);
            return [];
        }
    }

    private void FinishDeletion(IDialogManager dialogManager)
    {
        logger.Warn("Deleting everything...");
        DeleteLocalData();
        dialogManager.ClearQueue();
        dialogManager.EnqueueDeletePersonalDataSuccessDialog(() =>
        {
            Track(Names.DeletePersonalData, Names.Ok);
            PlatformLayer.Quit();
        });

        // Also quits if the player does not close the dialog.
        SceneAttachment.AttachCoroutine(QuitAfterDelay());

        System.Collections.IEnumerator QuitAfterDelay()
        {
            yield return Wait.RealSeconds(ComplianceServiceConsts.WaitTimeBeforeClose);
            PlatformLayer.Quit();
        }
    }

    private void DeleteLocalData()
    {
        logger.Warn("Deleting all data and caches...");

        // Each step runs even if an earlier one has failed.
        var isEverythingDeleted = TryDelete("Stored data deletion", DataDeletion.Start);
        isEverythingDeleted &= TryDelete("Cache deletion", Cache.DeleteAll);
        isEverythingDeleted &= TryDelete("CMP data deletion", Services.CMPService.DeleteAll);
        isEverythingDeleted &= TryDelete("Deletion", () => deleteDataCallback?.Invoke());
        if (isEverythingDeleted && TryDelete("Completion", DataDeletion.Complete))
        {
            logger.Warn("Deletion got completed");
        }
        else
        {
            logger.Error("Some data could not be deleted. The next start deletes the rest.");
        }

        bool TryDelete(string stepName, Action delete)
        {
            try
            {
                delete();
                return true;
            }
            catch (Exception e)
            {
                logger.Error($"{stepName} has failed with an exception: {e.Message}", e);
                return false;
            }
        }
    }
}
