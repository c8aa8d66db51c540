using System.Runtime.InteropServices;
using SkiaSharp;

namespace Nexo;

/// <summary>
/// White shapes of glyphs on textures, each rasterised when it is first needed in a size. Pages are never written over while a
/// drawing list may still show them: one that is mostly out of use is dropped as a whole, and what is still needed is made anew.
/// </summary>
internal static class GlyphAtlas
{
    /// <summary>Frames after which a shape that was not drawn counts as out of use.</summary>
    private const int Forgetting = 600;

    private static readonly Dictionary<(ShapeGlyph, GlyphStyle), GlyphImage> Images = [];
    private static readonly List<GlyphPage> Pages = [];

    static GlyphAtlas() => ProcessState.OnReset(Clear);

    /// <summary>Changes when images are dropped; who keeps some looks them up again.</summary>
    public static int Generation { get; private set; }

    public static int PageCount => Pages.Count;

    public static GlyphImage Find(ShapeGlyph glyph, in GlyphStyle style)
    {
        ref var image = ref CollectionsMarshal.GetValueRefOrAddDefault(Images, (glyph, style), out _);
        return image ??= Rasterise(glyph, style);
    }

    private static GlyphImage Rasterise(ShapeGlyph glyph, in GlyphStyle style)
    {
        var cover = glyph.Cover(style);
        if (cover.IsEmpty)
        {
            return GlyphImage.Blank;
        }

        cover.Offset(style.ShiftPixels, 0);
        var pixels = SKRectI.Ceiling(cover, outwards: true);
        if (Pages.Count == 0 || !Pages[^1].TryAdd(glyph, style, pixels, out var image))
        {
            DropUnused();
            Pages.Add(new GlyphPage());
            Pages[^1].TryAdd(glyph, style, pixels, out image);
        }

        return image ?? GlyphImage.Blank;
    }

    private static void DropUnused()
    {
        var oldest = Time.Frame - Forgetting;
        if (Pages.RemoveAll(page => page.ShareUsedSince(oldest) < 0.25f) > 0)
        {
            foreach (var (key, image) in Images)
            {
                if (image.Page != null && !Pages.Contains(image.Page))
                {
                    Images.Remove(key);
                }
            }

            Generation++;
        }
    }

    private static void Clear()
    {
        Images.Clear();
        Pages.Clear();
        Generation++;
    }
}
