using System.Runtime.InteropServices;
using SkiaSharp;

namespace Nexo;

/// <content>Reading and writing of PNG images.</content>
public sealed partial class Texture
{
    /// <summary>The maximum number of pixels in a file, as protection against malicious or damaged files.</summary>
    private const int MaxPixelCount = 64 << 20;

    /// <summary>Reads a PNG image. Throws an <see cref="InvalidDataException"/> if the image is invalid or too large.</summary>
    public static Texture FromPng(ReadOnlySpan<byte> png)
    {
        using var data = SKData.CreateCopy(png);
        using var codec = SKCodec.Create(data) ?? throw new InvalidDataException("The data is not a valid image.");
        if ((long)codec.Info.Width * codec.Info.Height > MaxPixelCount)
        {
            throw new InvalidDataException($"The image has {codec.Info.Width} x {codec.Info.Height} pixels, which is too large.");
        }

        var texture = new Texture(codec.Info.Width, codec.Info.Height);
        using var pinned = new PinnedGCHandle<byte[]>(texture.Pixels);
        var result = codec.GetPixels(SkiaPainter.GetImageInfo(texture), SkiaPainter.GetAddress(pinned));
        if (result != SKCodecResult.Success)
        {
            throw new InvalidDataException($"Cannot read the image: {result}.");
        }

        return texture;
    }

    public byte[] ToPng()
    {
        using var pinned = new PinnedGCHandle<byte[]>(Pixels);
        using var pixels = new SKPixmap(SkiaPainter.GetImageInfo(this), SkiaPainter.GetAddress(pinned));
        using var png = pixels.Encode(SKEncodedImageFormat.Png, quality: 100)
            ?? throw new InvalidOperationException($"Cannot convert the texture '{Name}' to PNG.");
        return png.ToArray();
    }
}
