using Nexo;
using Outside;

namespace Vrelworks.Orchado;

/// <summary>Prompts for a code that was sent to an e-mail address.</summary>
internal static class CodeWindow
{
    private const int MaxCodeLength = 12;

    /// <param name="isOptional">Whether the player can continue without entering the code.</param>
    /// <param name="submit">Returns null if the code was accepted, otherwise the reason for the rejection.</param>
    /// <param name="resend">Returns null if another code was sent, otherwise an error message.</param>
    public static void Show(
        SignInScreen screen,
        string address,
        bool isOptional,
        Func<string, Task<string?>> submit,
        Func<Task<string?>> resend,
        Action onCancel)
    {
        var dialog = new SignInDialog(screen, "Your code", onCancel);
        TextField codeField = null!;
        dialog.Show(
            Ui.Paragraph("We have sent you an e-mail with a code."),
            Ui.LoginName(address),
            Ui.Field("Code", out codeField).FillWidth(),
            dialog.BuildMessageLabel(),
            Ui.Row(gap: 24).Children(
                BuildToolButton("ui/mail", "Mailbox", () => PlatformServices.Mailbox.Open(address, EnterCode)),
                BuildToolButton("ui/restore", "Send again", SendAgain)),
            Ui.DialogButtons(
                Ui.Button(isOptional ? "Later" : "Not now", Styles.Wood).OnClick(dialog.Cancel),
                Ui.Button("Continue", Styles.Green).OnClick(Submit)));
        codeField.MaxLength = MaxCodeLength;

        void Submit() => SafeInvoker.FireAndForget(dialog.Submit(() => submit(codeField.Text.Trim())));

        void SendAgain() => SafeInvoker.FireAndForget(dialog.Request(resend, "We have sent you a new code."));

        void EnterCode(string codeFromEmail)
        {
            codeField.Text = codeFromEmail;
            codeField.IsInvalid = false;
            Focus.MoveTo(codeField);
        }
    }

    private static UiBuilder BuildToolButton(string icon, string caption, Action onClick) =>
        Ui.Box(caption, Styles.Cream with { Padding = new Insets(28, 18, 36, 28) }).Row(gap: 16).OnClick(onClick).Children(
            Ui.ButtonIcon(icon),
            Ui.Text(caption, Styles.Body));
}
