using Nexo;

namespace Play;

/// <summary>A screenshot of a window. Positions are from 0 to 1, measured from the upper left.</summary>
internal sealed class Picture(Texture pixels)
{
    public int Width => pixels.Width;

    public int Height => pixels.Height;

    /// <summary>The number of different colours. An empty or damaged window has few.</summary>
    public int Colours { get; } = Enumerable.Range(0, pixels.Pixels.Length / 4).Select(i => BitConverter.ToUInt32(pixels.Pixels, i * 4)).Distinct().Count();

    public static bool AreAlike(Color a, Color b) => Math.Abs(a.R - b.R) + Math.Abs(a.G - b.G) + Math.Abs(a.B - b.B) < 0.1f;

    /// <summary>Returns the colour at a position.</summary>
    public Color At(double x, double y) => pixels.GetPixel((int)(x * (Width - 1)), (int)((1 - y) * (Height - 1)));

    /// <summary>Returns the fraction of pixels that differ from another screenshot.</summary>
    public double Change(Picture other)
    {
        var changed = 0;
        for (var i = 0; i < pixels.Pixels.Length; i += 4)
        {
            changed += pixels.Pixels.AsSpan(i, 4).SequenceEqual(other.PixelBytes(i)) ? 0 : 4;
        }

        return changed / (double)pixels.Pixels.Length;
    }

    /// <summary>Returns the fraction of an area that looks different in another screenshot.</summary>
    public double Change(Picture other, Rect part) => Places(part).Average(place => AreAlike(At(place.X, place.Y), other.At(place.X, place.Y)) ? 0 : 1);

    /// <summary>Returns the average brightness of an area, from 0 to 1.</summary>
    public double LightOf(Rect part) => Places(part).Select(place => At(place.X, place.Y)).Average(static color => (color.R + color.G + color.B) / 3);

    /// <summary>Searches an area from the bottom up for a spot of a colour, ignoring tiny spots.</summary>
    public bool TryFind(Func<Color, bool> colour, Rect part, out (double X, double Y) place)
    {
        const double Step = 0.01;
        for (double y = part.Top; y > part.Y; y -= Step)
        {
            for (double x = part.X; x < part.Right; x += Step)
            {
                if (colour(At(x, y)) && Has(colour, x, y))
                {
                    place = (x, y);
                    return true;
                }
            }
        }

        place = default;
        return false;
    }

    /// <summary>Returns whether a colour covers more than a tiny spot around a position.</summary>
    public bool Has(Func<Color, bool> colour, double x, double y)
    {
        var (left, top, size) = ((int)(x * Width), (int)((1 - y) * Height), Height / 40);
        var found = 0;
        for (var row = Math.Max(0, top - size); row < Math.Min(Height, top + size); row++)
        {
            for (var column = Math.Max(0, left - size); column < Math.Min(Width, left + size); column++)
            {
                found += colour(pixels.GetPixel(column, row)) ? 1 : 0;
            }
        }

        return found > size;
    }

    public void Save(string file) => File.WriteAllBytes(file, pixels.ToPng());

    private static IEnumerable<(double X, double Y)> Places(Rect part)
    {
        const int Fineness = 150;
        return Enumerable.Range(0, Fineness * Fineness)
            .Select(i => ((double)part.X + (part.Width * (i % Fineness) / Fineness), part.Y + ((double)part.Height * (i / Fineness) / Fineness)));
    }

    private ReadOnlySpan<byte> PixelBytes(int start) => start < pixels.Pixels.Length ? pixels.Pixels.AsSpan(start, 4) : [];
}
