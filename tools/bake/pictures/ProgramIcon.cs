using SkiaSharp;
using Svg.Skia;

namespace Bake;

/// <summary>Renders a drawing in several sizes as the icon of the Windows executable.</summary>
internal static class ProgramIcon
{
    private static readonly int[] Sizes = [16, 24, 32, 48, 64, 256];

    /// <param name="art">The folder of all drawings, because the icon uses shared elements.</param>
    public static void Bake(string art, string name, string target)
    {
        var file = Path.Combine(art, name + ".svg");
        var sharedFiles = Directory.GetFiles(Path.Combine(art, "shared"), "*.svg", SearchOption.AllDirectories);
        var drawing = SpriteFile.Read(file, name, SvgDefinitions.Read(sharedFiles))[0];
        using var svg = new SKSvg();
        var picture = svg.FromSvg(drawing.Svg) ?? throw new AssetException(file, "the SVG cannot be rendered");
        var images = Array.ConvertAll(Sizes, size => RenderPng(picture, size));

        using var buildLock = BuildLock.Acquire(target);
        ResourceBaker.WriteIfChanged(target, CreateIcoFile(images));
    }

    /// <summary>
    /// Creates an icon file (ICO) that contains the given PNG images. There must be one image for each of the <see cref="Sizes"/>, in the
    /// same order.
    /// </summary>
    private static byte[] CreateIcoFile(byte[][] images)
    {
        const int HeaderLength = 6;
        const int EntryLength = 16;
        const int BitsPerPixel = 32;
        var icon = new MemoryStream();
        using var writer = new BinaryWriter(icon);

        // Three 16-bit numbers: a reserved 0, the file type 1 (icon) and the number of images.
        writer.Write([0, 0, 1, 0, (byte)images.Length, 0]);
        var offset = HeaderLength + (EntryLength * images.Length);
        for (var i = 0; i < images.Length; i++)
        {
            // The size is stored in a single byte, so 256 is written as 0.
            var size = (byte)Sizes[i];

            // Width, height, two unused bytes, and two 16-bit numbers: one colour plane and the bits per pixel.
            writer.Write([size, size, 0, 0, 1, 0, BitsPerPixel, 0]);
            writer.Write(images[i].Length);
            writer.Write(offset);
            offset += images[i].Length;
        }

        Array.ForEach(images, writer.Write);
        return icon.ToArray();
    }

    private static byte[] RenderPng(SKPicture picture, int size)
    {
        using var bitmap = new SKBitmap(new SKImageInfo(size, size, SKColorType.Rgba8888, SKAlphaType.Premul));
        using var canvas = new SKCanvas(bitmap);
        canvas.Clear(SKColors.Transparent);
        canvas.Scale(size / picture.CullRect.Width);
        canvas.DrawPicture(picture);
        canvas.Flush();
        using var png = bitmap.Encode(SKEncodedImageFormat.Png, 100);
        return png.ToArray();
    }
}
