namespace Nexo;

/// <summary>A glyph's shape on a texture.</summary>
internal sealed class GlyphImage(ShapeGlyph glyph, GlyphStyle style)
{
    public GlyphStyle Style => style;

    /// <summary>The next image of the same glyph.</summary>
    public GlyphImage? Next { get; set; } = glyph.Images;

    /// <summary>None for a blank.</summary>
    public Texture? Texture { get; init; }

    /// <summary>The part of the texture from 0 to 1, y downwards.</summary>
    public Rect Source { get; init; }

    /// <summary>Where the part lies around the glyph's origin, in pixels, y upwards.</summary>
    public Rect Box { get; init; }

    /// <summary>The frame in which the image was last drawn.</summary>
    public int LastUse { get; set; } = Time.Frame;

    public void Forget()
    {
        if (glyph.Images == this)
        {
            glyph.Images = Next;
            return;
        }

        for (var image = glyph.Images; image != null; image = image.Next)
        {
            if (image.Next == this)
            {
                image.Next = Next;
                return;
            }
        }
    }
}
