/*
 * Defines the deletion steps as separate dialogs that build their own windows. Both questions
 * share one layout and differ only in their texts, while the last step is a plain message. The
 * dialogs only report the player's answer and delete nothing themselves, so the code that opens
 * them has to act on a success.
 */
using Kit;
using Nexo;

namespace Vrelworks.Framework.Services.Compliance.UI;

/// <summary>A step on the way to the end of all that is known about the player.</summary>
public abstract class DeletionDialog : DialogDismissibleAbstract<Result>
{
    /// <summary>
    /// The steps share this name, so the name alone does not tell them apart in analytics.
    /// </summary>
    public override string TrackEventName => "delete_my_data";

    /// <summary>
    /// The arguments are localization keys, which are looked up here. Yes dispatches
    /// Result.Success, while cancelling or closing the window dispatches a dismissal and no result.
    /// Both questions give the same success, so the receiver must know which dialog it came from.
    /// </summary>
    protected UiPart Question(string title, string body, string question, string yes, string cancel) => Window(
        Text(title),
        DispatchDismissed,
        Reading(Text(body)),
        Headline(Text(question)),
        Ui.Answers(
            Ui.Button(Text(yes), Looks.Orange).OnClick(() => DispatchResult(Result.Success())),
            Ui.Button(Text(cancel), Looks.Green).OnClick(DispatchDismissed)));
}

/// <summary>Asks whether the player's data shall be deleted.</summary>
public sealed class DeletePersonalDataDialog : DeletionDialog
{
    protected override UiPart Build() => Question(
        LocalizationKeys.DeletePersonalData_Title,
        LocalizationKeys.DeletePersonalData_Body,
        LocalizationKeys.DeletePersonalData_ConfirmationBody,
        LocalizationKeys.DeletePersonalData_Yes,
        LocalizationKeys.DeletePersonalData_Cancel);
}

/// <summary>Asks a second time, because there is no way back.</summary>
public sealed class DeletePersonalDataConfirmationDialog : DeletionDialog
{
    protected override UiPart Build() => Question(
        LocalizationKeys.DeletePersonalDataConfirmation_Title,
        LocalizationKeys.DeletePersonalDataConfirmation_Body,
        LocalizationKeys.DeletePersonalDataConfirmation_ConfirmationBody,
        LocalizationKeys.DeletePersonalDataConfirmation_Yes,
        LocalizationKeys.DeletePersonalDataConfirmation_Cancel);
}

/// <summary>Says goodbye.</summary>
public sealed class DeletePersonalDataSuccessDialog : DeletionDialog
{
    /// <summary>
    /// Unlike Question, Message is given texts that are already looked up. Its action is a
    /// dismissal, so do not wait for a success from this step.
    /// </summary>
    protected override UiPart Build() => Message(
        Text(LocalizationKeys.DeletePersonalDataSuccess_Title),
        Text(LocalizationKeys.DeletePersonalDataSuccess_Body),
        Text(LocalizationKeys.DeletePersonalDataSuccess_Ok),
        DispatchDismissed);
}
