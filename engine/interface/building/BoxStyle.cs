namespace Nexo;

/// <summary>The style of a box, such as a panel, a card or a button.</summary>
/// <param name="Sprite">The path of the background sprite, or an empty string for a plain colour.</param>
public sealed record BoxStyle(string Sprite)
{
    public Color Color { get; init; } = Color.White;

    /// <summary>Whether the colour fills the whole window, as the background of a dialog does, instead of only the game area.</summary>
    public bool CoversWindow { get; init; }

    /// <summary>The space between the edges and the content.</summary>
    public Insets Padding { get; init; }

    /// <summary>The style of the text in the box.</summary>
    public TextStyle Text { get; init; } = TextStyle.Plain;
}
