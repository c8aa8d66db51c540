using System.Runtime.InteropServices;
using SkiaSharp;

namespace Nexo;

/// <summary>A glyph's shape on a texture.</summary>
/// <param name="Page">None for a blank.</param>
/// <param name="Source">The part of the texture from 0 to 1, y downwards.</param>
/// <param name="Box">Where the part lies around the glyph's origin, in pixels, y upwards.</param>
internal sealed record GlyphImage(GlyphPage? Page, Rect Source, Rect Box)
{
    public static GlyphImage Blank { get; } = new(null, default, default);

    /// <summary>The frame in which the image was last drawn.</summary>
    public int LastUse { get; set; } = Time.Frame;
}

/// <summary>A texture that is filled with glyphs row by row.</summary>
internal sealed class GlyphPage
{
    private const int Size = 1024;

    private readonly List<GlyphImage> _images = [];
    private readonly List<(int Top, int Height, int End)> _rows = [];
    private readonly SKSurface _surface;
    private int _bottom;

    public GlyphPage()
    {
        // The array is pinned for good, because the surface paints straight into it.
        var pixels = GC.AllocateArray<byte>(Size * Size * 4, pinned: true);
        Texture = new Texture(Size, Size, pixels) { Name = "glyphs" };
        var info = new SKImageInfo(Size, Size, SKColorType.Rgba8888, SKAlphaType.Premul);
        _surface = SKSurface.Create(info, Marshal.UnsafeAddrOfPinnedArrayElement(pixels, 0));
    }

    public Texture Texture { get; }

    /// <param name="cover">What the glyph covers around its origin, y downwards.</param>
    public bool TryAdd(ShapeGlyph glyph, in GlyphStyle style, SKRectI cover, out GlyphImage? image)
    {
        image = null;

        // A clear pixel on each side keeps neighbours out when the texture is smoothed.
        if (!TryPlace(cover.Width + 2, cover.Height + 2, out var x, out var y))
        {
            return false;
        }

        var canvas = _surface.Canvas;
        canvas.Save();
        canvas.ClipRect(new SKRect(x + 1, y + 1, x + 1 + cover.Width, y + 1 + cover.Height));
        canvas.Translate(x + 1 - cover.Left + style.ShiftPixels, y + 1 - cover.Top);
        glyph.Paint(canvas, style);
        canvas.Restore();
        Texture.Upload(y, cover.Height + 2);
        image = new GlyphImage(
            this,
            new Rect(x / (float)Size, y / (float)Size, (cover.Width + 2) / (float)Size, (cover.Height + 2) / (float)Size),
            new Rect(cover.Left - 1, -cover.Bottom - 1, cover.Width + 2, cover.Height + 2));
        _images.Add(image);
        return true;
    }

    /// <summary>How much of the page is still of use.</summary>
    public float ShareUsedSince(int frame) =>
        _images.Where(i => i.LastUse >= frame).Sum(static i => i.Source.Width * i.Source.Height);

    private bool TryPlace(int width, int height, out int x, out int y)
    {
        for (var i = 0; i < _rows.Count; i++)
        {
            var row = _rows[i];
            if (height <= row.Height && height > row.Height * 0.7f && row.End + width <= Size)
            {
                (x, y) = (row.End, row.Top);
                _rows[i] = row with { End = row.End + width };
                return true;
            }
        }

        (x, y) = (0, _bottom);
        if (_bottom + height > Size || width > Size)
        {
            return false;
        }

        _rows.Add((_bottom, height, width));
        _bottom += height;
        return true;
    }
}
