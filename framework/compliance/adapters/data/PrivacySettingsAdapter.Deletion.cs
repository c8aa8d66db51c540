using Nexo;
using Quenza.Authentication;
using Quenza.Core.JsonUtil;
using Vrelworks.Framework.Core.Caching;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Internal;
using Vrelworks.Framework.Core.Scene;
using Vrelworks.Framework.Services.Compliance.UI;
using Names = Vrelworks.Framework.Services.Compliance.ComplianceServiceConsts.Analytics;

namespace Vrelworks.Framework.Services.Compliance;

/// <content>Deletion of the player's data, first on the servers and then on this device.</content>
public sealed partial class PrivacySettingsAdapter
{
    public bool IsDeletionPending => PendingDeletion.Exists(ServiceProvider.Persistency);

    public void ResumeDeletion(IDialogManager dialogManager, Action onFailed)
    {
        logger.Warn("The program ended before the servers had forgotten the player. Asking them again...");
        dialogManager.EnqueueLoading();
        RequestDeletion(dialogManager, onFailed);
    }

    public void EnqueueDeletePersonalDataDialog(IDialogManager dialogManager, Action? onDismiss, Action? onError) =>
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

        // The backend can delete only accounts that it knows, so it must know about the acceptance first.
        _tosAdapter!.SyncIfNecessary(isSynchronized =>
        {
            if (!isSynchronized)
            {
                logger.Error("TOS Synchronization is not complete.");
                dialogManager.EnqueueErrorDialog(ErrorType.ConnectionError, onError);
                return;
            }

            PendingDeletion.Save(ServiceProvider.Persistency, _gdprAdapter is { IsApplicable: true } ? _gdprAdapter.Consent == ConsentStatus.Accept : null);
            RequestDeletion(dialogManager, onError);
        });
    }

    private async void RequestDeletion(IDialogManager dialogManager, Action? onError)
    {
        try
        {
            foreach (var account in FindAbandonedAccountIds())
            {
                await RequestAccountDeletion(account);
            }

            await RequestAccountDeletion();
        }
        catch (Exception e)
        {
            logger.Error("The player's data could not be deleted: " + e.Message);

            // Perhaps they were, and only the answer is lost. So the servers learn anew what he has decided.
            Array.ForEach<IComplianceAdapter?>([_tosAdapter, _gdprAdapter, _ccpaAdapter, _ageGateAdapter], static adapter => adapter?.MarkAsResynchronize());
            PendingDeletion.Cancel(ServiceProvider.Persistency);
            dialogManager.EnqueueErrorDialog(ErrorType.Default, onError);
            return;
        }

        FinishDeletion(dialogManager);
    }

    /// <param name="accountId">The ID of an earlier account, or null for the player's current account.</param>
    private Task RequestAccountDeletion(string? accountId = null) => URApiInternalAbstract.AsTask<PostDeletePersonalDataResponse>((onSuccess, onFail) =>
        Rest.PostDeletePersonalData(_tosAdapter!.IsAccepted, PendingDeletion.GetConsent(ServiceProvider.Persistency), onSuccess, onFail, accountId));

    /// <summary>Returns the IDs of earlier anonymous accounts. Only this device knows them, so nobody else could request their deletion.</summary>
    /// <remarks>Other accounts are not included, because they may belong to other people.</remarks>
    private IEnumerable<string> FindAbandonedAccountIds()
    {
        try
        {
            var currentAccountId = ServiceProvider.Persistency.GetString(ComplianceServiceConsts.PersistencyComplianceQidValue, null);
            var accounts = ServiceProvider.QdkService.Qdk?.Get<AccountStoreBase>().GetAccounts() ?? [];
            return accounts.Where(static account => account is { IsAnonymous: true, GameAccount: not null })
                .Select(static account => $"{account.GameAccount!.PlayerId}").Where(id => id != currentAccountId);
        }
        catch (ParseException e)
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
        if (Try("Stored data deletion", DataDeletion.Begin)
            & Try("Cache deletion", Cache.DeleteAll)
            & Try("CMP data deletion", ServiceProvider.CMPService.DeleteAll)
            & Try("Deletion", () => deleteDataCallback?.Invoke())
            && Try("Completion", DataDeletion.End))
        {
            logger.Warn("Deletion got completed");
        }
        else
        {
            logger.Error("The rest of the data is erased at the next start.");
        }

        bool Try(string what, Action erase)
        {
            try
            {
                erase();
                return true;
            }
            catch (Exception e)
            {
                logger.Error($"{what} has failed with an exception: {e.Message}", e);
                return false;
            }
        }
    }
}
