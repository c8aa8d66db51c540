/*
 * Builds a two-button dialog whose buttons both hand the player's answer to the caller through the
 * dialog's Complete method.
 */
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Asks whether the player wants to receive e-mails with news.</summary>
internal static class NewsWindow
{
    /// <summary>
    /// "No, thanks" counts as an answer and passes false to onAnswered, whereas onCancel goes only
    /// to the dialog itself.
    /// </summary>
    public static void Show(SignInScreen screen, string text, Action<bool> onAnswered, Action onCancel)
    {
        var dialog = new SignInDialog(screen, "News by e-mail", onCancel);
        dialog.Show(
            Ui.Paragraph(text),
            Ui.DialogButtons(
                Ui.Button("No, thanks", Styles.Wood).OnClick(() => dialog.Complete(() => onAnswered(false))),
                Ui.Button("Yes, please", Styles.Green).OnClick(() => dialog.Complete(() => onAnswered(true)))));
    }
}
