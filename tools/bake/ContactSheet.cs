/*
 * Draws the selected sprites into a grid of equal cells and saves it as one PNG file. Render picks
 * the drawings by name prefix, converts them and computes the sheet size, then DrawCell decides
 * where the pivot of each sprite goes, and DrawSprite turns that pivot into a rectangle. All
 * positions are in unscaled units, because the canvas itself applies SheetScale.
 */
using System.Numerics;
using SkiaSharp;

namespace Bake;

/// <summary>Renders sprites side by side, so that artists can review them. Sprites that stand on the farm are shown on soil.</summary>
internal static class ContactSheet
{
    private const int MaxColumnCount = 12;
    private const int CellSize = 208;
    private const int TopMargin = 40;
    private const float SheetScale = 0.75f;
    private static readonly SKColor Grass = new(0x92, 0xcf, 0x5e);

    /// <param name="namePrefixes">Prefixes of the names of the sprites to show, separated by commas.</param>
    public static void Render(string assetFolder, string namePrefixes, string outputPath)
    {
        var allDrawings = AtlasBaker.ReadDrawings(Path.Combine(assetFolder, "art")).SelectMany(folder => folder.Value).ToArray();
        var prefixes = namePrefixes.Split(',');
        var selectedDrawings = allDrawings
            .Where(sprite => prefixes.Any(prefix => sprite.Name.StartsWith(prefix, StringComparison.Ordinal)))
            .OrderBy(sprite => sprite.Name, NaturalNameComparer.Instance);
        var sprites = AtlasBaker.ConvertInParallel(selectedDrawings, RenderedSprite.Render);
        if (sprites.Length == 0)
        {
            throw new AssetException(assetFolder, $"no sprite has a name that starts with '{namePrefixes}'");
        }

        // The soil is looked up among all drawings, so it appears even if no prefix selects it.
        // Without it, standing sprites are centered like the others.
        var soilDrawing = allDrawings.FirstOrDefault(sprite => sprite.Name == "world/tile");
        var soil = soilDrawing == null ? null : RenderedSprite.Render(soilDrawing);
        var columnCount = Math.Min(MaxColumnCount, sprites.Length);
        // Rounds up: 12 sprites give 23 / 12 = 1 row, 13 give 24 / 12 = 2.
        var rowCount = (sprites.Length + MaxColumnCount - 1) / MaxColumnCount;
        var width = (int)(columnCount * CellSize * SheetScale);
        var height = (int)(rowCount * (CellSize + TopMargin) * SheetScale);
        using var surface = SKSurface.Create(new SKImageInfo(width, height));
        surface.Canvas.Clear(Grass);
        surface.Canvas.Scale(SheetScale);
        for (var i = 0; i < sprites.Length; i++)
        {
            var x = i % MaxColumnCount * CellSize;
            // Each row has its margin above it, so the cells of the second row start at 248 + 40 =
            // 288.
            var y = (i / MaxColumnCount * (CellSize + TopMargin)) + TopMargin;
            DrawCell(surface.Canvas, sprites[i], soil, x, y);
        }

        using var image = surface.Snapshot();
        using var png = image.Encode(SKEncodedImageFormat.Png, quality: 100);
        using var file = File.Create(outputPath);
        png.SaveTo(file);
    }

    private static void DrawCell(SKCanvas canvas, RenderedSprite sprite, RenderedSprite? soil, float x, float y)
    {
        // The distance from the top of a cell to the position on the soil where a plant stands.
        const int GroundOffset = 154;
        var centerX = x + (CellSize / 2f);
        var centerY = y + (CellSize / 2f);
        var standsOnGround = sprite.Source.Pivot == null;
        if (standsOnGround && soil != null)
        {
            DrawSprite(canvas, soil, centerX, centerY, scale: 1);
            DrawSprite(canvas, sprite, centerX, y + GroundOffset, scale: 1);
            return;
        }

        // Shrinks large sprites to fit the cell but never enlarges small ones: a longest side of
        // 416 gives 0.5, one of 100 gives 1.
        var scale = Math.Min(1, CellSize / Math.Max(sprite.Size.X, sprite.Size.Y));
        // Centers the image rather than its pivot. Pivots count upwards from the bottom while the
        // canvas counts downwards, hence the opposite signs below. With pivot (0.5, 0) and height
        // 100, the pivot lands 50 below the center.
        var pivotOffset = (new Vector2(0.5f) - sprite.Pivot) * sprite.Size * scale;
        DrawSprite(canvas, sprite, centerX - pivotOffset.X, centerY + pivotOffset.Y, scale);
    }

    private static void DrawSprite(SKCanvas canvas, RenderedSprite sprite, float pivotX, float pivotY, float scale)
    {
        var size = sprite.Size * scale;
        var left = pivotX - (sprite.Pivot.X * size.X);
        var top = pivotY - ((1 - sprite.Pivot.Y) * size.Y);
        // The corner follows from Size, but the extent from the bitmap, so any excess of the
        // bitmap extends to the right and bottom.
        var area = SKRect.Create(left, top, sprite.FullImage.Width * scale, sprite.FullImage.Height * scale);
        using var image = SKImage.FromBitmap(sprite.FullImage);
        canvas.DrawImage(image, area, new SKSamplingOptions(SKFilterMode.Linear, SKMipmapMode.Linear));
    }
}
