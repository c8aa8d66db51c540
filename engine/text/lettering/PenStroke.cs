using System.Numerics;

namespace Nexo;

/// <summary>A stroke of the pen. Lengths are relative to the font size, and y points up.</summary>
/// <param name="points">The start point, followed by two control points and the end point of each Bézier curve.</param>
/// <param name="relativePenWidth">The pen width relative to the regular pen.</param>
/// <param name="isBranch">
/// Whether the stroke branches off another one. Such a stroke starts thin, so that the corner between the two strokes stays open.
/// </param>
internal sealed class PenStroke(Vector2[] points, float relativePenWidth, bool isBranch)
{
    /// <summary>The number of points that each curve adds to the start point: two control points and an end point.</summary>
    public const int PointsPerCurve = 3;

    /// <summary>A font size for <see cref="Trace"/> at which a stroke can be measured precisely.</summary>
    public const float PreciseFontSize = 100;

    private const float InitialWidth = 0.5f;
    private const float GrowingLength = 0.3f;

    /// <summary>Determines how closely the straight lines follow a curve.</summary>
    private const float Precision = 1.5f;
    private const int MinCurveSteps = 4;
    private const int MaxCurveSteps = 24;

    public PenStroke Translate(Vector2 offset)
    {
        var moved = new Vector2[points.Length];
        for (var i = 0; i < moved.Length; i++)
        {
            moved[i] = points[i] + offset;
        }

        return new PenStroke(moved, relativePenWidth, isBranch);
    }

    /// <summary>Converts the stroke to short straight lines.</summary>
    /// <param name="fontSize">The font size in pixels, which determines the number of lines.</param>
    public void Trace(PenTrace trace, float fontSize)
    {
        var point = points[0];
        var length = 0f;
        trace.Start(new Vector3(point, GetPenWidth(0)));
        for (var curveIndex = 1; curveIndex < points.Length; curveIndex += PointsPerCurve)
        {
            var stepCount = CountSteps(curveIndex, fontSize);
            for (var step = 1; step <= stepCount; step++)
            {
                var next = GetPoint(curveIndex, step / (float)stepCount);
                length += Vector2.Distance(point, next);
                point = next;
                trace.Add(new Vector3(point, GetPenWidth(length)));
            }
        }
    }

    /// <summary>Returns the number of straight lines that a curve is divided into.</summary>
    private int CountSteps(int curveIndex, float fontSize)
    {
        var start = points[curveIndex - 1];
        var end = points[curveIndex + 2];
        var isLine = points[curveIndex] == start && points[curveIndex + 1] == end;

        // The pen width changes along a branch, so even a straight branch needs several steps.
        if (isLine && !isBranch)
        {
            return 1;
        }

        var lengthInPixels = Vector2.Distance(start, end) * fontSize;
        var stepCount = Precision * MathF.Sqrt(lengthInPixels);
        return (int)Math.Clamp(stepCount, MinCurveSteps, MaxCurveSteps);
    }

    /// <summary>Returns the pen width at a distance from the start of the stroke.</summary>
    private float GetPenWidth(float length)
    {
        var growth = isBranch ? Math.Min(1, length / GrowingLength) : 1;
        return relativePenWidth * (InitialWidth + ((1 - InitialWidth) * growth * (2 - growth)));
    }

    private Vector2 GetPoint(int curveIndex, float t)
    {
        // Cubic Bézier curve
        var s = 1 - t;
        return (s * s * s * points[curveIndex - 1])
            + (3 * s * s * t * points[curveIndex])
            + (3 * s * t * t * points[curveIndex + 1])
            + (t * t * t * points[curveIndex + 2]);
    }
}

/// <summary>
/// A list of points along a stroke, which is reused for each stroke. The z value of a point is the pen width relative to the regular pen.
/// </summary>
internal sealed class PenTrace
{
    private Vector3[] _points = new Vector3[64];

    public int Count { get; private set; }

    public Vector3 this[int index] => _points[index];

    public void Start(Vector3 point)
    {
        Count = 0;
        Add(point);
    }

    public void Add(Vector3 point)
    {
        if (Count == _points.Length)
        {
            Array.Resize(ref _points, Count * 2);
        }

        _points[Count] = point;
        Count++;
    }
}
