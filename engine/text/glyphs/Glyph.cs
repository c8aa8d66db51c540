namespace Nexo;

/// <summary>Something that stands in a line of text. Lengths are parts of the text size, y counts upwards from the baseline.</summary>
internal abstract class Glyph
{
    /// <summary>Where the glyph begins and ends, counted from its origin.</summary>
    public float Left { get; protected init; }

    public float Right { get; protected init; }

    /// <summary>The room between this glyph and the next one in the line.</summary>
    public virtual float GapTo(Glyph next) => 0;
}

/// <summary>A glyph with a shape of its own, which the atlas rasterises.</summary>
internal abstract class ShapeGlyph : Glyph
{
    /// <summary>The first of this glyph's images in the atlas.</summary>
    public GlyphImage? Images { get; set; }

    /// <summary>Emoji bring their own colours.</summary>
    public virtual bool IsColored => false;

    /// <summary>What the shape covers in a style; empty for a blank.</summary>
    public abstract PixelBox Cover(in GlyphStyle style);

    /// <summary>Paints the shape in white into an area that is as large as its cover and clear.</summary>
    public abstract void Paint(in GlyphStyle style, in PixelBox cover, in PixelArea target);
}

/// <summary>A picture within the text, a little taller than a capital.</summary>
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

    public override float GapTo(Glyph next) => 0.13f;
}

/// <summary>How a glyph is rasterised, in steps that are fine enough for the eye.</summary>
/// <param name="Size">Text size in quarter pixels.</param>
/// <param name="Outline">Reach of the outline in quarter pixels; 0 for the letter itself.</param>
/// <param name="Weight">Width of the pen in thousandths of the text size.</param>
/// <param name="Shift">Quarter pixels by which the shape is moved to the right.</param>
internal readonly record struct GlyphStyle(ushort Size, ushort Outline, byte Weight, byte Shift)
{
    /// <summary>The whole style in one number, for quick comparison.</summary>
    public long Key => ((long)Size << 32) | ((long)Outline << 16) | ((long)Weight << 8) | Shift;

    public float Pixels => Size / 4f;

    public float OutlinePixels => Outline / 4f;

    public float ShiftPixels => Shift / 4f;

    public float PenPixels => Pixels * Weight / 1000f;
}
