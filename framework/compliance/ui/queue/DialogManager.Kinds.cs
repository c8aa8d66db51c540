/*
 * Turns requests for specific dialogs into queue entries that carry the dialog's options and the
 * caller's callbacks. Enqueue adds an entry at the end and EnqueuePriority at the front; both then
 * call DequeueNext, so a dialog can open before the method returns. EnqueueCallback queues a
 * function instead, which occupies _currentDialog until HandleCallbackCompleted frees it.
 * Initialize must run first, because Setup throws without a root view.
 */
namespace Vrelworks.Framework.Services.Compliance.UI;

/// <content>Methods that add one type of dialog to the queue.</content>
public sealed partial class DialogManager
{
    /// <summary>
    /// If this entry is still waiting at the front when another dialog is enqueued, Enqueue removes
    /// it, so it does not appear late.
    /// </summary>
    public void EnqueueLoading() => EnqueuePriority<LoadingDialog, Result>(NoOption.Default);

    public void EnqueueCallback(Action<Action> callback, float dequeueExecutionDelayInSeconds = 0)
    {
        ArgumentNullException.ThrowIfNull(callback);
        // DequeueNext opens nothing while this dialog is current. The completion action captures
        // the dialog so that a late or repeated call can be recognized.
        var callbackDialog = new NoopDialog(dialog => callback(() => HandleCallbackCompleted(dialog, dequeueExecutionDelayInSeconds)));
        // The factory returns the existing instance because its name contains a GUID, which the
        // entry must share.
        Enqueue(new DialogQueueData(callbackDialog.Name, () => callbackDialog), hasPriority: false);
    }

    /// <summary>
    /// Later priority entries go before earlier ones: if TOS and then VPPA are enqueued while
    /// another dialog is open, VPPA opens first.
    /// </summary>
    public void EnqueueTOSDialog(bool isLegalAmendedSinceClientAccepts, Action<Result>? onResult) =>
        EnqueuePriority<TOSDialog, Result>(new TOSDialogOptions(isLegalAmendedSinceClientAccepts), onResult);

    public void EnqueueVPPADialog(Action<Result>? onResult) =>
        EnqueuePriority<VPPADialog, Result>(new VPPADialogOptions(IsNotEmpty: true), onResult);

    /// <summary>
    /// Without onResult, CreateFor also uses onDismiss as OnFailed. ReopenAfterConnectionError
    /// relies on this to enqueue its dialog again even if the error cannot be shown.
    /// </summary>
    public void EnqueueErrorDialog(ErrorType errorType, Action? onDismiss = null) =>
        EnqueuePriority<ErrorDialog, Result>(new ErrorDialogOptions(errorType), onDismiss: onDismiss);

    public void EnqueuePolicyChangeDialog(
        IPolicyChangeNoticeViewController viewController, Action? onTapLink, Action? onOpen, Action? onDismiss) =>
        Enqueue<PolicyChangeDialog, Result>(
            new PolicyChangeDialogOptions(viewController.GetLocalization),
            result =>
            {
                if (result.ResultType == ResultType.Success)
                {
                    onTapLink?.Invoke();
                }

                // Runs for every result, including the error result that CreateFor supplies when
                // the dialog cannot be opened.
                onDismiss?.Invoke();
            },
            onOpen: onOpen);

    public void EnqueueGDPRDialog(ConsentStatus consent, Action<GDPRConsentDialogResult>? onResult, bool allowDeny) =>
        Enqueue<GDPRDialog, GDPRConsentDialogResult>(new GDPRDialogOptions(consent, allowDeny), onResult);

    public void EnqueueCCPAConsentDialog(ConsentStatus consent, Action<CCPAConsentDialogResult>? onResult) =>
        EnqueuePriority<CCPAConsentDialog, CCPAConsentDialogResult>(new CCPAConsentDialogOptions(consent), onResult);

    public void EnqueueCMPDialog(ICMPScreens service, Action? onDismiss) =>
        Enqueue<CMPDialog, Result>(new CMPDialogOptions(service, SettingsDialog: false), _ => onDismiss?.Invoke());

    public void EnqueueCMPSettingsDialog(ICMPScreens service, Action? onDismiss, Action? onFailedToShow)
    {
        Enqueue<CMPDialog, Result>(
            new CMPDialogOptions(service, SettingsDialog: true),
            result =>
            {
                // Only one of the two callbacks runs per result. EnqueueCMPDialog, in contrast,
                // calls onDismiss for errors too.
                var callback = result.ResultType == ResultType.Error ? onFailedToShow : onDismiss;
                callback?.Invoke();
            });
    }

    public void EnqueueAgeSelectionDialog(PallixUKAADCConfig config, Action<AgeSelectionDialogResult>? onResult, bool priorityQueue)
    {
        var options = new AgeSelectionDialogOptions(config.Ranges?.ToOptions() ?? [], SelectedAgeOption: null);
        // Invalid options only cause a warning; the dialog is enqueued regardless.
        if (!options.IsValid(out var errorMessage))
        {
            _logger.Warn("Age Selection Dialog options is invalid: '" + errorMessage + "'");
        }

        Enqueue(DialogQueueData.CreateFor<AgeSelectionDialog, AgeSelectionDialogResult>(options, onResult), priorityQueue);
    }

    public void EnqueueHardAgeGateDialog(
        string userId, long? cooldownWillExpireAt, Action<HardAgeGateDialogResult>? onResult, bool priorityQueue)
    {
        var options = new HardAgeGateDialogOptions(userId, cooldownWillExpireAt);
        if (!options.IsValid(out var errorMessage))
        {
            _logger.Warn("Hard Age Gate Dialog options is invalid: '" + errorMessage + "'");
        }

        Enqueue(DialogQueueData.CreateFor<HardAgeGateDialog, HardAgeGateDialogResult>(options, onResult), priorityQueue);
    }

    /// <summary>
    /// A dismissal carries no result, so the last callback converts it into Dismissed() and the
    /// caller needs only onResult. Any consent other than Accept is passed to the dialog as not
    /// selected.
    /// </summary>
    public void EnqueuePrivacySettingsDialog(
        bool isGDPREnabled,
        bool isCCPAEnabled,
        ConsentStatus ccpaConsent,
        Action<PrivacySettingsDialogResult>? onResult,
        bool priorityQueue) =>
        Enqueue(
            DialogQueueData.CreateFor<PrivacySettingsDialog, PrivacySettingsDialogResult>(
                new PrivacySettingsDialogOptions(isGDPREnabled, isCCPAEnabled, ccpaConsent == ConsentStatus.Accept),
                onResult,
                () => onResult?.Invoke(PrivacySettingsDialogResult.Dismissed())),
            priorityQueue);

    /// <summary>
    /// If the connection is missing at the final result, onResult is not called; the same dialog
    /// instance returns after an error message. Deferred results and dismissals skip this check.
    /// </summary>
    public void EnqueueShowPersonalDataDialog(bool showEmailError, Action<ShowPersonalDataDialogResult>? onResult, Action? onDismiss) =>
        EnqueuePriority<ShowPersonalDataDialog, ShowPersonalDataDialogResult>(
            ShowPersonalDataDialogOptions.Default(showEmailError),
            onResult,
            onDismiss,
            navigatingOptions: DialogNavigatingOptions.CheckConnectivityBeforeResult);

    public void EnqueueShowPersonalDataConfirmationDialog(
        string email, bool showEmailError, Action<ShowPersonalDataDialogResult>? onResult, Action? onDismiss) =>
        EnqueuePriority<ShowPersonalDataDialog, ShowPersonalDataDialogResult>(
            ShowPersonalDataDialogOptions.Confirmation(email, showEmailError),
            onResult,
            onDismiss,
            navigatingOptions: DialogNavigatingOptions.CheckConnectivityBeforeResult);

    public void EnqueueShowPersonalDataSuccessDialog(Action? onDismiss) =>
        EnqueuePriority<ShowPersonalDataDialog, ShowPersonalDataDialogResult>(
            ShowPersonalDataDialogOptions.Success(), onDismiss: onDismiss);

    public void EnqueueDeletePersonalDataDialog(Action<Result>? onResult, Action? onDismiss) =>
        EnqueuePriority<DeletePersonalDataDialog, Result>(
            DeletePersonalDataDialogOptions.Default(),
            onResult,
            onDismiss,
            navigatingOptions: DialogNavigatingOptions.CheckConnectivityBeforeResult);

    /// <summary>
    /// After a result, the queue waits so that onResult can add the follow-up dialog. With A
    /// waiting, a success dialog enqueued with priority gives [success, A], and success opens
    /// first. If onResult throws, the queue continues. ProcessDismiss does not read this flag, so
    /// it has no effect on a dismissal.
    /// </summary>
    public void EnqueueDeletePersonalDataConfirmationDialog(Action<Result>? onResult, Action? onDismiss) =>
        EnqueuePriority<DeletePersonalDataDialog, Result>(
            DeletePersonalDataDialogOptions.Confirmation(),
            onResult,
            onDismiss,
            navigatingOptions: DialogNavigatingOptions.CheckConnectivityBeforeResult | DialogNavigatingOptions.DontExecuteQueueAfterDismiss);

    public void EnqueueDeletePersonalDataSuccessDialog(Action? onDismiss) =>
        EnqueuePriority<DeletePersonalDataDialog, Result>(DeletePersonalDataDialogOptions.Success(), onDismiss: onDismiss);

    private void HandleCallbackCompleted(NoopDialog dialog, float delayInSeconds)
    {
        // Ignores a second call, and a call that arrives after Dismiss has already closed this
        // entry.
        if (_currentDialog != dialog)
        {
            return;
        }

        // Must come before DequeueNext, which returns at once while a NoopDialog is current.
        ClearCurrentDialog(dialog);
        if (delayInSeconds > 0)
        {
            // DequeueNext checks the state again after the delay, so it does nothing if the queue
            // is empty or the player must complete another dialog.
            ComplianceInvokingUtils.InvokeAfterSomeTime(DequeueNext, delayInSeconds);
        }
        else
        {
            DequeueNext();
        }
    }
}
