using System.Numerics;
using SkiaSharp;
using Svg.Skia;

namespace Bake;

/// <summary>
/// A sprite rendered at full and at half size. The width and height of the full-size image are even numbers, so that they can be halved
/// exactly.
/// </summary>
internal sealed record RenderedSprite(SpriteDrawing Source, Vector2 Size, Vector2 Pivot, SKBitmap FullImage, SKBitmap HalfImage)
{
    public static RenderedSprite Render(SpriteDrawing source)
    {
        using var svg = new SKSvg();
        var drawing = LoadPicture(svg, source);
        var viewBox = new SKRectI(0, 0, RoundUpToEven(source.Size.X), RoundUpToEven(source.Size.Y));
        var fullImage = DrawBitmap(drawing, viewBox, scale: 1);
        var drawnArea = FindVisibleArea(fullImage);
        if (drawnArea.IsEmpty)
        {
            throw new AssetException(source.File, $"'{source.Name}' has no visible shapes inside its viewBox");
        }

        if (source.Pivot is { } pivot)
        {
            return new RenderedSprite(source, source.Size, pivot, fullImage, DrawBitmap(drawing, viewBox, scale: 0.5f));
        }

        var isCutOff =
            drawnArea.Left == 0 || drawnArea.Top == 0 || drawnArea.Right == viewBox.Right || drawnArea.Bottom == viewBox.Bottom;
        if (isCutOff)
        {
            throw new AssetException(source.File, $"'{source.Name}' is cut off at the edge of its viewBox");
        }

        // A margin of at least one pixel keeps the edges smooth. All coordinates are even, because the image is also rendered at half size.
        // Adding 2 before rounding down leaves at least one pixel.
        var area = new SKRectI(
            RoundDownToEven(drawnArea.Left - 1),
            RoundDownToEven(drawnArea.Top - 1),
            RoundDownToEven(drawnArea.Right + 2),
            RoundDownToEven(drawnArea.Bottom + 2));
        var size = new Vector2(area.Width, area.Height);
        var origin = (-source.Corner - new Vector2(area.Left, area.Top)) / size;
        var originAsPivot = new Vector2(origin.X, 1 - origin.Y);
        return new RenderedSprite(source, size, originAsPivot, DrawBitmap(drawing, area, scale: 1), DrawBitmap(drawing, area, scale: 0.5f));
    }

    /// <summary>
    /// Creates a picture from a sprite's SVG code. The picture belongs to <paramref name="svg"/>, and must not be used after that object is
    /// disposed.
    /// </summary>
    private static SKPicture LoadPicture(SKSvg svg, SpriteDrawing source)
    {
        SKPicture? picture;
        try
        {
            picture = svg.FromSvg(source.Svg);
        }
        catch (Exception e)
        {
            throw new AssetException(source.File, $"'{source.Name}' is broken: {e.Message}");
        }

        return picture ?? throw new AssetException(source.File, $"'{source.Name}' is broken: the SVG cannot be rendered");
    }

    private static int RoundDownToEven(int length) => length & ~1;

    private static int RoundUpToEven(float length) => ((int)MathF.Ceiling(length) + 1) & ~1;

    private static SKBitmap DrawBitmap(SKPicture drawing, SKRectI area, float scale)
    {
        var bitmap = new SKBitmap(
            new SKImageInfo((int)(area.Width * scale), (int)(area.Height * scale), SKColorType.Rgba8888, SKAlphaType.Premul));
        using var canvas = new SKCanvas(bitmap);
        canvas.Clear(SKColors.Transparent);
        canvas.Scale(scale);
        canvas.Translate(-area.Left, -area.Top);
        canvas.DrawPicture(drawing);
        return bitmap;
    }

    /// <summary>Returns the smallest area that contains all visible pixels, or an empty area if there are none.</summary>
    private static SKRectI FindVisibleArea(SKBitmap bitmap)
    {
        const int BytesPerPixel = 4;
        var pixels = bitmap.GetPixelSpan();
        var left = bitmap.Width;
        var top = bitmap.Height;
        var right = 0;
        var bottom = 0;
        for (var y = 0; y < bitmap.Height; y++)
        {
            var row = pixels.Slice(y * bitmap.RowBytes, bitmap.Width * BytesPerPixel);

            // The colours are premultiplied with the alpha value, so all bytes of an invisible pixel are 0.
            var firstVisible = row.IndexOfAnyExcept((byte)0);
            if (firstVisible < 0)
            {
                continue;
            }

            var lastVisible = row.LastIndexOfAnyExcept((byte)0);
            left = Math.Min(left, firstVisible / BytesPerPixel);
            right = Math.Max(right, (lastVisible / BytesPerPixel) + 1);
            top = Math.Min(top, y);
            bottom = y + 1;
        }

        return right == 0 ? SKRectI.Empty : new SKRectI(left, top, right, bottom);
    }
}
