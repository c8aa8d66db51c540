using Kit;
using Nexo;
using Quenza.Authentication;

namespace Vrelworks.Framework.Services.Compliance.UI;

/// <summary>Asks for the player's e-mail address. A code that gives them access to their data is sent to this address.</summary>
internal sealed class ShowPersonalDataDialogView : PersonalDataView, IShowPersonalDataDialogView
{
    public event EventHandler? OnDismiss;

    public event EventHandler<string>? OnSubmitEmail;

    public event EventHandler<string?>? OnEnterCode;

    /// <summary>Whether the player has entered a valid e-mail address. The host name must contain a dot.</summary>
    private bool HasValidEmail =>
        AuthenticationFlowUtils.IsValidEmail(EnteredText) && EnteredText.LastIndexOf('.') > EnteredText.LastIndexOf('@');

    public void SetEmail(string? email, bool isRejected) => IsInvalid = isRejected;

    protected override UiBuilder Build()
    {
        var codeButton = Ui.Button(Text(LocalizationKeys.ShowPersonalData_EnterCode), Styles.Wood).OnClick(OnEnterCodeClicked);
        var submitButton = Ui.Button(Text(LocalizationKeys.ShowPersonalData_Submit), Styles.Green).OnClick(OnSubmit);
        return Window(
            Text(LocalizationKeys.ShowPersonalData_Title),
            onClose: () => OnDismiss?.Invoke(this, EventArgs.Empty),
            LongText(Text(LocalizationKeys.ShowPersonalData_Body)),
            BuildLabelledField(Text(LocalizationKeys.ShowPersonalData_EmailTitle), Text(LocalizationKeys.ShowPersonalData_EmailMessage)),
            Ui.DialogButtons(codeButton, submitButton));
    }

    private void OnEnterCodeClicked() => OnEnterCode?.Invoke(this, HasValidEmail ? EnteredText : null);

    private void OnSubmit()
    {
        if (HasValidEmail)
        {
            OnSubmitEmail?.Invoke(this, EnteredText);
        }
        else
        {
            RejectInput();
        }
    }
}
