using SkiaSharp;

namespace Nexo;

/// <summary>A letter that is drawn with a rounded pen.</summary>
internal sealed class LetteringGlyph : ShapeGlyph
{
    /// <summary>The pen's usual width in thousandths of the text size.</summary>
    public const byte RegularWeight = 150;

    /// <summary>Level strokes look heavier than upright ones, so the pen is a little flatter than wide.</summary>
    private const float Flatness = 0.88f;

    private const float GapBesideOthers = 0.08f;

    private readonly EdgeProfile _edges;

    public LetteringGlyph(IReadOnlyList<PenStroke> strokes)
    {
        Strokes = strokes;
        Bounds = strokes.Select(s => s.Path.TightBounds).Aggregate(SKRect.Union);
        _edges = EdgeProfile.Of(strokes, RegularWeight / 1000f, Flatness);
        Left = _edges.Left;
        Right = _edges.Right;
    }

    /// <summary>A space between words.</summary>
    public LetteringGlyph(float width)
    {
        Strokes = [];
        _edges = EdgeProfile.Blank(width);
        Right = width;
    }

    public IReadOnlyList<PenStroke> Strokes { get; }

    /// <summary>Where the middle of the pen goes, y upwards.</summary>
    public SKRect Bounds { get; }

    public override float GapTo(Glyph next) =>
        next is LetteringGlyph letter ? EdgeProfile.Gap(_edges, letter._edges) : GapBesideOthers;

    public override SKRect Cover(in GlyphStyle style)
    {
        if (Strokes.Count == 0)
        {
            return SKRect.Empty;
        }

        var reach = (style.PenPixels * 0.6f) + style.OutlinePixels;
        var size = style.Pixels;
        return new SKRect((Bounds.Left * size) - reach, (-Bounds.Bottom * size) - reach, (Bounds.Right * size) + reach, (-Bounds.Top * size) + reach);
    }

    public override void Paint(SKCanvas canvas, in GlyphStyle style)
    {
        var width = style.PenPixels + (2 * style.OutlinePixels);
        var flattening = ((style.PenPixels * Flatness) + (2 * style.OutlinePixels)) / width;
        using var shape = new SKPathBuilder();
        foreach (var stroke in Strokes)
        {
            stroke.AddInk(shape, SKMatrix.CreateScale(style.Pixels, -style.Pixels / flattening), style.PenPixels, style.OutlinePixels);
        }

        using var ink = shape.Detach();
        using var white = new SKPaint { IsAntialias = true, Color = SKColors.White };
        canvas.Scale(1, flattening);
        canvas.DrawPath(ink, white);
    }
}
