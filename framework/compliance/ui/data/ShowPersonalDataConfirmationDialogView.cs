using Kit;
using Nexo;
using Outside;

namespace Vrelworks.Framework.Services.Compliance.UI;

/// <summary>Asks for the code that was sent to the player's address.</summary>
internal sealed class ShowPersonalDataConfirmationDialogView : PersonalDataView, IShowPersonalDataDialogView
{
    private string? _email;

    public event EventHandler? OnDismiss;

    public event EventHandler<string>? OnSubmitCode;

    public event EventHandler? OnRequestNewCode;

    public void SetEmail(string? email, bool isRefused) => (_email, IsWrong) = (email, isRefused);

    protected override UiBuilder Build() => Window(
        Text(LocalizationKeys.ShowPersonalDataConfirmation_Title),
        () => OnDismiss?.Invoke(this, EventArgs.Empty),
        Reading(Text(LocalizationKeys.ShowPersonalDataConfirmation_Body)),
        Line(
            Text(LocalizationKeys.ShowPersonalDataConfirmation_Code),
            Text(LocalizationKeys.ShowPersonalDataConfirmation_CodeMessage),
            Envelope(() => PlatformServices.Mailbox.Open(string.IsNullOrEmpty(_email) ? null : _email, Write))),
        Ui.Answers(
            Ui.Button(Text(LocalizationKeys.ShowPersonalDataConfirmation_RequestNewCode), Styles.Wood)
                .OnClick(() => OnRequestNewCode?.Invoke(this, EventArgs.Empty)),
            Ui.Button(Text(LocalizationKeys.ShowPersonalDataConfirmation_Submit), Styles.Green).OnClick(OnSubmit)));

    private void OnSubmit()
    {
        if (Written.Length > 0)
        {
            OnSubmitCode?.Invoke(this, Written);
        }
        else
        {
            Refuse();
        }
    }
}
