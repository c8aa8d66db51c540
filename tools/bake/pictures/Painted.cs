/*
 * Renders a picture's SVG to bitmaps at full and half size and works out the size and pivot of the
 * sprite. From paints the whole drawing once and measures the visible part with DrawnArea. A
 * picture with a given pivot keeps its whole area; otherwise From crops it to the visible part,
 * paints it again and derives the pivot.
 */
using System.Numerics;
using SkiaSharp;
using Svg.Skia;

namespace Bake;

/// <summary>
/// A sprite rendered at full and half size. The full-size image has even dimensions, so that both images cover the same area.
/// </summary>
internal sealed record Painted(Picture Picture, Vector2 Size, Vector2 Pivot, SKBitmap Full, SKBitmap Half)
{
    public static Painted From(Picture picture)
    {
        using var svg = new SKSvg();
        SKPicture drawing;
        try
        {
            drawing = svg.FromSvg(picture.Svg) ?? throw new InvalidDataException("it cannot be drawn");
        }
        catch (Exception e)
        {
            throw new AssetException(picture.File, $"'{picture.Name}' is broken: {e.Message}");
        }

        var whole = new SKRectI(0, 0, Even(picture.Size.X), Even(picture.Size.Y));
        var full = Paint(drawing, whole, 1);
        var drawn = DrawnArea(full);
        if (drawn.IsEmpty)
        {
            throw new AssetException(picture.File, $"'{picture.Name}' is empty: nothing of it can be seen");
        }

        if (picture.Pivot is { } pivot)
        {
            return new Painted(picture, picture.Size, pivot, full, Paint(drawing, whole, 0.5f));
        }

        if (drawn.Left == 0 || drawn.Top == 0 || drawn.Right == whole.Right || drawn.Bottom == whole.Bottom)
        {
            throw new AssetException(picture.File, $"'{picture.Name}' is cut off at the edge of its viewBox");
        }

        // Leaves a margin of one or two pixels and makes the edges even: 5 and 6 on the left both
        // become 4, 10 and 11 on the right both become 12. The check above keeps the result inside
        // the whole image.
        var area = new SKRectI((drawn.Left - 1) & ~1, (drawn.Top - 1) & ~1, (drawn.Right + 2) & ~1, (drawn.Bottom + 2) & ~1);
        var size = new Vector2(area.Width, area.Height);
        var origin = (-picture.Corner - new Vector2(area.Left, area.Top)) / size;
        // Y is flipped because the pivot counts from the bottom. With the corner (-32, -60) and an
        // area of 56 x 50 at (4, 10), the origin is (0.5, 1) and the pivot (0.5, 0).
        return new Painted(picture, size, new Vector2(origin.X, 1 - origin.Y), Paint(drawing, area, 1), Paint(drawing, area, 0.5f));
    }

    /// <summary>
    /// Rounds up to an even number: 15 and 16 give 16, 16.1 gives 18.
    /// </summary>
    private static int Even(float length) => ((int)MathF.Ceiling(length) + 1) & ~1;

    private static SKBitmap Paint(SKPicture drawing, SKRectI area, float scale)
    {
        var bitmap = new SKBitmap(new SKImageInfo((int)(area.Width * scale), (int)(area.Height * scale), SKColorType.Rgba8888, SKAlphaType.Premul));
        using var canvas = new SKCanvas(bitmap);
        canvas.Clear(SKColors.Transparent);
        canvas.Scale(scale);
        // Points are shifted first and then scaled: with Left 4 and scale 0.5, x = 10 lands at 3.
        canvas.Translate(-area.Left, -area.Top);
        canvas.DrawPicture(drawing);
        return bitmap;
    }

    private static SKRectI DrawnArea(SKBitmap bitmap)
    {
        var pixels = bitmap.GetPixelSpan();
        var (left, top, right, bottom) = (bitmap.Width, bitmap.Height, 0, 0);
        for (var y = 0; y < bitmap.Height; y++)
        {
            var row = pixels.Slice(y * bitmap.RowBytes, bitmap.Width * 4);
            // With premultiplied alpha a fully transparent pixel is four zero bytes, so any other
            // byte marks a visible pixel. Byte 21 belongs to pixel 5.
            var first = row.IndexOfAnyExcept((byte)0);
            if (first >= 0)
            {
                left = Math.Min(left, first / 4);
                right = Math.Max(right, (row.LastIndexOfAnyExcept((byte)0) / 4) + 1);
                top = Math.Min(top, y);
                bottom = y + 1;
            }
        }

        // Right and bottom are exclusive, so a single visible pixel already makes "right" at least
        // 1.
        return right == 0 ? SKRectI.Empty : new SKRectI(left, top, right, bottom);
    }
}
