namespace Vrelworks.Framework.Services.Compliance.UI;

/// <summary>Puts each kind of dialog into the queue.</summary>
public sealed partial class DialogManager
{
    private readonly WrittenTexts _written = new();

    public void EnqueueLoading() => Enqueue(new LoadingDialog(), isUrgent: true);

    public void EnqueueCallback(Action<Action> callback, float dequeueExecutionDelayInSeconds = 0)
    {
        ArgumentNullException.ThrowIfNull(callback);
        Enqueue(new NoopDialog(dialog => callback(() => Leave(dialog, dequeueExecutionDelayInSeconds))));
    }

    public void EnqueueTOSDialog(bool isLegalAmendedSinceClientAccepts, Action<Result>? onResult) =>
        Enqueue(new TOSDialog(isLegalAmendedSinceClientAccepts) { OnResult = onResult }, isUrgent: true);

    public void EnqueueVPPADialog(Action<Result>? onResult) => Enqueue(new VPPADialog { OnResult = onResult }, isUrgent: true);

    public void EnqueueErrorDialog(ErrorType errorType, Action? onDismiss = null) =>
        Enqueue(new ErrorDialog(errorType) { OnDismiss = onDismiss }, isUrgent: true);

    public void EnqueuePolicyChangeDialog(
        Func<PolicyChangeDialogLocalizationKeys, string?> getLocalization, Action? onTapLink, Action? onOpen, Action? onDismiss) =>
        Enqueue(new PolicyChangeDialog(getLocalization)
        {
            OnOpen = onOpen,
            OnResult = result =>
            {
                if (result.ResultType == ResultType.Success)
                {
                    onTapLink?.Invoke();
                }

                onDismiss?.Invoke();
            },
        });

    public void EnqueueGDPRDialog(ConsentStatus consent, Action<GDPRConsentDialogResult>? onResult, bool allowDeny) =>
        Enqueue(new GDPRDialog(consent, allowDeny) { OnResult = onResult });

    public void EnqueueCCPAConsentDialog(ConsentStatus consent, Action<CCPAConsentDialogResult>? onResult) =>
        Enqueue(new CCPAConsentDialog(consent) { OnResult = onResult }, isUrgent: true);

    public void EnqueueCMPDialog(ICMPScreens service, Action? onDismiss) =>
        Enqueue(new CMPDialog(service, settingsDialog: false) { OnResult = _ => onDismiss?.Invoke() });

    public void EnqueueCMPSettingsDialog(ICMPScreens service, Action? onDismiss, Action? onFailedToShow) =>
        Enqueue(new CMPDialog(service, settingsDialog: true)
        {
            OnResult = result => (result.ResultType == ResultType.Error ? onFailedToShow : onDismiss)?.Invoke(),
        });

    public void EnqueueAgeSelectionDialog(IReadOnlyList<string> ageOptions, Action<AgeSelectionDialogResult>? onResult, bool priorityQueue)
    {
        if (ageOptions.Count == 0 || ageOptions.Any(string.IsNullOrEmpty))
        {
            _logger.Warn(
                "Age Selection Dialog options is invalid: '{0}'",
                "Selection Dialog Options is either null or an empty array or one of element is null or empty string.");
        }

        Enqueue(new AgeSelectionDialog(ageOptions) { OnResult = onResult }, priorityQueue);
    }

    public void EnqueueHardAgeGateDialog(long? cooldownWillExpireAt, Action<HardAgeGateDialogResult>? onResult, bool priorityQueue) =>
        Enqueue(new HardAgeGateDialog(cooldownWillExpireAt) { OnResult = onResult }, priorityQueue);

    public void EnqueuePrivacySettingsDialog(bool isGDPREnabled, bool isCCPAEnabled, Action<PrivacySettingsDialogResult>? onResult, bool priorityQueue) =>
        Enqueue(
            new PrivacySettingsDialog(isGDPREnabled, isCCPAEnabled)
            {
                OnResult = onResult,
                OnDismiss = () => onResult?.Invoke(PrivacySettingsDialogResult.Dismissed()),
            },
            priorityQueue);

    public void EnqueueShowPersonalDataDialog(Action<ShowPersonalDataDialogResult>? onResult, Action? onDismiss) =>
        Enqueue(
            new ShowPersonalDataDialog(_written)
            {
                OnResult = onResult,
                OnDismiss = onDismiss,
                Navigating = DialogNavigatingOptions.CheckConnectivityBeforeResult,
            },
            isUrgent: true);

    public void EnqueueShowPersonalDataConfirmationDialog(string email, Action<ShowPersonalDataDialogResult>? onResult, Action? onDismiss) =>
        Enqueue(
            new ShowPersonalDataConfirmationDialog(email, _written)
            {
                OnResult = onResult,
                OnDismiss = onDismiss,
                Navigating = DialogNavigatingOptions.CheckConnectivityBeforeResult,
            },
            isUrgent: true);

    public void EnqueueShowPersonalDataSuccessDialog(Action? onDismiss) =>
        Enqueue(new ShowPersonalDataSuccessDialog { OnDismiss = onDismiss }, isUrgent: true);

    public void EnqueueDeletePersonalDataDialog(Action<Result>? onResult, Action? onDismiss) =>
        Enqueue(
            new DeletePersonalDataDialog
            {
                OnResult = onResult,
                OnDismiss = onDismiss,
                Navigating = DialogNavigatingOptions.CheckConnectivityBeforeResult,
            },
            isUrgent: true);

    public void EnqueueDeletePersonalDataConfirmationDialog(Action<Result>? onResult, Action? onDismiss) =>
        Enqueue(
            new DeletePersonalDataConfirmationDialog
            {
                OnResult = onResult,
                OnDismiss = onDismiss,
                Navigating = DialogNavigatingOptions.CheckConnectivityBeforeResult | DialogNavigatingOptions.DontExecuteQueueAfterDismiss,
            },
            isUrgent: true);

    public void EnqueueDeletePersonalDataSuccessDialog(Action? onDismiss) =>
        Enqueue(new DeletePersonalDataSuccessDialog { OnDismiss = onDismiss }, isUrgent: true);

    private void Leave(NoopDialog dialog, float delay)
    {
        if (_current != dialog)
        {
            return;
        }

        Release(dialog);
        if (delay > 0)
        {
            ComplianceInvokingUtils.InvokeAfterSomeTime(OpenNext, delay);
        }
        else
        {
            OpenNext();
        }
    }
}
