using System.Runtime.InteropServices;
using Nexo;

namespace Play;

/// <summary>A screenshot of a window. Positions are from 0 to 1, measured from the upper left.</summary>
internal sealed class Screenshot(Texture pixels)
{
    public int Width => pixels.Width;

    public int Height => pixels.Height;

    /// <summary>The number of different colours. An empty or damaged window has few.</summary>
    public int ColorCount { get; } = CountColors(pixels.Pixels);

    public static bool AreSimilar(Color a, Color b) => Math.Abs(a.R - b.R) + Math.Abs(a.G - b.G) + Math.Abs(a.B - b.B) < 0.1f;

    /// <summary>Returns the colour at a position.</summary>
    public Color GetColor(double x, double y) => pixels.GetPixel((int)(x * (Width - 1)), (int)((1 - y) * (Height - 1)));

    /// <summary>Returns the fraction of pixels that differ from another screenshot.</summary>
    public double GetDifference(Screenshot other)
    {
        const int BytesPerPixel = 4;
        var differentByteCount = 0;
        for (var i = 0; i < pixels.Pixels.Length; i += BytesPerPixel)
        {
            if (!pixels.Pixels.AsSpan(i, BytesPerPixel).SequenceEqual(other.GetPixelBytes(i)))
            {
                differentByteCount += BytesPerPixel;
            }
        }

        return differentByteCount / (double)pixels.Pixels.Length;
    }

    /// <summary>Returns the fraction of an area that looks different in another screenshot.</summary>
    public double GetDifference(Screenshot other, Rect area) =>
        GetSamplePoints(area).Average(point => AreSimilar(GetColor(point.X, point.Y), other.GetColor(point.X, point.Y)) ? 0 : 1);

    /// <summary>Returns the average brightness of an area, from 0 to 1.</summary>
    public double GetBrightness(Rect area) =>
        GetSamplePoints(area).Select(point => GetColor(point.X, point.Y)).Average(static color => (color.R + color.G + color.B) / 3);

    /// <summary>Searches an area from the bottom up for a spot of a colour, ignoring tiny spots.</summary>
    public bool TryFindSpot(Func<Color, bool> isMatch, Rect area, out (double X, double Y) position)
    {
        const double Step = 0.01;
        for (double y = area.Top; y > area.Y; y -= Step)
        {
            for (double x = area.X; x < area.Right; x += Step)
            {
                if (isMatch(GetColor(x, y)) && HasSpot(isMatch, x, y))
                {
                    position = (x, y);
                    return true;
                }
            }
        }

        position = default;
        return false;
    }

    /// <summary>Returns whether a colour covers more than a tiny spot around a position.</summary>
    public bool HasSpot(Func<Color, bool> isMatch, double x, double y)
    {
        var centerX = (int)(x * Width);
        var centerY = (int)((1 - y) * Height);
        var radius = Height / 40;
        var minPixelCount = radius;
        var matchingPixelCount = 0;
        for (var row = Math.Max(0, centerY - radius); row < Math.Min(Height, centerY + radius); row++)
        {
            for (var column = Math.Max(0, centerX - radius); column < Math.Min(Width, centerX + radius); column++)
            {
                if (isMatch(pixels.GetPixel(column, row)))
                {
                    matchingPixelCount++;
                }
            }
        }

        return matchingPixelCount > minPixelCount;
    }

    public void Save(string path) => File.WriteAllBytes(path, pixels.ToPng());

    private static int CountColors(byte[] pixels) => MemoryMarshal.Cast<byte, uint>(pixels).ToArray().Distinct().Count();

    /// <summary>Returns a grid of points that covers an area.</summary>
    private static IEnumerable<(double X, double Y)> GetSamplePoints(Rect area)
    {
        const int PointsPerSide = 150;
        for (var row = 0; row < PointsPerSide; row++)
        {
            for (var column = 0; column < PointsPerSide; column++)
            {
                yield return (area.X + (area.Width * column / PointsPerSide), area.Y + (area.Height * row / PointsPerSide));
            }
        }
    }

    /// <summary>Returns the bytes of the pixel at an index, or an empty span if the screenshot is too small.</summary>
    private ReadOnlySpan<byte> GetPixelBytes(int start) => start < pixels.Pixels.Length ? pixels.Pixels.AsSpan(start, 4) : [];
}
