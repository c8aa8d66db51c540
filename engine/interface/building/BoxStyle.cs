namespace Nexo;

/// <summary>How a box looks: a panel, a card, a button.</summary>
/// <param name="Sprite">The path of its picture; empty for an area of one colour.</param>
public sealed record BoxStyle(string Sprite)
{
    public Color Color { get; init; } = Color.White;

    /// <summary>Whether this is a veil over the whole view, whose colour lies over the window beside the view as well.</summary>
    public bool Spills { get; init; }

    /// <summary>Room between the edge and what is placed inside.</summary>
    public Insets Padding { get; init; }

    /// <summary>The look of a text that is written on the box.</summary>
    public TextStyle Text { get; init; } = TextStyle.Plain;
}
