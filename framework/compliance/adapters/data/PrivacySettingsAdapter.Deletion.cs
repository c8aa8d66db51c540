using Nexo;
using Vrelworks.Framework.Core.Caching;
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

    private void AskToForget(IDialogManager dialogManager, Action? onError)
    {
        try
        {
            Rest.PostDeletePersonalData(
                _terms!.IsAccepted, DeletionWish.ConsentIn(ServiceProvider.Persistency), _ => Finish(dialogManager), error => Stay(error.ErrorMessage));
        }
        catch (Exception e)
        {
            Stay(e.Message);
        }

        void Stay(string? reason)
        {
            logger.Error("The player's data could not be deleted: " + reason);

            // Perhaps they were, and only the answer is lost. So the servers learn anew what he has decided.
            Array.ForEach<IComplianceAdapter?>([_terms, _gdpr, _ccpa, _ageGate], static adapter => adapter?.MarkAsResynchronize());
            DeletionWish.Drop(ServiceProvider.Persistency);
            dialogManager.EnqueueErrorDialog(ErrorType.Default, onError);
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
        if (Try("Stored data deletion", Erasure.Begin)
            & Try("Cache deletion", Cache.DeleteAll)
            & Try("CMP data deletion", ServiceProvider.CMPService.DeleteAll)
            & Try("Deletion", () => deleteDataCallback?.Invoke())
            && Try("Completion", Erasure.End))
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
