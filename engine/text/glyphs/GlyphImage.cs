namespace Nexo;

/// <summary>The image of a glyph on an atlas texture.</summary>
internal sealed class GlyphImage(ShapeGlyph glyph, GlyphStyle style)
{
    public GlyphStyle Style => style;

    /// <summary>The next image of the same glyph, or null.</summary>
    public GlyphImage? Next { get; set; } = glyph.FirstImage;

    /// <summary>
    /// The atlas texture, or null if the glyph is blank, such as a space, too large for the atlas, or no longer in the atlas.
    /// </summary>
    public Texture? Texture { get; set; }

    /// <summary>The part of the texture that contains the glyph, in texture coordinates from 0 to 1 with y pointing down.</summary>
    public Rect Source { get; init; }

    /// <summary>The area of the image relative to the origin of the glyph, in pixels with y pointing up.</summary>
    public Rect Box { get; init; }

    /// <summary>The number of the frame in which the image was last drawn.</summary>
    public int LastUsedFrame { get; set; } = Time.Frame;

    public void RemoveFromGlyph()
    {
        // Hidden text may refer to this image until it is shown again, and would otherwise keep the whole texture in memory.
        Texture = null;
        if (glyph.FirstImage == this)
        {
            glyph.FirstImage = Next;
            return;
        }

        for (var image = glyph.FirstImage; image != null; image = image.Next)
        {
            if (image.Next == this)
            {
                image.Next = Next;
                return;
            }
        }
    }
}
