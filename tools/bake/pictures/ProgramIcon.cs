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
        var shared = SharedParts.Read(Directory.GetFiles(Path.Combine(art, "shared"), "*.svg", SearchOption.AllDirectories));
        using var svg = new SKSvg();
        var picture = svg.FromSvg(PictureFile.Read(file, name, shared)[0].Svg) ?? throw new AssetException(file, "it cannot be drawn");
        var images = Array.ConvertAll(Sizes, size => Paint(picture, size));
        var icon = new MemoryStream();
        using var writer = new BinaryWriter(icon);
        writer.Write([0, 0, 1, 0, (byte)Sizes.Length, 0]);
        var place = 6 + (16 * Sizes.Length);
        for (var i = 0; i < Sizes.Length; i++)
        {
            // The size is stored in a single byte, so 256 is written as 0.
            writer.Write([(byte)Sizes[i], (byte)Sizes[i], 0, 0, 1, 0, 32, 0]);
            writer.Write(images[i].Length);
            writer.Write(place);
            place += images[i].Length;
        }

        Array.ForEach(images, writer.Write);
        using var turn = Turn.Await(target);
        Bakery.WriteIfChanged(target, icon.ToArray());
    }

    private static byte[] Paint(SKPicture picture, int size)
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
