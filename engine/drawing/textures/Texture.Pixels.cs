using System.Numerics;
using System.Runtime.InteropServices;
using SkiaSharp;

namespace Nexo;

/// <content>Access to single pixels. The origin is the lower left corner. Changes become visible after <see cref="Upload()"/>.</content>
public sealed partial class Texture
{
    private const int MinHalfSize = 64;

    public Color GetPixel(int x, int y)
    {
        var pixel = Pixels.AsSpan(GetByteOffset(x, y), BytesPerPixel);
        if (pixel[3] == 0)
        {
            return Color.Clear;
        }

        // The stored colour is premultiplied by alpha.
        var alpha = pixel[3] / 255f;
        return new Color(pixel[0] / 255f / alpha, pixel[1] / 255f / alpha, pixel[2] / 255f / alpha, alpha);
    }

    public void SetPixel(int x, int y, Color color) => PackedPixels[GetByteOffset(x, y) / BytesPerPixel] = Pack(color);

    public void Fill(Color color) => PackedPixels.Fill(Pack(color));

    /// <summary>Fills a rectangle. Parts outside the texture are ignored.</summary>
    public void Fill(int x, int y, int width, int height, Color color)
    {
        var left = Math.Clamp(x, 0, Width);
        var right = Math.Clamp(x + width, 0, Width);
        var bottom = Math.Clamp(y, 0, Height);
        var top = Math.Clamp(y + height, 0, Height);
        for (var row = bottom; row < top && left < right; row++)
        {
            PackedPixels.Slice(GetByteOffset(left, row) / BytesPerPixel, right - left).Fill(Pack(color));
        }
    }

    /// <summary>
    /// Updates <see cref="HalfSizeVersion"/> and all smaller versions from the current pixels, so that the image is smooth at every size.
    /// </summary>
    public void UpdateHalfSizeVersion()
    {
        if (Math.Min(Width, Height) < 2 * MinHalfSize)
        {
            return;
        }

        HalfSizeVersion ??= new Texture(Width / 2, Height / 2);
        using (var pinnedPixels = new PinnedGCHandle<byte[]>(Pixels))
        using (var pinnedHalfPixels = new PinnedGCHandle<byte[]>(HalfSizeVersion.Pixels))
        using (var fullSize = new SKPixmap(SkiaPainter.GetImageInfo(this), SkiaPainter.GetAddress(pinnedPixels)))
        using (var halfSize = new SKPixmap(SkiaPainter.GetImageInfo(HalfSizeVersion), SkiaPainter.GetAddress(pinnedHalfPixels)))
        {
            fullSize.ScalePixels(halfSize, new SKSamplingOptions(SKFilterMode.Linear));
        }

        HalfSizeVersion.Upload();
        HalfSizeVersion.UpdateHalfSizeVersion();
    }

    private Span<uint> PackedPixels => MemoryMarshal.Cast<byte, uint>(Pixels.AsSpan());

    private static uint Pack(Color color)
    {
        var alpha = Math.Clamp(color.A, 0, 1);
        var bytes = Vector4.Clamp(new Vector4(color.R * alpha, color.G * alpha, color.B * alpha, alpha), Vector4.Zero, Vector4.One) * 255;
        Span<byte> pixel = [Round(bytes.X), Round(bytes.Y), Round(bytes.Z), Round(bytes.W)];
        return MemoryMarshal.Read<uint>(pixel);
    }

    private static byte Round(float value) => (byte)(value + 0.5f);

    /// <summary>Returns the index of the first byte of a pixel in <see cref="Pixels"/>.</summary>
    private int GetByteOffset(int x, int y)
    {
        if ((uint)x >= (uint)Width || (uint)y >= (uint)Height)
        {
            throw new ArgumentOutOfRangeException(nameof(x), $"There is no pixel ({x}, {y}) in a texture of {Width} by {Height}.");
        }

        return (((Height - 1 - y) * Width) + x) * BytesPerPixel;
    }
}
