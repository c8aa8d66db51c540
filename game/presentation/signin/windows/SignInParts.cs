using Nexo;

namespace Vrelworks.Orchado;

/// <summary>UI parts that are shared by the dialogs of the sign-in process.</summary>
internal static class SignInParts
{
    private const float Widest = 780;
    private static readonly Color Brown = Color.Parse("#9c6238");

    extension(Ui)
    {
        /// <summary>Builds an icon for a light button.</summary>
        public static UiBuilder Sign(string sign) => Ui.Image(sign).Size(64, 64).Tint(Brown);

        /// <summary>Builds a paragraph of text.</summary>
        public static UiBuilder Saying(string text) => Ui.Text(text, Styles.Body).Wrap(Widest);

        /// <summary>Builds the label with the player's e-mail address or login name. Markup in the name is not interpreted.</summary>
        public static UiBuilder LoginName(string name) =>
            Ui.Text(name, Styles.Headline with { Size = 44 }).AtMost(Widest).Shrinks().With<Label>(static label => label.IsPlain = true);
    }
}
