using System.Numerics;
using SkiaSharp;

namespace Bake;

/// <summary>Renders sprites side by side on soil, both large and at the size used in the game, so that artists can review them.</summary>
internal static class ContactSheet
{
    private const int Columns = 12;
    private const int Cell = 208;
    private const int Above = 40;

    public static void Paint(string assets, string wanted, string path)
    {
        var all = Pictures.Read(Path.Combine(assets, "art")).SelectMany(f => f.Value).ToArray();
        var soil = all.FirstOrDefault(p => p.Name == "world/tile") is { } tile ? Painted.From(tile) : null;
        var names = wanted.Split(',');
        var pictures = Pictures.Each(all.Where(p => names.Any(n => p.Name.StartsWith(n, StringComparison.Ordinal))).OrderBy(p => p.Name, NaturalOrder.Instance), Painted.From);
        if (pictures.Length == 0)
        {
            throw new AssetException(assets, $"no picture has a name that begins with '{wanted}'");
        }

        var rows = (pictures.Length + Columns - 1) / Columns;
        var columns = Math.Min(Columns, pictures.Length);
        using var surface = SKSurface.Create(new SKImageInfo(columns * Cell * 3 / 4, rows * (Cell + Above) * 3 / 4));
        surface.Canvas.Clear(new SKColor(0x92, 0xcf, 0x5e));
        surface.Canvas.Scale(0.75f);
        for (var i = 0; i < pictures.Length; i++)
        {
            Draw(surface.Canvas, pictures[i], soil, i % columns * Cell, (i / columns * (Cell + Above)) + Above);
        }

        using var image = surface.Snapshot();
        using var png = image.Encode(SKEncodedImageFormat.Png, 100);
        using var file = File.Create(path);
        png.SaveTo(file);
    }

    private static void Draw(SKCanvas canvas, Painted picture, Painted? soil, float x, float y)
    {
        if (picture.Picture.Pivot == null && soil != null)
        {
            DrawAt(canvas, soil, x + (Cell / 2f), y + (Cell / 2f), 1);
            DrawAt(canvas, picture, x + (Cell / 2f), y + 154, 1);
            return;
        }

        var scale = Math.Min(1, Cell / Math.Max(picture.Size.X, picture.Size.Y));
        var corner = (new Vector2(0.5f) - picture.Pivot) * picture.Size * scale;
        DrawAt(canvas, picture, x + (Cell / 2f) - corner.X, y + (Cell / 2f) + corner.Y, scale);
    }

    private static void DrawAt(SKCanvas canvas, Painted picture, float x, float y, float scale)
    {
        var size = picture.Size * scale;
        using var image = SKImage.FromBitmap(picture.Full);
        var area = SKRect.Create(x - (picture.Pivot.X * size.X), y - ((1 - picture.Pivot.Y) * size.Y), picture.Full.Width * scale, picture.Full.Height * scale);
        canvas.DrawImage(image, area, new SKSamplingOptions(SKFilterMode.Linear, SKMipmapMode.Linear));
    }
}
