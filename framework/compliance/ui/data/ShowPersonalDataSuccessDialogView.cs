/*
 * Shows the closing message of a data request, reports its dismissal through OnDismiss and offers
 * a button that opens the mailbox.
 */
using Nexo;
using Outside;

namespace Vrelworks.Framework.Services.Compliance.UI;

/// <summary>Tells the player that their data is being sent to them.</summary>
internal sealed class ShowPersonalDataSuccessDialogView : ViewAbstract, IShowPersonalDataDialogView
{
    public event EventHandler? OnDismiss;

    /// <summary>
    /// This window shows neither an address nor an error, so both values are ignored.
    /// </summary>
    public void SetEmail(string? email, bool isRejected)
    {
    }

    protected override UiBuilder Build() => MessageWindow(
        Text(LocalizationKeys.ShowPersonalDataSuccess_Title),
        Text(LocalizationKeys.ShowPersonalDataSuccess_Body),
        Text(LocalizationKeys.ShowPersonalDataSuccess_Ok),
        () => OnDismiss?.Invoke(this, EventArgs.Empty),
        MailButton(static () => PlatformServices.Mailbox.Open()));
}
