using Kit;
using Nexo;
using Quenza.Authentication;

namespace Vrelworks.Framework.Services.Compliance.UI;

/// <summary>Asks for the address to which the way to the player's data is sent.</summary>
internal sealed class ShowPersonalDataDialogView : PersonalDataView, IShowPersonalDataDialogView
{
    public event EventHandler? OnDismiss;

    public event EventHandler<string>? OnSubmitEmail;

    public event EventHandler<string?>? OnEnterCode;

    /// <summary>Whether a letter can get there: no host on the internet has a name without a dot.</summary>
    private bool HasAddress => AuthenticationFlowUtils.IsValidEmail(Written) && Written.LastIndexOf('.') > Written.LastIndexOf('@');

    public void SetEmail(string? email, bool isRefused) => IsWrong = isRefused;

    protected override UiBuilder Build() => Window(
        Text(LocalizationKeys.ShowPersonalData_Title),
        () => OnDismiss?.Invoke(this, EventArgs.Empty),
        Reading(Text(LocalizationKeys.ShowPersonalData_Body)),
        Line(Text(LocalizationKeys.ShowPersonalData_EmailTitle), Text(LocalizationKeys.ShowPersonalData_EmailMessage)),
        Ui.Answers(
            Ui.Button(Text(LocalizationKeys.ShowPersonalData_EnterCode), Styles.Wood).OnClick(OnEnterCodeClicked),
            Ui.Button(Text(LocalizationKeys.ShowPersonalData_Submit), Styles.Green).OnClick(OnSubmit)));

    private void OnEnterCodeClicked() => OnEnterCode?.Invoke(this, HasAddress ? Written : null);

    private void OnSubmit()
    {
        if (HasAddress)
        {
            OnSubmitEmail?.Invoke(this, Written);
        }
        else
        {
            Refuse();
        }
    }
}
