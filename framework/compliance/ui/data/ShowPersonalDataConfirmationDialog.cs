/*
 * Builds the window for entering the code and turns the player's choice into a
 * ShowPersonalDataDialogResult. The code lives in the WrittenTexts that the caller passes in, so
 * it is filled in again when another dialog is built with the same object. Submit reads it from
 * there and not from the text field.
 */
using Kit;
using Nexo;
using Outside;

namespace Vrelworks.Framework.Services.Compliance.UI;

/// <summary>Asks for the code that was sent to the player's address.</summary>
public sealed class ShowPersonalDataConfirmationDialog(string email, WrittenTexts written) : PersonalDataDialog
{
    protected override UiPart Build() => Window(
        Text(LocalizationKeys.ShowPersonalDataConfirmation_Title),
        DispatchDismissed,
        Reading(Text(LocalizationKeys.ShowPersonalDataConfirmation_Body)),
        Line(
            Text(LocalizationKeys.ShowPersonalDataConfirmation_Code),
            written.Code,
            Text(LocalizationKeys.ShowPersonalDataConfirmation_CodeMessage),
            code => written.Code = code,
            Ui.IconButton("ui/mail", Looks.Tool).OnClick(OpenLetters)),
        Ui.Answers(
            Ui.Button(Text(LocalizationKeys.ShowPersonalDataConfirmation_RequestNewCode), Looks.Wood)
                .OnClick(() => DispatchResult(ShowPersonalDataDialogResult.ResultRequestNewCode())),
            Ui.Button(Text(LocalizationKeys.ShowPersonalDataConfirmation_Submit), Looks.Green).OnClick(Submit)));

    /// <summary>
    /// An empty address is passed on as null. The callback stores the code itself, so Submit does
    /// not depend on Write raising the field's Changed event.
    /// </summary>
    private void OpenLetters() => Surroundings.Mailbox.Open(email.Length > 0 ? email : null, code =>
    {
        written.Code = code;
        Write(code);
    });

    private void Submit()
    {
        if (written.Code.Length > 0)
        {
            DispatchResult(ShowPersonalDataDialogResult.ResultSubmitCode(email, written.Code));
        }
        else
        {
            ShowMistake();
        }
    }
}
