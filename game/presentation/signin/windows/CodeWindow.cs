using Nexo;
using Outside;

namespace Vrelworks.Orchado;

/// <summary>Prompts for a code that was sent to an e-mail address.</summary>
internal static class CodeWindow
{
    private const int LongestCode = 12;

    /// <param name="isOptional">Whether the player can continue without entering the code.</param>
    /// <param name="submit">Returns null if the code was accepted, otherwise the reason for the rejection.</param>
    /// <param name="resend">Returns null if another code was sent, otherwise an error message.</param>
    public static void Ask(
        SignInScreen screen, string address, bool isOptional, Func<string, Task<string?>> submit, Func<Task<string?>> resend, Action giveUp)
    {
        var question = new Question(screen, "Your code", giveUp);
        TextField code = null!;
        question.Ask(
            Ui.Saying("We have sent you an e-mail with a code."),
            Ui.LoginName(address),
            Ui.Field("Code", out code).Wide(),
            question.Message,
            Ui.Row(gap: 24).Children(
                Tool("ui/mail", "Mailbox", () => PlatformServices.Mailbox.Open(address, EnterCode)),
                Tool("ui/restore", "Send again", () => Guard.FireAndForget(question.Request(resend, "We have sent you a new code.")))),
            Ui.Answers(
                Ui.Button(isOptional ? "Later" : "Not now", Styles.Wood).OnClick(question.GiveUp),
                Ui.Button("Continue", Styles.Green).OnClick(Submit)));
        code.Longest = LongestCode;

        void Submit() => Guard.FireAndForget(question.Submit(() => submit(code.Text.Trim())));

        void EnterCode(string codeFromEmail)
        {
            code.Text = codeFromEmail;
            code.IsWrong = false;
            Focus.Give(code);
        }
    }

    private static UiBuilder Tool(string sign, string caption, Action run) =>
        Ui.Box(caption, Styles.Cream with { Padding = new Insets(28, 18, 36, 28) }).Row(gap: 16).OnClick(run).Children(
            Ui.Sign(sign),
            Ui.Text(caption, Styles.Body));
}
