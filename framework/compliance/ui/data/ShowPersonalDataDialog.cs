using System.Text.RegularExpressions;
using Kit;
using Nexo;

namespace Vrelworks.Framework.Services.Compliance.UI;

/// <summary>Asks for the address to which the way to the player's data is sent.</summary>
public sealed partial class ShowPersonalDataDialog(WrittenTexts written) : PersonalDataDialog
{
    private bool HasAddress => Address().IsMatch(written.Email);

    protected override UiPart Build() => Window(
        Text(LocalizationKeys.ShowPersonalData_Title),
        DispatchDismissed,
        Reading(Text(LocalizationKeys.ShowPersonalData_Body)),
        Line(Text(LocalizationKeys.ShowPersonalData_EmailTitle), written.Email, Text(LocalizationKeys.ShowPersonalData_EmailMessage), text => written.Email = text),
        Ui.Answers(
            Ui.Button(Text(LocalizationKeys.ShowPersonalData_EnterCode), Looks.Wood).OnClick(EnterCode),
            Ui.Button(Text(LocalizationKeys.ShowPersonalData_Submit), Looks.Green).OnClick(Submit)));

    private void EnterCode() => DispatchResult(ShowPersonalDataDialogResult.ResultEnterCode(HasAddress ? written.Email : null));

    private void Submit()
    {
        if (HasAddress)
        {
            DispatchResult(ShowPersonalDataDialogResult.ResultSubmitEmail(written.Email));
        }
        else
        {
            ShowMistake();
        }
    }

    [GeneratedRegex(@"^[\w.-]+@([\w-]+\.)+[\w-]{2,4}\z")]
    private static partial Regex Address();
}
