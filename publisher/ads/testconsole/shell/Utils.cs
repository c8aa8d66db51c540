using Nexo;

namespace Quenza.Ads.TestConsole;

public static class Utils
{
    private const int Channels = 4;

    /// <summary>Resizes an image with bilinear filtering.</summary>
    public static Texture ResizeTexture2D(Texture source, int targetWidth, int targetHeight)
    {
        var target = new Texture(targetWidth, targetHeight) { Name = source.Name };
        var (from, to) = (source.Pixels, target.Pixels);
        var columns = Array.ConvertAll([.. Enumerable.Range(0, targetWidth)], x => Sample(x, targetWidth, source.Width));
        for (var y = 0; y < targetHeight; y++)
        {
            var (low, high, up) = Sample(y, targetHeight, source.Height);

            // Y coordinates start at the lowest row, which is stored last.
            var (lowRow, highRow) = ((source.Height - 1 - low) * source.Width, (source.Height - 1 - high) * source.Width);
            var pixel = (targetHeight - 1 - y) * targetWidth * Channels;
            foreach (var (left, right, along) in columns)
            {
                for (var channel = 0; channel < Channels; channel++)
                {
                    var below = float.Lerp(From(lowRow + left), From(lowRow + right), along);
                    var above = float.Lerp(From(highRow + left), From(highRow + right), along);
                    to[pixel++] = (byte)(float.Lerp(below, above, up) + 0.5f);

                    float From(int place) => from[(place * Channels) + channel];
                }
            }
        }

        return target;
    }

    /// <summary>Returns the two nearest source pixels in one direction, and the weight of the second pixel.</summary>
    private static (int First, int Second, float Share) Sample(int place, int target, int source)
    {
        var exact = (float)place / target * source;
        var first = Math.Min((int)exact, source - 1);
        return (first, Math.Min(first + 1, source - 1), exact - first);
    }
}
