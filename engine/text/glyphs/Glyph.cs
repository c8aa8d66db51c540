namespace Nexo;

/// <summary>An element in a line of text. Lengths are relative to the font size, and y points up from the baseline.</summary>
internal abstract class Glyph
{
    /// <summary>The left edge of the glyph, relative to its origin.</summary>
    public float Left { get; protected init; }

    public float Right { get; protected init; }

    /// <summary>Returns the space between this glyph and the next one.</summary>
    public virtual float GetGapTo(Glyph next) => 0;
}

/// <summary>A glyph that is rasterised into the glyph atlas.</summary>
internal abstract class ShapeGlyph : Glyph
{
    /// <summary>The first of this glyph's images in the atlas, which form a linked list.</summary>
    public GlyphImage? FirstImage { get; set; }

    /// <summary>Whether the glyph has its own colours, like an emoji.</summary>
    public virtual bool IsColored => false;

    /// <summary>Returns the bounding box of the glyph in a style, or an empty box if the glyph is blank, such as a space.</summary>
    public abstract PixelBox GetCoveredPixels(in GlyphStyle style);

    /// <summary>Draws the glyph in white into a transparent area of the size of its bounding box.</summary>
    public abstract void Paint(in GlyphStyle style, in PixelBox pixelBounds, in PixelArea target);
}

/// <summary>A sprite within the text, which is slightly taller than a capital letter.</summary>
internal sealed class SpriteGlyph : Glyph
{
    public const float Height = 0.98f;
    public const float Bottom = -0.13f;

    public SpriteGlyph(Sprite sprite)
    {
        Sprite = sprite;
        Right = Height * sprite.Size.X / Math.Max(1, sprite.Size.Y);
    }

    public Sprite Sprite { get; }

    public override float GetGapTo(Glyph next) => 0.13f;
}

/// <summary>The settings for rasterising a glyph. Rounded values allow images to be reused.</summary>
/// <param name="Size">The font size in quarter pixels.</param>
/// <param name="Outline">The width of the outline in quarter pixels, or 0 for the glyph itself.</param>
/// <param name="Weight">The stroke width in thousandths of the font size.</param>
/// <param name="Shift">The horizontal offset in quarter pixels.</param>
internal readonly record struct GlyphStyle(ushort Size, ushort Outline, byte Weight, byte Shift)
{
    /// <summary>The whole style as one number, for fast comparison.</summary>
    public long Key => ((long)Size << 32) | ((long)Outline << 16) | ((long)Weight << 8) | Shift;

    public float FontSizePixels => Size / 4f;

    public float OutlinePixels => Outline / 4f;

    public float ShiftPixels => Shift / 4f;

    public float StrokeWidthPixels => FontSizePixels * Weight / 1000f;
}
