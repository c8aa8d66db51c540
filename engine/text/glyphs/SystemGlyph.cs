using System.Runtime.InteropServices;
using SkiaSharp;

namespace Nexo;

/// <summary>The glyph of a character in a font of the operating system.</summary>
internal sealed class SystemGlyph : ShapeGlyph
{
    /// <summary>The additional stroke width that makes other fonts match the bolder font of the game, relative to the font size.</summary>
    public const float DefaultThickening = 0.025f;

    /// <summary>The font size at which outlines are loaded. It is large enough for precise outlines.</summary>
    private const float GlyphPathFontSize = 512;

    private readonly SKTypeface _face;
    private readonly string _text;
    private readonly SKPath _outline;
    private readonly float _thickening;
    private readonly SKRect _bounds;

    public SystemGlyph(SKTypeface face, int character, float thickening)
    {
        _face = face;
        _text = char.ConvertFromUtf32(character);
        _thickening = face.IsBold ? 0 : thickening;
        using var font = CreateFont(GlyphPathFontSize);

        // The advance width includes the usual gap to the next glyph.
        Right = font.MeasureText(_text, out var bounds) / GlyphPathFontSize;
        using var path = font.GetGlyphPath(font.GetGlyph(character));

        // A visible character without an outline is an image, such as an emoji.
        var hasOutline = path is { IsEmpty: false };
        IsColored = !hasOutline && !bounds.IsEmpty;
        _outline = Scale(path ?? new SKPath(), 1 / GlyphPathFontSize);
        _bounds = IsColored ? Scale(bounds, 1 / GlyphPathFontSize) : _outline.TightBounds;
    }

    public override bool IsColored { get; }

    public override PixelBox GetCoveredPixels(in GlyphStyle style)
    {
        if (_bounds.IsEmpty || (IsColored && style.Outline > 0))
        {
            return default;
        }

        var bounds = Scale(_bounds, style.FontSizePixels);
        var margin = GetStrokeWidth(style) / 2;
        return PixelBox.FromBounds(
            bounds.Left - margin + style.ShiftPixels,
            bounds.Top - margin,
            bounds.Right + margin + style.ShiftPixels,
            bounds.Bottom + margin);
    }

    public override void Paint(in GlyphStyle style, in PixelBox pixelBounds, in PixelArea target)
    {
        using var pinned = new PinnedGCHandle<byte[]>(target.Pixels);
        var info = new SKImageInfo(target.Width, target.Height, SKColorType.Rgba8888, SKAlphaType.Premul);
        using var surface = SKSurface.Create(info, SkiaPainter.GetAddress(pinned) + target.Start, target.Stride);
        surface.Canvas.Translate(style.ShiftPixels - pixelBounds.Left, -pixelBounds.Top);
        Paint(surface.Canvas, style);
    }

    private static SKRect Scale(SKRect rect, float scale) =>
        new(rect.Left * scale, rect.Top * scale, rect.Right * scale, rect.Bottom * scale);

    private static SKPath Scale(SKPath path, float scale)
    {
        var scaled = new SKPath();
        path.Transform(SKMatrix.CreateScale(scale, scale), scaled);
        return scaled;
    }

    private void Paint(SKCanvas canvas, in GlyphStyle style)
    {
        using var paint = new SKPaint { IsAntialias = true, Color = SKColors.White };
        if (IsColored)
        {
            using var font = CreateFont(style.FontSizePixels);
            canvas.DrawText(_text, 0, 0, SKTextAlign.Left, font, paint);
            return;
        }

        using var shape = Scale(_outline, style.FontSizePixels);
        paint.StrokeWidth = GetStrokeWidth(style);
        paint.StrokeJoin = SKStrokeJoin.Round;
        paint.Style = paint.StrokeWidth > 0 ? SKPaintStyle.StrokeAndFill : SKPaintStyle.Fill;
        canvas.DrawPath(shape, paint);
    }

    /// <summary>Returns the width of the additional stroke around the outline of the glyph, in pixels.</summary>
    private float GetStrokeWidth(in GlyphStyle style)
    {
        var boldness = Math.Max(0, style.Weight - StrokeGlyph.RegularWeight) / 1000f;
        return (style.FontSizePixels * (_thickening + boldness)) + (2 * style.OutlinePixels);
    }

    private SKFont CreateFont(float size) => new(_face, size) { Hinting = SKFontHinting.None, Subpixel = true, LinearMetrics = true };
}
