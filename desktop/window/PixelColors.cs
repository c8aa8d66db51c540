using Nexo;

namespace Orchado;

/// <summary>Converts the pixels of a texture to greyscale or to straight alpha.</summary>
internal static class PixelColors
{
    private const int BytesPerPixel = 4;

    public static byte[] ToGreyscale(ReadOnlySpan<byte> pixels)
    {
        // The weights are rounded so that they add up to 256, which allows the sum to be divided by shifting it.
        var weights = Color.GreyWeights * 256;
        var redWeight = (int)weights.X;
        var greenWeight = (int)MathF.Ceiling(weights.Y);
        var blueWeight = (int)weights.Z;

        var greyPixels = new byte[pixels.Length];
        for (var i = 0; i < greyPixels.Length; i += BytesPerPixel)
        {
            var weightedSum = (pixels[i] * redWeight) + (pixels[i + 1] * greenWeight) + (pixels[i + 2] * blueWeight);
            var grey = (byte)(weightedSum >> 8);
            greyPixels[i] = grey;
            greyPixels[i + 1] = grey;
            greyPixels[i + 2] = grey;
            greyPixels[i + 3] = pixels[i + 3];
        }

        return greyPixels;
    }

    /// <summary>Converts premultiplied alpha to straight alpha.</summary>
    public static byte[] ToStraightAlpha(ReadOnlySpan<byte> pixels)
    {
        var straightPixels = pixels.ToArray();
        for (var i = 0; i < straightPixels.Length; i += BytesPerPixel)
        {
            var alpha = straightPixels[i + 3];
            if (alpha is > 0 and < 255)
            {
                straightPixels[i] = (byte)Math.Min(255, straightPixels[i] * 255 / alpha);
                straightPixels[i + 1] = (byte)Math.Min(255, straightPixels[i + 1] * 255 / alpha);
                straightPixels[i + 2] = (byte)Math.Min(255, straightPixels[i + 2] * 255 / alpha);
            }
        }

        return straightPixels;
    }
}
