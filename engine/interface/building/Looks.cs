namespace Nexo;

/// <summary>How a text looks. A game keeps its few looks in one place and names them there.</summary>
/// <param name="Size">Height of the letters in design pixels.</param>
public sealed record TextLook(float Size, Color Color)
{
    public static TextLook Plain { get; } = new(40, Color.White) { OutlineColor = Color.Black, OutlineWidth = 3 };

    /// <summary>None for the game's own lettering.</summary>
    public string Font { get; init; } = "";

    public bool IsBold { get; init; }

    public Color OutlineColor { get; init; }

    public float OutlineWidth { get; init; }

    public void ApplyTo(TextBlock text)
    {
        (text.Size, text.Color, text.Font, text.IsBold) = (Size, Color, Font, IsBold);
        (text.OutlineColor, text.OutlineWidth) = (OutlineColor, OutlineWidth);
    }
}

/// <summary>How a box looks: a panel, a card, a button.</summary>
/// <param name="Sprite">The path of its picture; empty for an area of one colour.</param>
public sealed record BoxLook(string Sprite)
{
    public Color Color { get; init; } = Color.White;

    /// <summary>Whether this is a veil over the whole view, whose colour lies over the window beside the view as well.</summary>
    public bool Spills { get; init; }

    /// <summary>Room between the edge and what is placed inside.</summary>
    public Insets Padding { get; init; }

    /// <summary>The look of a text that is written on the box.</summary>
    public TextLook Text { get; init; } = TextLook.Plain;
}
