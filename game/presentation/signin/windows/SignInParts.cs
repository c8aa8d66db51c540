using Nexo;

namespace Vrelworks.Orchado;

/// <summary>The parts that the windows of the sign-in share.</summary>
internal static class SignInParts
{
    private const float Widest = 780;
    private static readonly Color Brown = Color.Parse("#9c6238");

    extension(Ui)
    {
        /// <summary>A sign on a light button.</summary>
        public static UiBuilder Sign(string sign) => Ui.Image(sign).Size(64, 64).Tint(Brown);

        /// <summary>What the player is told or asked.</summary>
        public static UiBuilder Saying(string text) => Ui.Text(text, Styles.Body).Wrap(Widest);

        /// <summary>With what the player signs in, as he has written it or others know him.</summary>
        public static UiBuilder LoginName(string name) =>
            Ui.Text(name, Styles.Headline with { Size = 44 }).MaxWidth(Widest).ShrinkToFit().With<Label>(static label => label.IsPlainText = true);
    }
}
