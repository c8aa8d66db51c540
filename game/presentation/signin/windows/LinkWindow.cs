using Nexo;
using Outside;

namespace Vrelworks.Orchado;

/// <summary>Informs the player that a confirmation link was sent by e-mail. The player can open the link at any time.</summary>
internal static class LinkWindow
{
    public static void Show(SignInScreen screen, string address, Action onClosed)
    {
        var dialog = new SignInDialog(screen, "Check your e-mails", onClosed);
        dialog.Show(
            Ui.LoginName(address),
            Ui.Paragraph("We have sent you an e-mail. Please open the link in it to confirm your address."),
            Ui.DialogButtons(
                Ui.Button("Mailbox", Styles.Wood).OnClick(() => PlatformServices.Mailbox.Open(address)),
                Ui.Button("All right", Styles.Green).OnClick(dialog.Cancel)));
    }
}
