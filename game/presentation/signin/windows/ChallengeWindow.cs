using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Lets the player choose how he shows that he is himself.</summary>
internal static class ChallengeWindow
{
    /// <param name="address">Where a code can be sent, if anywhere.</param>
    /// <param name="byCaptcha">None when the servers do not want one.</param>
    public static void Ask(SignInScreen screen, string? address, Action byLetter, Action? byCaptcha, Action giveUp)
    {
        var question = new Question(screen, "Is it you?", giveUp);
        question.Ask(
            Ui.Saying("Before we go on, please show that this account is yours."),
            Ui.Column(gap: 20).FillWidth().StretchChildren().Children(
                address == null ? null : Way("ui/mail", "Send me a code", address, () => question.Answer(byLetter)),
                byCaptcha == null ? null : Way("ui/check", "Solve a small task", "It takes a moment.", () => question.Answer(byCaptcha))));
    }

    private static UiBuilder Way(string sign, string caption, string details, Action choose) =>
        Ui.Box(caption, Styles.Cream with { Padding = new Insets(40, 26, 40, 34) }).Row(gap: 34).AlignChildren(Anchor.Left).OnClick(choose).Children(
            Ui.Sign(sign),
            Ui.Column(gap: 4).Grow().StretchChildren().Children(
                Ui.Text(caption, Styles.Headline with { Size = 44 }).With<Label>(ToLeft),
                Ui.Text(details, Styles.Small).With<Label>(ToLeft).ShrinkToFit()));

    private static void ToLeft(Label label) => (label.Alignment, label.IsPlainText) = (TextAlignment.Left, true);
}
