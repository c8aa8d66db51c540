/*
 * Turns a path text into pen strokes, each a start point plus three points per curve, in units of
 * the font size. One reader walks the text once, and its position carries over from stroke to
 * stroke, so the parts must be read in text order. Coordinates are absolute.
 */
using System.Numerics;

namespace Nexo;

/// <summary>Reads pen strokes from a path with the SVG commands M, L, H, V and C.</summary>
/// <remarks>A character before an M selects the pen: ~ for a stroke that branches off another one, - for a thin pen, + for a thick pen.</remarks>
internal struct PathReader(string path)
{
    private const float UnitsToTheSize = 100;
    private const float LightPen = 0.84f;
    private const float FullPen = 1.16f;

    private int _at;

    public static PenStroke[] Read(string path)
    {
        var count = 0;
        foreach (var character in path)
        {
            // Each M begins one stroke, so their number gives the array size.
            count += character == 'M' ? 1 : 0;
        }

        var reader = new PathReader(path);
        var strokes = new PenStroke[count];
        for (var i = 0; i < count; i++)
        {
            strokes[i] = reader.ReadStroke();
        }

        return strokes;
    }

    private PenStroke ReadStroke()
    {
        // Without a pen character the position stays on the M, which the next step skips.
        var sign = path[_at] == 'M' ? ' ' : path[_at++];
        _at++;
        var curves = new Vector2[1 + (3 * CountCurves())];
        curves[0] = ReadPoint();
        for (var i = 1; i < curves.Length; i += 3)
        {
            ReadCurve(curves, i);
        }

        return new PenStroke(curves, sign switch { '-' => LightPen, '+' => FullPen, _ => 1 }, sign == '~');
    }

    /// <summary>
    /// Looks ahead without moving the position; the pen character of a following stroke is no
    /// letter, so it isn't counted.
    /// </summary>
    private readonly int CountCurves()
    {
        var count = 0;
        for (var i = _at; i < path.Length && path[i] != 'M'; i++)
        {
            count += char.IsAsciiLetter(path[i]) ? 1 : 0;
        }

        return count;
    }

    private void ReadCurve(Vector2[] curves, int at)
    {
        var start = curves[at - 1];
        var command = path[_at++];
        if (command == 'C')
        {
            (curves[at], curves[at + 1], curves[at + 2]) = (ReadPoint(), ReadPoint(), ReadPoint());
            return;
        }

        // H and V keep the other coordinate of the start: H50 from (0.1, 0.2) ends at (0.5, 0.2).
        var end = command switch
        {
            'H' => start with { X = ReadNumber() },
            'V' => start with { Y = ReadNumber() },
            'L' => ReadPoint(),
            _ => throw new FormatException($"lettering: '{command}' in '{path}' is no command of a path."),
        };
        (curves[at], curves[at + 1], curves[at + 2]) = (start, end, end);
    }

    private Vector2 ReadPoint() => new(ReadNumber(), ReadNumber());

    /// <summary>
    /// Skips at most one space and stops at the first non-digit, so a minus also separates numbers:
    /// "10-20" gives 0.1, then -0.2.
    /// </summary>
    private float ReadNumber()
    {
        _at += path[_at] == ' ' ? 1 : 0;
        var sign = path[_at] == '-' ? -1 : 1;
        _at += sign < 0 ? 1 : 0;
        var number = 0;
        while (_at < path.Length && char.IsAsciiDigit(path[_at]))
        {
            number = (number * 10) + path[_at++] - '0';
        }

        return sign * number / UnitsToTheSize;
    }
}
