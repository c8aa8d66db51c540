/*
 * Copies four-byte pixels, alpha last, into a new array, either in grey or with the multiplication
 * by alpha undone.
 */
using Nexo;

namespace Orchado;

/// <summary>Makes other colours of a texture's pixels.</summary>
internal static class PixelColours
{
    public static byte[] InGrey(ReadOnlySpan<byte> colours)
    {
        var weights = Color.GreyWeights * 256;
        // Rounding green up offsets the fractions cut from red and blue, so the weights total 256
        // and white stays 255.
        var (red, green, blue) = ((int)weights.X, (int)MathF.Ceiling(weights.Y), (int)weights.Z);
        var grey = new byte[colours.Length];
        for (var i = 0; i < grey.Length; i += 4)
        {
            grey[i] = grey[i + 1] = grey[i + 2] = (byte)(((colours[i] * red) + (colours[i + 1] * green) + (colours[i + 2] * blue)) >> 8);
            grey[i + 3] = colours[i + 3];
        }

        return grey;
    }

    /// <summary>Colours that stand for themselves instead of being multiplied by alpha.</summary>
    public static byte[] Straight(ReadOnlySpan<byte> multiplied)
    {
        var straight = multiplied.ToArray();
        for (var i = 0; i < straight.Length; i += 4)
        {
            var alpha = straight[i + 3];
            // Alpha 0 would divide by zero, and 255 changes nothing.
            if (alpha is > 0 and < 255)
            {
                // A colour of 200 at alpha 100 gives 510, which would wrap in the cast without the
                // cap.
                straight[i] = (byte)Math.Min(255, straight[i] * 255 / alpha);
                straight[i + 1] = (byte)Math.Min(255, straight[i + 1] * 255 / alpha);
                straight[i + 2] = (byte)Math.Min(255, straight[i + 2] * 255 / alpha);
            }
        }

        return straight;
    }
}
