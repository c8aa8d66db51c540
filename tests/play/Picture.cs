using Nexo;

namespace Play;

/// <summary>What a person sees in a window.</summary>
internal sealed class Picture(Texture pixels)
{
    public int Width => pixels.Width;

    public int Height => pixels.Height;

    /// <summary>How many colours there are; an empty or torn window has few.</summary>
    public int Colours { get; } = Enumerable.Range(0, pixels.Pixels.Length / 4).Select(i => BitConverter.ToUInt32(pixels.Pixels, i * 4)).Distinct().Count();

    public static bool AreAlike(Color a, Color b) => Math.Abs(a.R - b.R) + Math.Abs(a.G - b.G) + Math.Abs(a.B - b.B) < 0.1f;

    /// <summary>The colour at a place given as shares of width and height from the upper left.</summary>
    public Color At(double x, double y) => pixels.GetPixel((int)(x * (Width - 1)), (int)((1 - y) * (Height - 1)));

    /// <summary>The share of pixels that differ from another picture around a place, in a square of that share of the height.</summary>
    public double Change(Picture other, double x = 0.5, double y = 0.5, double size = 2)
    {
        var (changed, all) = (0, 0);
        for (var row = 0; row < Height; row++)
        {
            for (var column = 0; column < Width; column++)
            {
                if (Math.Abs(column - (x * Width)) < size * Height / 2 && Math.Abs(row - (y * Height)) < size * Height / 2)
                {
                    all++;
                    changed += pixels.GetPixel(column, Height - 1 - row) != other.PixelAt(column, Height - 1 - row) ? 1 : 0;
                }
            }
        }

        return changed / (double)Math.Max(1, all);
    }

    public void Save(string file) => File.WriteAllBytes(file, pixels.ToPng());

    private Color PixelAt(int x, int y) => x < pixels.Width && y < pixels.Height ? pixels.GetPixel(x, y) : Color.Clear;
}
