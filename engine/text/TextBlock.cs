using System.Numerics;

namespace Nexo;

public enum TextAlignment
{
    Left,
    Center,
    Right,
}

public enum VerticalAlignment
{
    Top,
    Middle,
    Bottom,
}

/// <summary>
/// Rich text, laid out and ready to draw; labels of the interface and of the world are made of it. Setting a property to the
/// value it has costs nothing; a changed text is laid out again at the next measure or drawing.
/// </summary>
public sealed class TextBlock
{
    public string Text { get; set; } = "";

    /// <summary>The game's own lettering, or the name of another font.</summary>
    public string Font { get; set; } = "";

    /// <summary>Height of the letters in the units of the place where it is drawn.</summary>
    public float Size { get; set; } = 40;

    public Color Color { get; set; } = Color.White;

    public Color OutlineColor { get; set; } = Color.Black;

    /// <summary>0 for none; in the same units as <see cref="Size"/>.</summary>
    public float OutlineWidth { get; set; }

    public TextAlignment Alignment { get; set; } = TextAlignment.Center;

    public VerticalAlignment VerticalAlignment { get; set; } = VerticalAlignment.Middle;

    /// <summary>Breaks lines at the width of the area.</summary>
    public bool Wraps { get; set; }

    /// <summary>Chooses the largest size between the two limits at which the text fits its area.</summary>
    public bool BestFit { get; set; }

    public float SmallestSize { get; set; } = 14;

    public float LargestSize { get; set; } = 250;

    /// <summary>The size that the text takes, at most as wide as asked when it wraps.</summary>
    public Vector2 Measure(float width = float.PositiveInfinity) => default;

    /// <summary>Draws the text within an area given in the units of <paramref name="world"/>.</summary>
    public void Draw(DrawList list, Rect area, in Matrix3x2 world, Color tint)
    {
    }
}
