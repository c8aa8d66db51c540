using SkiaSharp;

namespace Nexo;

/// <summary>One movement of the pen. Lengths are parts of the text size.</summary>
/// <param name="Path">The way of the pen's middle.</param>
/// <param name="Pen">Width of the pen against the usual one.</param>
/// <param name="Branches">The stroke grows out of another one: it begins thin, so that the corner between them stays open.</param>
internal sealed record PenStroke(SKPath Path, float Pen = 1, bool Branches = false)
{
    private const float ThinStart = 0.5f;
    private const float GrowingLength = 0.3f;
    private const int GrowingSteps = 12;

    private const float UnitsToTheSize = 100;

    /// <summary>Reads a path in which a sign before an M chooses the pen: ~ for a branch, - for a light pen, + for a full one.</summary>
    public static List<PenStroke> Read(string description)
    {
        var strokes = new List<PenStroke>();
        for (var start = description.IndexOf('M', StringComparison.Ordinal); start >= 0;)
        {
            var next = description.IndexOf('M', start + 1);
            var sign = start > 0 ? description[start - 1] : ' ';
            var path = description[start..(next < 0 ? description.Length : next)].TrimEnd('~', '-', '+', ' ');
            strokes.Add(new PenStroke(ReadPath(path), sign switch { '-' => 0.84f, '+' => 1.16f, _ => 1 }, sign == '~'));
            start = next;
        }

        return strokes;
    }

    public PenStroke MovedBy(float x, float y)
    {
        var moved = new SKPath();
        Path.Transform(SKMatrix.CreateTranslation(x, y), moved);
        return this with { Path = moved };
    }

    /// <summary>Adds the ink of this stroke to a shape.</summary>
    /// <param name="toPixels">From parts of the text size to pixels.</param>
    /// <param name="width">Width of the usual pen in pixels.</param>
    /// <param name="outline">Reach around the ink in pixels.</param>
    public void AddInk(SKPathBuilder shape, SKMatrix toPixels, float width, float outline)
    {
        using var path = new SKPath();
        Path.Transform(toPixels, path);
        using var pen = new SKPaint { IsStroke = true, StrokeCap = SKStrokeCap.Round, StrokeJoin = SKStrokeJoin.Round };
        if (!Branches)
        {
            Add(shape, path, pen, (width * Pen) + (2 * outline));
            return;
        }

        using var measure = new SKPathMeasure(path, false, 4);
        var growing = Math.Min(measure.Length, GrowingLength * toPixels.ScaleX);
        for (var i = 0; i < GrowingSteps; i++)
        {
            var along = i / (float)GrowingSteps;
            var grown = ThinStart + ((1 - ThinStart) * along * (2 - along));
            using var piece = measure.GetSegment(growing * along, growing * (i + 1) / GrowingSteps, true);
            Add(shape, piece, pen, (width * Pen * grown) + (2 * outline));
        }

        using var rest = measure.GetSegment(growing, measure.Length, true);
        Add(shape, rest, pen, (width * Pen) + (2 * outline));
    }

    private static void Add(SKPathBuilder shape, SKPath? way, SKPaint pen, float width)
    {
        pen.StrokeWidth = width;
        if (way != null && pen.GetFillPath(way) is { } ink)
        {
            shape.AddPath(ink, SKPathAddMode.Append);
            ink.Dispose();
        }
    }

    private static SKPath ReadPath(string path)
    {
        using var units = SKPath.ParseSvgPathData(path) ?? throw new FormatException($"lettering: '{path}' is no path.");
        var read = new SKPath();
        units.Transform(SKMatrix.CreateScale(1 / UnitsToTheSize, 1 / UnitsToTheSize), read);
        return read;
    }
}
