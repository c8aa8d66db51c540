namespace Nexo;

/// <summary>
/// White shapes of glyphs on textures, each rasterised when it is first needed in a size. Pages are never written over while a
/// drawing list may still show them: one that is mostly out of use is dropped as a whole, and what is still needed is made anew.
/// </summary>
internal static class GlyphAtlas
{
    /// <summary>Frames after which a shape that was not drawn counts as out of use.</summary>
    private const int Forgetting = 600;

    private static readonly List<GlyphPage> Pages = [];

    static GlyphAtlas() => ProcessState.OnReset(static () => Drop(static _ => true));

    /// <summary>Changes when images are dropped; who keeps some looks them up again.</summary>
    public static int Generation { get; private set; }

    public static int PageCount => Pages.Count;

    public static GlyphImage Find(ShapeGlyph glyph, in GlyphStyle style)
    {
        for (var image = glyph.Images; image != null; image = image.Next)
        {
            if (image.Style.Key == style.Key)
            {
                return image;
            }
        }

        return glyph.Images = Rasterise(glyph, style);
    }

    private static GlyphImage Rasterise(ShapeGlyph glyph, in GlyphStyle style)
    {
        var cover = glyph.Cover(style);
        if (cover.IsEmpty)
        {
            return new GlyphImage(glyph, style);
        }

        if (Pages.Count > 0 && Pages[^1].TryAdd(glyph, style, cover) is { } image)
        {
            return image;
        }

        var oldest = Time.Frame - Forgetting;
        Drop(page => page.ShareUsedSince(oldest) < 0.25f);
        Pages.Add(new GlyphPage());
        return Pages[^1].TryAdd(glyph, style, cover) ?? new GlyphImage(glyph, style);
    }

    private static void Drop(Predicate<GlyphPage> isUnused)
    {
        for (var i = Pages.Count - 1; i >= 0; i--)
        {
            if (isUnused(Pages[i]))
            {
                Pages[i].Forget();
                Pages.RemoveAt(i);
                Generation++;
            }
        }
    }
}
