/*
 * Shows the field for the code and reports the player's choice through events, leaving it to the
 * listener to act on them. SetEmail has to run before Build, because its values are only stored
 * and the error state is applied while the field is built.
 */
using Kit;
using Nexo;
using Outside;

namespace Vrelworks.Framework.Services.Compliance.UI;

/// <summary>Asks for the code that was sent to the player's e-mail address.</summary>
internal sealed class ShowPersonalDataConfirmationDialogView : PersonalDataView, IShowPersonalDataDialogView
{
    private string? _email;

    public event EventHandler? OnDismiss;

    public event EventHandler<string>? OnSubmitCode;

    public event EventHandler? OnRequestNewCode;

    public void SetEmail(string? email, bool isRejected)
    {
        _email = email;
        // Sets no control: BuildLabelledField reads the flag later and then shows or hides the
        // error text.
        IsInvalid = isRejected;
    }

    protected override UiBuilder Build()
    {
        var codeField = BuildLabelledField(
            Text(LocalizationKeys.ShowPersonalDataConfirmation_Code),
            Text(LocalizationKeys.ShowPersonalDataConfirmation_CodeMessage),
            MailButton(OpenMailbox));
        var newCodeButton = Ui.Button(Text(LocalizationKeys.ShowPersonalDataConfirmation_RequestNewCode), Styles.Wood)
            .OnClick(() => OnRequestNewCode?.Invoke(this, EventArgs.Empty));
        var submitButton = Ui.Button(Text(LocalizationKeys.ShowPersonalDataConfirmation_Submit), Styles.Green).OnClick(OnSubmit);
        return Window(
            Text(LocalizationKeys.ShowPersonalDataConfirmation_Title),
            onClose: () => OnDismiss?.Invoke(this, EventArgs.Empty),
            LongText(Text(LocalizationKeys.ShowPersonalDataConfirmation_Body)),
            codeField,
            Ui.DialogButtons(newCodeButton, submitButton));
    }

    /// <summary>
    /// A null or empty address becomes null. EnterText puts the received code into the field and
    /// clears the error, but the player still has to submit it.
    /// </summary>
    private void OpenMailbox() => PlatformServices.Mailbox.Open(string.IsNullOrEmpty(_email) ? null : _email, EnterText);

    private void OnSubmit()
    {
        // Typed text is stored trimmed, so three spaces count as length 0 and lead to the error
        // message.
        if (EnteredText.Length > 0)
        {
            OnSubmitCode?.Invoke(this, EnteredText);
        }
        else
        {
            RejectInput();
        }
    }
}
