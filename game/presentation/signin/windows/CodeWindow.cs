using Nexo;
using Outside;

namespace Vrelworks.Orchado;

/// <summary>Asks for a code that was sent to an e-mail address.</summary>
internal static class CodeWindow
{
    private const int LongestCode = 12;

    /// <param name="isOptional">Whether the player may go on without.</param>
    /// <param name="submit">Ends with the reason why the code will not do, or with none.</param>
    /// <param name="resend">Ends with the reason why there is no new code, or with none.</param>
    public static void Ask(
        SignInScreen screen, string address, bool isOptional, Func<string, Task<string?>> submit, Func<Task<string?>> resend, Action giveUp)
    {
        var question = new Question(screen, "Your code", giveUp);
        TextField code = null!;
        question.Ask(
            Ui.Saying("We have sent you a letter with a code."),
            Ui.LoginName(address),
            Ui.Field("Code", out code).FillWidth(),
            question.Message,
            Ui.Row(gap: 24).Children(
                Tool("ui/mail", "Letter box", () => PlatformServices.Mailbox.Open(address, taken =>
                {
                    (code.Text, code.IsInvalid) = (taken, false);
                    Focus.MoveTo(code);
                })),
                Tool("ui/restore", "Send again", () => Guard.FireAndForget(question.Request(resend, "A new letter is on its way.")))),
            Ui.DialogButtons(
                Ui.Button(isOptional ? "Later" : "Not now", Styles.Wood).OnClick(question.GiveUp),
                Ui.Button("Go on", Styles.Green).OnClick(() => Guard.FireAndForget(question.Submit(() => submit(code.Text.Trim()))))));
        code.MaxLength = LongestCode;
    }

    private static UiBuilder Tool(string sign, string caption, Action run) =>
        Ui.Box(caption, Styles.Cream with { Padding = new Insets(28, 18, 36, 28) }).Row(gap: 16).OnClick(run).Children(
            Ui.Sign(sign),
            Ui.Text(caption, Styles.Body));
}
