using System.Runtime.InteropServices;
using SkiaSharp;

namespace Nexo;

/// <summary>Pictures as PNG files.</summary>
public sealed partial class Texture
{
    /// <summary>More pixels in a file are an attack or a mistake.</summary>
    private const int LargestPicture = 64 << 20;

    /// <summary>Reads a PNG picture; throws when the bytes are none or it is too large to be meant.</summary>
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
