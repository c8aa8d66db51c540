/*
 * Builds the video privacy notice as a start-screen window with a title, a long text and one
 * accept button, whose click raises OnDismiss; VPPADialog listens to that event and turns it into
 * a successful result.
 */
using Kit;
using Nexo;

namespace Vrelworks.Framework.Services.Compliance.UI;

public interface IVPPADialogView : IDialogView
{
    /// <summary>Raised when the player accepts the notice.</summary>
    event EventHandler? OnDismiss;
}

internal sealed class VPPADialogView : ViewAbstract, IVPPADialogView
{
    public event EventHandler? OnDismiss;

    protected override UiBuilder Build()
    {
        var acceptButton = Ui.Button(Text(LocalizationKeys.Notice_Accept), Styles.Green)
            .OnClick(() => OnDismiss?.Invoke(this, EventArgs.Empty));
        return StartScreenWindow(
            Text(LocalizationKeys.VPPA_Consent_Title),
            LongText(Text(LocalizationKeys.VPPA_Consent_Body)),
            Ui.DialogButtons(acceptButton));
    }
}
