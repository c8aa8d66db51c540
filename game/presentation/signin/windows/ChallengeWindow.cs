using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Lets the player choose how to confirm their identity.</summary>
internal static class ChallengeWindow
{
    /// <param name="address">The e-mail address to which a code can be sent, or null if that is not possible.</param>
    /// <param name="onCaptchaChosen">Called if the player chooses a captcha. Null if the server does not allow captchas.</param>
    public static void Show(SignInScreen screen, string? address, Action onEmailChosen, Action? onCaptchaChosen, Action onCancel)
    {
        var dialog = new SignInDialog(screen, "Is this you?", onCancel);
        var emailOption = address == null
            ? null
            : BuildOption("ui/mail", "Send me a code", address, () => dialog.Complete(onEmailChosen));
        var captchaOption = onCaptchaChosen == null
            ? null
            : BuildOption("ui/check", "Solve a small task", "It takes a moment.", () => dialog.Complete(onCaptchaChosen));
        dialog.Show(
            Ui.Paragraph("Before we continue, please show that this account is yours."),
            Ui.Column(gap: 20).FillWidth().StretchChildren().Children(emailOption, captchaOption));
    }

    private static UiBuilder BuildOption(string icon, string caption, string details, Action onClick) =>
        Ui.Box(caption, Styles.Cream with { Padding = new Insets(40, 26, 40, 34) }).Row(gap: 34).AlignChildren(Anchor.Left)
            .OnClick(onClick).Children(
            Ui.ButtonIcon(icon),
            Ui.Column(gap: 4).Grow().StretchChildren().Children(
                Ui.Text(caption, Styles.Headline with { Size = 44 }).With<Label>(AlignLeft),
                Ui.Text(details, Styles.Small).With<Label>(AlignLeft).ShrinkToFit()));

    private static void AlignLeft(Label label)
    {
        label.Alignment = TextAlignment.Left;
        label.IsPlainText = true;
    }
}
