namespace Vrelworks.Framework.Services.Compliance.UI;

/// <summary>
/// Shows the dialogs of the compliance service one at a time. What the player answers reaches the caller one frame later, when the dialog
/// has closed; an intermediate answer leaves it open. A question that cannot be put is answered with <see cref="ResultType.Error"/>.
/// </summary>
public interface IDialogManager
{
    /// <summary>The dialog that is open, if any.</summary>
    IDialogBase? Current { get; }

    /// <summary>Whether the player is being asked something, or will be next.</summary>
    bool IsAsking { get; }

    /// <summary>Makes the place for dialogs.</summary>
    /// <exception cref="InvalidOperationException">It cannot be made.</exception>
    void Initialize();

    /// <summary>Takes the place for dialogs away, with all that is in it.</summary>
    void Destroy();

    /// <summary>Lets the player wait until the next dialog opens or this one is dismissed.</summary>
    void EnqueueLoading();

    /// <summary>Closes the open dialog without an answer.</summary>
    void Dismiss();

    /// <summary>Forgets the waiting dialogs; the open one stays.</summary>
    void ClearQueue();

    /// <summary>After the dialog that closes next, the waiting ones wait on until another one is added.</summary>
    void HoldQueue();

    /// <summary>The names of the waiting dialogs, the next one first.</summary>
    string[] GetQueuedDialogNames();

    void SetIsPrototype(bool value);

    /// <summary>Lets something else than a dialog take its turn in the queue.</summary>
    /// <param name="callback">Is handed what it calls when it has ended.</param>
    /// <param name="dequeueExecutionDelayInSeconds">Of game time, until the next dialog.</param>
    void EnqueueCallback(Action<Action> callback, float dequeueExecutionDelayInSeconds = 0);

    void EnqueueTOSDialog(bool isLegalAmendedSinceClientAccepts, Action<Result>? onResult);

    /// <param name="config">Has the age groups.</param>
    /// <param name="onResult">Told each choice as <see cref="ResultType.Deferred"/>, and the last one as a success.</param>
    /// <param name="priorityQueue">Whether it goes ahead of what is waiting.</param>
    void EnqueueAgeSelectionDialog(PallixUKAADCConfig config, Action<AgeSelectionDialogResult>? onResult, bool priorityQueue);

    /// <param name="userId">The player who is held.</param>
    /// <param name="cooldownWillExpireAt">Seconds since 1970; until then the age cannot be corrected.</param>
    /// <param name="onResult">Told the end of that time as <see cref="ResultType.Deferred"/>, and the wish to correct the age as a success.</param>
    /// <param name="priorityQueue">Whether it goes ahead of what is waiting.</param>
    void EnqueueHardAgeGateDialog(string userId, long? cooldownWillExpireAt, Action<HardAgeGateDialogResult>? onResult, bool priorityQueue);

    void EnqueueErrorDialog(ErrorType errorType, Action? onDismiss = null);

    void EnqueueCMPDialog(ICMPScreens service, Action? onDismiss);

    void EnqueueCMPSettingsDialog(ICMPScreens service, Action? onDismiss, Action? onFailedToShow);

    /// <param name="consent">What holds now.</param>
    /// <param name="onResult">Told a success when the player's data may be sold or shared, <see cref="ResultType.Dismissed"/> when not.</param>
    void EnqueueCCPAConsentDialog(ConsentStatus consent, Action<CCPAConsentDialogResult>? onResult);

    /// <summary>The menu of all that the player can see and change.</summary>
    /// <param name="ccpaConsent">What the player has said about the sale of his data.</param>
    /// <param name="onResult">Told the chosen route, or <see cref="ResultType.Dismissed"/> without one.</param>
    void EnqueuePrivacySettingsDialog(
        bool isGDPREnabled,
        bool isCCPAEnabled,
        ConsentStatus ccpaConsent,
        Action<PrivacySettingsDialogResult>? onResult,
        bool priorityQueue);

    /// <param name="showEmailError">Nobody knows an address of the player.</param>
    void EnqueueShowPersonalDataDialog(bool showEmailError, Action<ShowPersonalDataDialogResult>? onResult, Action? onDismiss);

    /// <param name="email">Where the code was sent.</param>
    /// <param name="showEmailError">The code that was written before is not the one.</param>
    void EnqueueShowPersonalDataConfirmationDialog(
        string email, bool showEmailError, Action<ShowPersonalDataDialogResult>? onResult, Action? onDismiss);

    void EnqueueShowPersonalDataSuccessDialog(Action? onDismiss);

    void EnqueueDeletePersonalDataDialog(Action<Result>? onResult, Action? onDismiss);

    void EnqueueDeletePersonalDataConfirmationDialog(Action<Result>? onResult, Action? onDismiss);

    void EnqueueDeletePersonalDataSuccessDialog(Action? onDismiss);

    /// <param name="viewController">Has the texts of the notice.</param>
    /// <param name="onTapLink">Runs before <paramref name="onDismiss"/> when the player wants to read the terms.</param>
    void EnqueuePolicyChangeDialog(
        IPolicyChangeNoticeViewController viewController, Action? onTapLink, Action? onOpen, Action? onDismiss);

    /// <param name="allowDeny">Asks with "agree" and "decline"; otherwise a switch shows what holds now.</param>
    void EnqueueGDPRDialog(ConsentStatus consent, Action<GDPRConsentDialogResult>? onResult, bool allowDeny);

    void EnqueueVPPADialog(Action<Result>? onResult);
}
