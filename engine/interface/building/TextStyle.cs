namespace Nexo;

/// <summary>How a text looks. A game keeps its few looks in one place and names them there.</summary>
/// <param name="Size">Height of the letters in design pixels.</param>
public sealed record TextStyle(float Size, Color Color)
{
    public static TextStyle Plain { get; } = new(40, Color.White) { OutlineColor = Color.Black, OutlineWidth = 3 };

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
