/*
 * Scales images by blending the four source pixels nearest to each target position.
 * GetInterpolation finds the two neighbours and their weight in one direction, and ResizeTexture2D
 * applies it to columns and rows, then blends first horizontally and then vertically. Pixels are
 * handled as four consecutive bytes, one per channel.
 */
using Nexo;

namespace Quenza.Ads.TestConsole;

public static class Utils
{
    private const int ChannelCount = 4;

    /// <summary>Resizes an image with bilinear filtering.</summary>
    public static Texture ResizeTexture2D(Texture source, int targetWidth, int targetHeight)
    {
        var target = new Texture(targetWidth, targetHeight) { Name = source.Name };
        var sourcePixels = source.Pixels;
        var targetPixels = target.Pixels;
        // The column neighbours are the same in every row, so they are computed once.
        var sourceColumns = Enumerable.Range(0, targetWidth).Select(x => GetInterpolation(x, targetWidth, source.Width)).ToArray();
        for (var y = 0; y < targetHeight; y++)
        {
            var (lower, upper, upperWeight) = GetInterpolation(y, targetHeight, source.Height);

            // Y coordinates start at the lowest row, which is stored last.
            var lowerRow = (source.Height - 1 - lower) * source.Width;
            var upperRow = (source.Height - 1 - upper) * source.Width;
            // Index of the first byte of the row; the loops below advance it byte by byte, so
            // columns and channels must stay in storage order.
            var targetIndex = (targetHeight - 1 - y) * targetWidth * ChannelCount;
            foreach (var (left, right, rightWeight) in sourceColumns)
            {
                for (var channel = 0; channel < ChannelCount; channel++)
                {
                    var lowerValue = float.Lerp(GetValue(lowerRow + left, channel), GetValue(lowerRow + right, channel), rightWeight);
                    var upperValue = float.Lerp(GetValue(upperRow + left, channel), GetValue(upperRow + right, channel), rightWeight);
                    // The cast cuts off decimals, so adding 0.5 rounds to nearest: 127.6 becomes
                    // 128. The maximum of 255 becomes 255.5 and still fits a byte.
                    targetPixels[targetIndex] = (byte)(float.Lerp(lowerValue, upperValue, upperWeight) + 0.5f);
                    targetIndex++;
                }
            }
        }

        return target;

        float GetValue(int pixelIndex, int channel) => sourcePixels[(pixelIndex * ChannelCount) + channel];
    }

    /// <summary>Returns the two nearest source pixels in one direction, and the weight of the second pixel.</summary>
    private static (int First, int Second, float SecondWeight) GetInterpolation(int targetPosition, int targetLength, int sourceLength)
    {
        // Stretching 2 pixels to 4, target position 1 gives 0.5: pixels 0 and 1, weight 0.5.
        // Position 3 gives 1.5: the second pixel is clamped, so pixel 1 is blended with itself.
        var sourcePosition = (float)targetPosition / targetLength * sourceLength;
        var first = Math.Min((int)sourcePosition, sourceLength - 1);
        var second = Math.Min(first + 1, sourceLength - 1);
        return (first, second, sourcePosition - first);
    }
}
