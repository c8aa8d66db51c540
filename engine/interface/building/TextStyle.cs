namespace Nexo;

/// <summary>The appearance of text, such as its font, size and colour.</summary>
/// <remarks>Games define all their text styles in one place and name them.</remarks>
/// <param name="Size">The font size in design pixels.</param>
public sealed record TextStyle(float Size, Color Color)
{
    public static TextStyle Plain { get; } = new(40, Color.White) { OutlineColor = Color.Black, OutlineWidth = 3 };

    /// <summary>The name of the font, or an empty string for the font of the game.</summary>
    public string Font { get; init; } = "";

    public bool IsBold { get; init; }

    public Color OutlineColor { get; init; }

    public float OutlineWidth { get; init; }

    public void ApplyTo(TextBlock text)
    {
        text.Size = Size;
        text.Color = Color;
        text.Font = Font;
        text.IsBold = IsBold;
        text.OutlineColor = OutlineColor;
        text.OutlineWidth = OutlineWidth;
    }
}
