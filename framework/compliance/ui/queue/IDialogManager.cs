namespace Vrelworks.Framework.Services.Compliance.UI;

/// <summary>Shows the dialogs of the compliance service one at a time.</summary>
/// <remarks>
/// The result of a dialog reaches the caller one frame later, when the dialog has closed. After a <see cref="ResultType.Deferred"/> result,
/// the dialog stays open. If a dialog cannot be shown, its result is <see cref="ResultType.Error"/>.
/// </remarks>
public interface IDialogManager
{
    /// <summary>The open dialog, or null if there is none.</summary>
    IDialogBase? Current { get; }

    /// <summary>Whether a dialog is open or in the queue, apart from the loading dialog.</summary>
    bool HasPendingDialog { get; }

    /// <summary>Creates the root view in which the dialogs are shown.</summary>
    /// <exception cref="InvalidOperationException">The root view cannot be created.</exception>
    void Initialize();

    /// <summary>Destroys the root view with all dialogs in it.</summary>
    void Destroy();

    /// <summary>
    /// Shows the loading dialog, which blocks the player's input until the next dialog opens or <see cref="Dismiss"/> is called.
    /// </summary>
    void EnqueueLoading();

    /// <summary>Closes the open dialog without a result.</summary>
    void Dismiss();

    /// <summary>Removes all dialogs from the queue. The open dialog stays open.</summary>
    void ClearQueue();

    /// <summary>Keeps the queue waiting after the next dialog has closed, until another dialog is added.</summary>
    void HoldQueue();

    /// <summary>Returns the names of the dialogs in the queue, starting with the next one.</summary>
    string[] GetQueuedDialogNames();

    void SetIsPrototype(bool value);

    /// <summary>Adds a callback to the dialog queue. When its turn comes, it runs before the next dialog opens.</summary>
    /// <param name="callback">Receives an action, which it must call when it has finished.</param>
    /// <param name="dequeueExecutionDelayInSeconds">The delay before the next dialog opens, in seconds of game time.</param>
    void EnqueueCallback(Action<Action> callback, float dequeueExecutionDelayInSeconds = 0);

    void EnqueueTOSDialog(bool isLegalAmendedSinceClientAccepts, Action<Result>? onResult);

    /// <param name="config">Contains the age ranges.</param>
    /// <param name="onResult">
    /// Called with <see cref="ResultType.Deferred"/> for each selection, and with <see cref="ResultType.Success"/> for the last one.
    /// </param>
    /// <param name="priorityQueue">Whether to add the dialog to the front of the queue.</param>
    void EnqueueAgeSelectionDialog(PallixUKAADCConfig config, Action<AgeSelectionDialogResult>? onResult, bool priorityQueue);

    /// <param name="userId">The ID of the player who is too young.</param>
    /// <param name="cooldownWillExpireAt">When the player may correct their age, in seconds since 1970. Null means immediately.</param>
    /// <param name="onResult">
    /// Called with <see cref="ResultType.Deferred"/> after the cooldown, and with <see cref="ResultType.Success"/> to correct the age.
    /// </param>
    /// <param name="priorityQueue">Whether to add the dialog to the front of the queue.</param>
    void EnqueueHardAgeGateDialog(string userId, long? cooldownWillExpireAt, Action<HardAgeGateDialogResult>? onResult, bool priorityQueue);

    void EnqueueErrorDialog(ErrorType errorType, Action? onDismiss = null);

    void EnqueueCMPDialog(ICMPScreens service, Action? onDismiss);

    void EnqueueCMPSettingsDialog(ICMPScreens service, Action? onDismiss, Action? onFailedToShow);

    /// <param name="consent">The player's current choice.</param>
    /// <param name="onResult">
    /// Called with <see cref="ResultType.Deferred"/> each time the player uses the switch. When they close the dialog, called with
    /// <see cref="ResultType.Success"/> if their data may be sold or shared, otherwise with <see cref="ResultType.Dismissed"/>.
    /// </param>
    void EnqueueCCPAConsentDialog(ConsentStatus consent, Action<CCPAConsentDialogResult>? onResult);

    /// <summary>Shows the privacy settings, in which the player can view and change their data and consents.</summary>
    /// <param name="ccpaConsent">The player's current choice about the sale of their data.</param>
    /// <param name="onResult">
    /// Called with the selected entry, or with <see cref="ResultType.Dismissed"/> if the player closes the settings.
    /// </param>
    void EnqueuePrivacySettingsDialog(
        bool isGDPREnabled,
        bool isCCPAEnabled,
        ConsentStatus ccpaConsent,
        Action<PrivacySettingsDialogResult>? onResult,
        bool priorityQueue);

    /// <param name="showEmailError">Whether to show that the player's e-mail address is unknown.</param>
    void EnqueueShowPersonalDataDialog(bool showEmailError, Action<ShowPersonalDataDialogResult>? onResult, Action? onDismiss);

    /// <param name="email">The e-mail address to which the code was sent.</param>
    /// <param name="showEmailError">Whether to show that the previously entered code was wrong.</param>
    void EnqueueShowPersonalDataConfirmationDialog(
        string email, bool showEmailError, Action<ShowPersonalDataDialogResult>? onResult, Action? onDismiss);

    void EnqueueShowPersonalDataSuccessDialog(Action? onDismiss);

    void EnqueueDeletePersonalDataDialog(Action<Result>? onResult, Action? onDismiss);

    void EnqueueDeletePersonalDataConfirmationDialog(Action<Result>? onResult, Action? onDismiss);

    void EnqueueDeletePersonalDataSuccessDialog(Action? onDismiss);

    /// <param name="viewController">Provides the notice texts.</param>
    /// <param name="onTapLink">Called before <paramref name="onDismiss"/> if the player opens the link.</param>
    void EnqueuePolicyChangeDialog(
        IPolicyChangeNoticeViewController viewController, Action? onTapLink, Action? onOpen, Action? onDismiss);

    /// <param name="allowDeny">Whether to show the buttons "agree" and "decline" instead of a switch with the current choice.</param>
    void EnqueueGDPRDialog(ConsentStatus consent, Action<GDPRConsentDialogResult>? onResult, bool allowDeny);

    void EnqueueVPPADialog(Action<Result>? onResult);
}
