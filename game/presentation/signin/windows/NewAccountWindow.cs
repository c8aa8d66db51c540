using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Asks whether the player wants to sign in with an e-mail address that has no account yet.</summary>
internal static class NewAccountWindow
{
    /// <param name="asksAboutNews">Whether the player can also subscribe to e-mails with news.</param>
    /// <param name="onConfirmed">The argument is true if the player has subscribed, and false if they have not or were not asked.</param>
    public static void Show(SignInScreen screen, string address, bool asksAboutNews, Action<bool> onConfirmed, Action onCancel)
    {
        var dialog = new SignInDialog(screen, "Use this address?", onCancel);
        Toggle? newsSwitch = null;
        dialog.Show(
            Ui.Paragraph("No account uses this e-mail address yet:"),
            Ui.LoginName(address),
            Ui.Paragraph("Do you want to sign in with it from now on?"),
            asksAboutNews ? Ui.Switch("Send me e-mails with news and offers", out newsSwitch) : null,
            Ui.DialogButtons(
                Ui.Button("No, thanks", Styles.Wood).OnClick(dialog.Cancel),
                Ui.Button("Use it", Styles.Green).OnClick(() => dialog.Complete(Confirm))));

        void Confirm() => onConfirmed(newsSwitch?.IsOn == true);
    }
}
