using System.Numerics;

namespace Nexo;

/// <summary>A letter of the game's font, which consists of strokes with a round pen.</summary>
internal sealed class StrokeGlyph : ShapeGlyph
{
    /// <summary>The regular pen width in thousandths of the font size.</summary>
    public const byte RegularWeight = 150;

    /// <summary>
    /// The height of the pen relative to its width. With a circular pen, horizontal strokes would look heavier than vertical ones.
    /// </summary>
    private const float RelativePenHeight = 0.88f;

    /// <summary>The width of the widest pen as a multiple of the regular pen, rounded up slightly.</summary>
    private const float WidestPen = 1.2f;

    private const float GapToOtherFonts = 0.08f;

    private readonly EdgeProfile _edges;

    public StrokeGlyph(PenStroke[] strokes)
    {
        Strokes = strokes;
        Bounds = GetBounds(strokes);
        var halfPenWidth = RegularWeight / 2000f;
        _edges = EdgeProfile.CreateFromStrokes(strokes, new Vector2(1, RelativePenHeight) * halfPenWidth);
        Left = _edges.Left;
        Right = _edges.Right;
    }

    /// <summary>Creates the glyph of a space between words.</summary>
    public StrokeGlyph(float width)
    {
        Strokes = [];
        _edges = EdgeProfile.CreateSpace(width);
        Right = width;
    }

    /// <summary>Creates a copy of a letter with a different width, in which the letter is centred.</summary>
    public StrokeGlyph(StrokeGlyph letter, float width)
    {
        Strokes = letter.Strokes;
        Bounds = letter.Bounds;
        _edges = EdgeProfile.CreateSpace(width);
        Left = letter.Bounds.Center.X - (width / 2);
        Right = Left + width;
    }

    public PenStroke[] Strokes { get; }

    /// <summary>The bounding box of all strokes, ignoring their width.</summary>
    public Rect Bounds { get; }

    public override float GetGapTo(Glyph next) =>
        next is StrokeGlyph letter ? EdgeProfile.GetGap(_edges, letter._edges) : GapToOtherFonts;

    public override PixelBox GetCoveredPixels(in GlyphStyle style)
    {
        if (Strokes.Length == 0)
        {
            return default;
        }

        var margin = (style.StrokeWidthPixels / 2 * WidestPen) + style.OutlinePixels;
        var size = style.FontSizePixels;
        return PixelBox.FromBounds(
            (Bounds.X * size) - margin + style.ShiftPixels,
            (-Bounds.Top * size) - margin,
            (Bounds.Right * size) + margin + style.ShiftPixels,
            (-Bounds.Y * size) + margin);
    }

    public override void Paint(in GlyphStyle style, in PixelBox pixelBounds, in PixelArea target)
    {
        var toPixels = Matrix3x2.CreateScale(style.FontSizePixels, -style.FontSizePixels)
            * Matrix3x2.CreateTranslation(style.ShiftPixels - pixelBounds.Left, -pixelBounds.Top);
        PenRaster.Paint(Strokes, toPixels, new Vector2(1, RelativePenHeight) * style.StrokeWidthPixels, style.OutlinePixels, target);
    }

    /// <summary>
    /// Returns the bounding box of the centre lines of all strokes. Ignores the pen width, which is the z value of each point.
    /// </summary>
    private static Rect GetBounds(PenStroke[] strokes)
    {
        var trace = new PenTrace();
        var min = new Vector3(float.PositiveInfinity);
        var max = new Vector3(float.NegativeInfinity);
        foreach (var stroke in strokes)
        {
            stroke.Trace(trace, PenStroke.PreciseFontSize);
            for (var i = 0; i < trace.Count; i++)
            {
                min = Vector3.Min(min, trace[i]);
                max = Vector3.Max(max, trace[i]);
            }
        }

        return new Rect(min.X, min.Y, max.X - min.X, max.Y - min.Y);
    }
}
