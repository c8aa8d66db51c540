namespace Nexo;

/// <summary>Stores rasterised glyphs in textures. Each glyph is rasterised when it is first needed in a style.</summary>
/// <remarks>
/// Existing images are never overwritten, because a draw list may still use them. A page that is mostly unused is removed as a whole, and
/// glyphs that are still needed are rasterised again.
/// </remarks>
internal static class GlyphAtlas
{
    /// <summary>The number of frames after which an image that was not drawn is considered unused.</summary>
    private const int MaxUnusedFrames = 600;

    /// <summary>The minimum fraction of a page that must be in use. When space is needed, pages that are used less are removed.</summary>
    private const float MinUsedShare = 0.25f;

    private static readonly List<GlyphPage> Pages = [];

    static GlyphAtlas() => StaticState.OnReset(static () => RemovePages(static _ => true));

    /// <summary>
    /// A number that increases when glyph images are removed from the atlas. Callers that have cached images must then look them up again.
    /// </summary>
    public static int Generation { get; private set; }

    public static int PageCount => Pages.Count;

    public static GlyphImage GetOrCreate(ShapeGlyph glyph, in GlyphStyle style)
    {
        for (var image = glyph.FirstImage; image != null; image = image.Next)
        {
            if (image.Style.Key == style.Key)
            {
                return image;
            }
        }

        // The new image becomes the first one, and already refers to the previous first image.
        var newImage = Rasterise(glyph, style);
        glyph.FirstImage = newImage;
        return newImage;
    }

    private static GlyphImage Rasterise(ShapeGlyph glyph, in GlyphStyle style)
    {
        var pixelBounds = glyph.GetCoveredPixels(style);
        if (pixelBounds.IsEmpty)
        {
            return new GlyphImage(glyph, style);
        }

        var image = Pages.Count > 0 ? Pages[^1].TryAdd(glyph, style, pixelBounds) : null;
        if (image != null)
        {
            return image;
        }

        // The last page is full. Pages whose images are hardly used any more are removed before a new page is added.
        var oldestRecentFrame = Time.Frame - MaxUnusedFrames;
        RemovePages(page => page.GetShareUsedSince(oldestRecentFrame) < MinUsedShare);

        var newPage = new GlyphPage();
        Pages.Add(newPage);

        // A glyph that does not even fit on an empty page gets an image without a texture, which is not drawn.
        return newPage.TryAdd(glyph, style, pixelBounds) ?? new GlyphImage(glyph, style);
    }

    private static void RemovePages(Predicate<GlyphPage> isUnused)
    {
        for (var i = Pages.Count - 1; i >= 0; i--)
        {
            if (isUnused(Pages[i]))
            {
                Pages[i].RemoveImages();
                Pages.RemoveAt(i);
                Generation++;
            }
        }
    }
}
