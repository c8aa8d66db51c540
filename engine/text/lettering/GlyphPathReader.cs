using System.Numerics;

namespace Nexo;

/// <summary>Reads pen strokes from a path with the SVG commands M, L, H, V and C.</summary>
/// <remarks>
/// A character before an M selects the pen: ~ for a stroke that branches off another one, - for a thin pen, + for a thick pen.
/// </remarks>
internal struct GlyphPathReader(string path)
{
    private const float UnitsPerFontSize = 100;
    private const float ThinPen = 0.84f;
    private const float ThickPen = 1.16f;

    private int _position;

    public static PenStroke[] Read(string path)
    {
        var strokeCount = path.Count(static character => character == 'M');
        var reader = new GlyphPathReader(path);
        var strokes = new PenStroke[strokeCount];
        for (var i = 0; i < strokeCount; i++)
        {
            strokes[i] = reader.ReadStroke();
        }

        return strokes;
    }

    private PenStroke ReadStroke()
    {
        // A character before the "M" selects a special pen.
        var penType = ' ';
        if (path[_position] != 'M')
        {
            penType = path[_position];
            _position++;
        }

        // Skips the "M".
        _position++;

        // The start point is followed by two control points and the end point of each curve.
        var points = new Vector2[1 + (PenStroke.PointsPerCurve * CountCurves())];
        points[0] = ReadPoint();
        for (var curveIndex = 1; curveIndex < points.Length; curveIndex += PenStroke.PointsPerCurve)
        {
            ReadCurve(points, curveIndex);
        }

        var relativePenWidth = penType switch
        {
            '-' => ThinPen,
            '+' => ThickPen,
            _ => 1,
        };
        return new PenStroke(points, relativePenWidth, isBranch: penType == '~');
    }

    /// <summary>Returns the number of curves in the current stroke. Each curve begins with the letter of its command.</summary>
    private readonly int CountCurves()
    {
        var count = 0;
        for (var i = _position; i < path.Length && path[i] != 'M'; i++)
        {
            if (char.IsAsciiLetter(path[i]))
            {
                count++;
            }
        }

        return count;
    }

    /// <summary>Reads a command and stores two control points and the end point of its curve.</summary>
    private void ReadCurve(Vector2[] points, int curveIndex)
    {
        var start = points[curveIndex - 1];
        var command = path[_position];
        _position++;
        if (command == 'C')
        {
            points[curveIndex] = ReadPoint();
            points[curveIndex + 1] = ReadPoint();
            points[curveIndex + 2] = ReadPoint();
            return;
        }

        var end = command switch
        {
            'H' => start with { X = ReadNumber() },
            'V' => start with { Y = ReadNumber() },
            'L' => ReadPoint(),
            _ => throw new FormatException($"The font contains the unknown command '{command}' in the path '{path}'."),
        };

        // A straight line is a curve whose control points are its ends.
        points[curveIndex] = start;
        points[curveIndex + 1] = end;
        points[curveIndex + 2] = end;
    }

    private Vector2 ReadPoint() => new(ReadNumber(), ReadNumber());

    private float ReadNumber()
    {
        if (path[_position] == ' ')
        {
            _position++;
        }

        var sign = 1;
        if (path[_position] == '-')
        {
            sign = -1;
            _position++;
        }

        var number = 0;
        while (_position < path.Length && char.IsAsciiDigit(path[_position]))
        {
            number = (number * 10) + path[_position] - '0';
            _position++;
        }

        return sign * number / UnitsPerFontSize;
    }
}
