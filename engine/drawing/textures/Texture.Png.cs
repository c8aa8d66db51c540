using System.Runtime.InteropServices;
using SkiaSharp;

namespace Nexo;

/// <content>Reading and writing of PNG images.</content>
public sealed partial class Texture
{
    /// <summary>The maximum number of pixels in a file, as protection against malicious or damaged files.</summary>
    private const int LargestPicture = 64 << 20;

    /// <summary>Reads a PNG image. Throws an <see cref="InvalidDataException"/> if the image is invalid or too large.</summary>
    public static Texture FromPng(ReadOnlySpan<byte> png)
    {
        using var data = SKData.CreateCopy(png);
        using var codec = SKCodec.Create(data) ?? throw new InvalidDataException("The bytes are no picture.");
        if ((long)codec.Info.Width * codec.Info.Height > LargestPicture)
        {
            throw new InvalidDataException($"A picture of {codec.Info.Width} by {codec.Info.Height} pixels is too large.");
        }

        var texture = new Texture(codec.Info.Width, codec.Info.Height);
        using var pinned = new PinnedGCHandle<byte[]>(texture.Pixels);
        var result = codec.GetPixels(SkiaPainter.InfoOf(texture), SkiaPainter.AddressOf(pinned));
        return result == SKCodecResult.Success ? texture : throw new InvalidDataException($"The picture cannot be read: {result}.");
    }

    public byte[] ToPng()
    {
        using var pinned = new PinnedGCHandle<byte[]>(Pixels);
        using var pixels = new SKPixmap(SkiaPainter.InfoOf(this), SkiaPainter.AddressOf(pinned));
        using var png = pixels.Encode(SKEncodedImageFormat.Png, 100) ?? throw new InvalidOperationException($"The texture '{Name}' cannot be written as PNG.");
        return png.ToArray();
    }
}
