using System.Numerics;

namespace Nexo;

/// <summary>The left and right outlines of a letter at each height, which determine the spacing between letters.</summary>
/// <remarks>The white space between two letters has the same visual weight for every pair, so the font needs no kerning table.</remarks>
internal sealed class EdgeProfile
{
    private const int RowCount = 32;
    private const float Bottom = -0.28f;

    /// <summary>The height of a row, relative to the font size. Each row is a horizontal strip of a letter.</summary>
    private const float RowHeight = 0.04f;

    /// <summary>
    /// The gap between two letters with vertical sides, relative to the font size, before <see cref="StrokeGapPerRow"/> is added.
    /// </summary>
    /// <remarks>All other spacing is based on these two values.</remarks>
    private const float StrokeGap = 0.09f;

    /// <summary>The additional gap for each row in which both letters have ink, relative to the font size.</summary>
    private const float StrokeGapPerRow = 0.002f;

    /// <summary>
    /// Controls how strongly the narrowest parts of the gap between two letters count. Smaller values give them more weight.
    /// </summary>
    private const float Softness = 0.06f;

    private const float SmallestGap = 0.065f;
    private const float NoInk = 10;

    /// <summary>
    /// The minimum number of rows in which two neighbouring letters both have ink. If there are fewer, as next to a full stop, the gap is
    /// larger than normal.
    /// </summary>
    private const int MinRowCountForNormalGap = 12;
    private const float GapPerMissingRow = 0.003f;
    private const float MaxOverlap = 1;
    private const float MaxOverlapWithFewRows = 0.06f;

    private const int SearchSteps = 10;

    private readonly float[] _leftInsets = new float[RowCount];
    private readonly float[] _rightInsets = new float[RowCount];
    private int _firstRow = RowCount;
    private int _endRow;

    private EdgeProfile()
    {
    }

    public float Left { get; private set; }

    public float Right { get; private set; }

    /// <summary>Creates the profile of the space character, which has vertical edges as high as a capital letter.</summary>
    public static EdgeProfile CreateSpace(float width) => new()
    {
        Right = width,
        _firstRow = GetRow(0),
        _endRow = GetRow(0.72f),
    };

    /// <summary>Creates the profile of a letter from its strokes.</summary>
    /// <param name="pen">Half the width and half the height of the pen for regular strokes, relative to the font size.</param>
    public static EdgeProfile CreateFromStrokes(PenStroke[] strokes, Vector2 pen)
    {
        var leftEdges = new float[RowCount];
        var rightEdges = new float[RowCount];
        Array.Fill(leftEdges, float.PositiveInfinity);
        Array.Fill(rightEdges, float.NegativeInfinity);

        var trace = new PenTrace();
        foreach (var stroke in strokes)
        {
            stroke.Trace(trace, PenStroke.PreciseFontSize);
            for (var i = 1; i < trace.Count; i++)
            {
                AddInk(trace[i - 1], trace[i], pen, leftEdges, rightEdges);
            }
        }

        return new EdgeProfile(leftEdges, rightEdges);
    }

    private EdgeProfile(float[] leftEdges, float[] rightEdges)
    {
        Left = leftEdges[0];
        Right = rightEdges[0];
        for (var row = 1; row < RowCount; row++)
        {
            Left = Math.Min(Left, leftEdges[row]);
            Right = Math.Max(Right, rightEdges[row]);
        }

        for (var row = 0; row < RowCount; row++)
        {
            var hasInk = leftEdges[row] <= rightEdges[row];
            _leftInsets[row] = hasInk ? leftEdges[row] - Left : NoInk;
            _rightInsets[row] = hasInk ? Right - rightEdges[row] : NoInk;
            if (hasInk)
            {
                _firstRow = Math.Min(_firstRow, row);
                _endRow = row + 1;
            }
        }

        FillGaps();
        ExtendInk(_leftInsets);

        // The right edges are extended by two rows. One would be enough, but would change the spacing of all text.
        ExtendInk(_rightInsets);
        ExtendInk(_rightInsets);
    }

    /// <summary>Returns the horizontal distance between the rightmost point of one letter and the leftmost point of the next.</summary>
    /// <remarks>A negative distance means that one letter extends above or below the other.</remarks>
    public static float GetGap(EdgeProfile before, EdgeProfile after)
    {
        var firstRow = Math.Max(before._firstRow, after._firstRow);
        var endRow = Math.Min(before._endRow, after._endRow);
        if (firstRow >= endRow)
        {
            return SmallestGap;
        }

        Span<float> whiteSpace = stackalloc float[RowCount];
        var nearest = NoInk;
        for (var row = 0; row < RowCount; row++)
        {
            whiteSpace[row] = before._rightInsets[row] + after._leftInsets[row];
            nearest = Math.Min(nearest, whiteSpace[row]);
        }

        var commonRowCount = endRow - firstRow;
        var gapBetweenStrokes = StrokeGap + (StrokeGapPerRow * commonRowCount);
        var smallestGap = SmallestGap + (GapPerMissingRow * Math.Max(0, MinRowCountForNormalGap - commonRowCount));
        var maxOverlap = commonRowCount < MinRowCountForNormalGap ? MaxOverlapWithFewRows : MaxOverlap;

        // Finds the gap at which the letters are as close to each other as two vertical strokes of the same height, by binary search. The
        // closeness is the sum of 1 / distance over all common rows, so that the narrowest rows count most.
        var wantedCloseness = commonRowCount / (gapBetweenStrokes + Softness);
        var low = Math.Max(smallestGap - nearest, -maxOverlap);
        var high = gapBetweenStrokes;
        for (var i = 0; i < SearchSteps; i++)
        {
            var gap = (low + high) / 2;
            var closeness = 0f;
            for (var row = firstRow; row < endRow; row++)
            {
                closeness += 1 / (gap + whiteSpace[row] + Softness);
            }

            if (closeness > wantedCloseness)
            {
                low = gap;
            }
            else
            {
                high = gap;
            }
        }

        return (low + high) / 2;
    }

    /// <summary>Treats empty rows within a character as filled, such as the gap between the dots of a colon.</summary>
    private void FillGaps()
    {
        for (var row = _firstRow + 1; row < _endRow; row++)
        {
            if (_leftInsets[row] == NoInk)
            {
                _leftInsets[row] = _leftInsets[row - 1];
                _rightInsets[row] = _rightInsets[row - 1];
            }
        }
    }

    /// <summary>
    /// Extends the ink of each row to the adjacent rows, so that parts of neighbouring letters do not touch even if their heights differ
    /// slightly.
    /// </summary>
    private static void ExtendInk(float[] insets)
    {
        var previous = NoInk;
        for (var row = 0; row < RowCount; row++)
        {
            var next = row + 1 < RowCount ? insets[row + 1] : NoInk;
            var nearest = Math.Min(previous, Math.Min(insets[row], next));
            previous = insets[row];
            insets[row] = nearest;
        }
    }

    private static int GetRow(float y) => (int)((y - Bottom) / RowHeight);

    /// <summary>Extends the left and right edges of a letter to include a straight stroke.</summary>
    private static void AddInk(Vector3 from, Vector3 to, Vector2 pen, float[] leftEdges, float[] rightEdges)
    {
        var stepCount = (int)(Vector3.Distance(from, to) / RowHeight) + 1;
        for (var step = 0; step <= stepCount; step++)
        {
            var point = Vector3.Lerp(from, to, step / (float)stepCount);
            AddPenMark(point, pen * point.Z, leftEdges, rightEdges);
        }
    }

    /// <summary>Extends the left and right edges of a letter to include the ellipse that the pen draws at a point.</summary>
    private static void AddPenMark(Vector3 point, Vector2 pen, float[] leftEdges, float[] rightEdges)
    {
        var lastRow = Math.Min(RowCount - 1, GetRow(point.Y + pen.Y));
        for (var row = Math.Max(0, GetRow(point.Y - pen.Y)); row <= lastRow; row++)
        {
            var rowCenter = Bottom + ((row + 0.5f) * RowHeight);
            var offset = (rowCenter - point.Y) / pen.Y;
            if (Math.Abs(offset) < 1)
            {
                var halfWidth = pen.X * MathF.Sqrt(1 - (offset * offset));
                leftEdges[row] = Math.Min(leftEdges[row], point.X - halfWidth);
                rightEdges[row] = Math.Max(rightEdges[row], point.X + halfWidth);
            }
        }
    }
}
