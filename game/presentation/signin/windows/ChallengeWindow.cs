using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Lets the player choose how to confirm their identity.</summary>
internal static class ChallengeWindow
{
    /// <param name="address">The e-mail address for a code, or null if that is not possible.</param>
    /// <param name="byCaptcha">Called if the player chooses a captcha. Null if the server does not allow captchas.</param>
    public static void Ask(SignInScreen screen, string? address, Action byLetter, Action? byCaptcha, Action giveUp)
    {
        var question = new Question(screen, "Is it you?", giveUp);
        var emailOption = address == null
            ? null
            : Way("ui/mail", "Send me a code", address, () => question.Answer(byLetter));
        var captchaOption = byCaptcha == null
            ? null
            : Way("ui/check", "Solve a small task", "It takes a moment.", () => question.Answer(byCaptcha));
        question.Ask(
            Ui.Saying("Before we continue, please show that this account is yours."),
            Ui.Column(gap: 20).Wide().Stretch().Children(emailOption, captchaOption));
    }

    private static UiBuilder Way(string sign, string caption, string details, Action choose) =>
        Ui.Box(caption, Styles.Cream with { Padding = new Insets(40, 26, 40, 34) }).Row(gap: 34).Align(Anchor.Left).OnClick(choose).Children(
            Ui.Sign(sign),
            Ui.Column(gap: 4).Grow().Stretch().Children(
                Ui.Text(caption, Styles.Headline with { Size = 44 }).With<Label>(ToLeft),
                Ui.Text(details, Styles.Small).With<Label>(ToLeft).Shrinks()));

    private static void ToLeft(Label label)
    {
        label.Alignment = TextAlignment.Left;
        label.IsPlain = true;
    }
}
