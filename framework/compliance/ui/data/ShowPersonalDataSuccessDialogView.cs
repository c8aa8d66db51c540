using Nexo;
using Outside;

namespace Vrelworks.Framework.Services.Compliance.UI;

/// <summary>Says that the player's data are on their way to him.</summary>
internal sealed class ShowPersonalDataSuccessDialogView : ViewAbstract, IShowPersonalDataDialogView
{
    public event EventHandler? OnDismiss;

    public void SetEmail(string? email, bool isRefused)
    {
    }

    protected override UiBuilder Build() => Message(
        Text(LocalizationKeys.ShowPersonalDataSuccess_Title),
        Text(LocalizationKeys.ShowPersonalDataSuccess_Body),
        Text(LocalizationKeys.ShowPersonalDataSuccess_Ok),
        () => OnDismiss?.Invoke(this, EventArgs.Empty),
        Envelope(static () => PlatformServices.Mailbox.Open()));
}
