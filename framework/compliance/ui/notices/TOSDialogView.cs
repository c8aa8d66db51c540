/*
 * Shows the terms in a window whose accept button raises OnDismiss. The flag for amended terms has
 * to be set before Build, which chooses the body text by it.
 */
using Kit;
using Nexo;

namespace Vrelworks.Framework.Services.Compliance.UI;

public interface ITOSDialogView : IDialogView
{
    /// <summary>Raised when the player accepts the terms.</summary>
    event EventHandler? OnDismiss;

    void SetIsLegalAmendedSinceClientAccepts(bool value);
}

internal sealed class TOSDialogView : ViewAbstract, ITOSDialogView
{
    private bool _areTermsAmended;

    public event EventHandler? OnDismiss;

    public void SetIsLegalAmendedSinceClientAccepts(bool value) => _areTermsAmended = value;

    protected override UiBuilder Build()
    {
        var body = Text(LocalizationKeys.Notice_BodyForNewPlayers);
        // With amended terms the update text comes first, then a space and the text for new
        // players; otherwise the latter stands alone.
        if (_areTermsAmended)
        {
            body = $"{Text(LocalizationKeys.Notice_BodyForLegalUpdate)} {body}";
        }

        var acceptButton = Ui.Button(Text(LocalizationKeys.Notice_Accept), Styles.Green)
            .OnClick(() => OnDismiss?.Invoke(this, EventArgs.Empty));
        return StartScreenWindow(Text(LocalizationKeys.Notice_Title), LongText(body), Ui.DialogButtons(acceptButton));
    }
}
