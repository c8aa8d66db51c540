using Kit;
using Nexo;

namespace Vrelworks.Framework.Services.Compliance.UI;

/// <summary>Asks for the code that was sent to the player's address.</summary>
public sealed class ShowPersonalDataConfirmationDialog(string email, WrittenTexts written) : PersonalDataDialog
{
    protected override UiPart Build() => Window(
        Text(LocalizationKeys.ShowPersonalDataConfirmation_Title),
        DispatchDismissed,
        Reading(Text(LocalizationKeys.ShowPersonalDataConfirmation_Body)),
        Line(Text(LocalizationKeys.ShowPersonalDataConfirmation_Code), written.Code, Text(LocalizationKeys.ShowPersonalDataConfirmation_CodeMessage), text => written.Code = text),
        Ui.Answers(
            Ui.Button(Text(LocalizationKeys.ShowPersonalDataConfirmation_RequestNewCode), Looks.Wood)
                .OnClick(() => DispatchResult(ShowPersonalDataDialogResult.ResultRequestNewCode())),
            Ui.Button(Text(LocalizationKeys.ShowPersonalDataConfirmation_Submit), Looks.Green).OnClick(Submit)));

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
