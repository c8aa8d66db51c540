using Nexo;

namespace Vrelworks.Orchado;

/// <summary>UI elements shared by the sign-in dialogs.</summary>
internal static class SignInUiElements
{
    private const float MaxTextWidth = 780;
    private static readonly Color IconColor = Color.Parse("#9c6238");

    extension(Ui)
    {
        /// <summary>Builds an icon for a light-coloured button.</summary>
        public static UiBuilder ButtonIcon(string sprite) => Ui.Image(sprite).Size(64, 64).Tint(IconColor);

        /// <summary>Builds a paragraph of text.</summary>
        public static UiBuilder Paragraph(string text) => Ui.Text(text, Styles.Body).Wrap(MaxTextWidth);

        /// <summary>Builds the label with the player's e-mail address or login name. Markup in the name is not interpreted.</summary>
        public static UiBuilder LoginName(string name) =>
            Ui.Text(name, Styles.Headline with { Size = 44 }).MaxWidth(MaxTextWidth).ShrinkToFit()
                .With<Label>(static label => label.IsPlainText = true);
    }
}
