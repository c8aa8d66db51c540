using System.Numerics;

namespace Nexo;

/// <summary>A stroke of the pen. Lengths are relative to the font size, and y points up.</summary>
/// <param name="curves">The start point, followed by two control points and the end point of each Bézier curve.</param>
/// <param name="pen">The pen width relative to the regular pen.</param>
/// <param name="branches">
/// Whether the stroke branches off another one. It then starts thin, so that the corner between them stays open.
/// </param>
internal sealed class PenStroke(Vector2[] curves, float pen, bool branches)
{
    /// <summary>The number of points that each curve adds to the start point: two control points and an end point.</summary>
    public const int PointsPerCurve = 3;

    /// <summary>A font size for <see cref="Trace"/> at which a stroke can be measured precisely.</summary>
    public const float PreciseFontSize = 100;

    private const float InitialWidth = 0.5f;
    private const float GrowingLength = 0.3f;
    private const int MinCurveSteps = 4;
    private const int MaxCurveSteps = 24;

    public PenStroke Translate(Vector2 offset)
    {
        var moved = new Vector2[curves.Length];
        for (var i = 0; i < moved.Length; i++)
        {
            moved[i] = curves[i] + offset;
        }

        return new PenStroke(moved, pen, branches);
    }

    /// <summary>Converts the stroke to short straight lines.</summary>
    /// <param name="pixels">The font size in pixels, which determines the number of lines.</param>
    public void Trace(PenTrace trace, float pixels)
    {
        var point = curves[0];
        var length = 0f;
        trace.Start(new Vector3(point, GetPenWidth(0)));
        for (var i = 1; i < curves.Length; i += PointsPerCurve)
        {
            var steps = CountSteps(i, pixels);
            for (var step = 1; step <= steps; step++)
            {
                var next = GetPoint(i, step / (float)steps);
                length += Vector2.Distance(point, next);
                point = next;
                trace.Add(new Vector3(point, GetPenWidth(length)));
            }
        }
    }

    /// <summary>Returns the number of straight lines that represent a curve.</summary>
    private int CountSteps(int firstControlPoint, float pixels)
    {
        var start = curves[firstControlPoint - 1];
        var end = curves[firstControlPoint + 2];
        var isLine = curves[firstControlPoint] == start && curves[firstControlPoint + 1] == end;
        if (isLine && !branches)
        {
            return 1;
        }

        var steps = 1.5f * MathF.Sqrt(Vector2.Distance(start, end) * pixels);
        return (int)Math.Clamp(steps, MinCurveSteps, MaxCurveSteps);
    }

    /// <summary>Returns the pen width at a distance from the start of the stroke.</summary>
    private float GetPenWidth(float length)
    {
        var growth = branches ? Math.Min(1, length / GrowingLength) : 1;
        return pen * (InitialWidth + ((1 - InitialWidth) * growth * (2 - growth)));
    }

    private Vector2 GetPoint(int firstControlPoint, float t)
    {
        // Cubic Bézier curve
        var s = 1 - t;
        return (s * s * s * curves[firstControlPoint - 1])
            + (3 * s * s * t * curves[firstControlPoint])
            + (3 * s * t * t * curves[firstControlPoint + 1])
            + (t * t * t * curves[firstControlPoint + 2]);
    }
}

/// <summary>The points of a stroke. The z value is the pen width relative to the regular pen. The list is reused for each stroke.</summary>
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
