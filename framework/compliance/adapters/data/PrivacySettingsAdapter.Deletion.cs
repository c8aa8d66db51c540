using Nexo;
using Quenza.Authentication;
using Quenza.Core.JsonUtil;
using Vrelworks.Framework.Core.Caching;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Internal;
using Vrelworks.Framework.Core.Scene;
using Vrelworks.Framework.Services.Compliance.UI;
using Names = Vrelworks.Framework.Services.Compliance.ComplianceServiceConsts.Analytics;

namespace Vrelworks.Framework.Services.Compliance;

/// <summary>The end of all that is known about the player: first on the servers, then on this device.</summary>
public sealed partial class PrivacySettingsAdapter
{
    public bool IsDeletionOpen => DeletionWish.IsOpen(ServiceProvider.Persistency);

    public void FinishDeletion(IDialogManager dialogManager, Action onStay)
    {
        logger.Warn("The program ended before the servers had forgotten the player. Asking them again...");
        dialogManager.EnqueueLoading();
        AskToForget(dialogManager, onStay);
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

        // The backend can only forget whom it knows.
        _terms!.SyncIfNecessary(isSynchronized =>
        {
            if (!isSynchronized)
            {
                logger.Error("TOS Synchronization is not complete.");
                dialogManager.EnqueueErrorDialog(ErrorType.ConnectionError, onError);
                return;
            }

            DeletionWish.Begin(ServiceProvider.Persistency, _gdpr is { IsApplicable: true } ? _gdpr.Consent == ConsentStatus.Accept : null);
            AskToForget(dialogManager, onError);
        });
    }

    private async void AskToForget(IDialogManager dialogManager, Action? onError)
    {
        try
        {
            foreach (var account in FindLeftAccounts())
            {
                await Forget(account);
            }

            await Forget();
        }
        catch (Exception e)
        {
            logger.Error("The player's data could not be deleted: " + e.Message);

            // Perhaps they were, and only the answer is lost. So the servers learn anew what he has decided.
            Array.ForEach<IComplianceAdapter?>([_terms, _gdpr, _ccpa, _ageGate], static adapter => adapter?.MarkAsResynchronize());
            DeletionWish.Drop(ServiceProvider.Persistency);
            dialogManager.EnqueueErrorDialog(ErrorType.Default, onError);
            return;
        }

        Finish(dialogManager);
    }

    /// <param name="account">Another one than the player has now.</param>
    private Task Forget(string? account = null) => URApiInternalAbstract.AsTask<PostDeletePersonalDataResponse>((onSuccess, onFail) =>
        Rest.PostDeletePersonalData(_terms!.IsAccepted, DeletionWish.ConsentIn(ServiceProvider.Persistency), onSuccess, onFail, account));

    /// <summary>Earlier accounts that only this device knows: nobody could ask for them any more. All others may be somebody else's.</summary>
    private IEnumerable<string> FindLeftAccounts()
    {
        try
        {
            var own = ServiceProvider.Persistency.GetString(ComplianceServiceConsts.PersistencyComplianceQidValue, null);
            var accounts = ServiceProvider.QdkService.Qdk?.Get<AccountStoreBase>().GetAccounts() ?? [];
            return accounts.Where(static account => account is { IsAnonymous: true, GameAccount: not null })
                .Select(static account => $"{account.GameAccount!.PlayerId}").Where(id => id != own);
        }
        catch (ParseException e)
        {
            logger.Error("The accounts of this device cannot be read.", e);
            return [];
        }
    }

    private void Finish(IDialogManager dialogManager)
    {
        logger.Warn("Deleting everything...");
        EraseDevice();
        dialogManager.ClearQueue();
        dialogManager.EnqueueDeletePersonalDataSuccessDialog(() =>
        {
            Track(Names.DeletePersonalData, Names.Ok);
            PlatformLayer.Quit();
        });
        SceneAttachment.AttachCoroutine(QuitSoon());

        System.Collections.IEnumerator QuitSoon()
        {
            yield return Wait.RealSeconds(ComplianceServiceConsts.WaitTimeBeforeClose);
            PlatformLayer.Quit();
        }
    }

    private void EraseDevice()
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
