using System.Numerics;
using Nexo;
using SkiaSharp;

namespace Bake;

/// <summary>Packs rendered sprites onto as few atlas pages as possible.</summary>
internal static class AtlasPacker
{
    private const int MaxPageSize = 2048;

    /// <summary>The width of the border around each sprite, in pixels.</summary>
    /// <remarks>
    /// The border repeats the colours at the sprite's edge, so that neighbouring sprites are not visible when the sprite is scaled.
    /// </remarks>
    private const int Padding = 4;

    public static (List<(int Width, int Height, byte[] Full, byte[] Half)> Pages, AtlasSprite[] Sprites) Pack(
        IReadOnlyList<SpriteDrawing> drawings)
    {
        var sprites = AtlasBaker.ConvertInParallel(drawings, RenderedSprite.Render);
        var pages = new List<Page>();
        var positions = new Dictionary<RenderedSprite, Position>();
        var sortedSprites = sprites.OrderByDescending(static sprite => sprite.FullImage.Height)
            .ThenBy(static sprite => sprite.Source.Name, StringComparer.Ordinal);
        foreach (var sprite in sortedSprites)
        {
            positions[sprite] = PlaceSprite(pages, sprite);
        }

        var images = Enumerable.Range(0, pages.Count).AsParallel().AsOrdered()
            .Select(pageIndex => RenderPage(pageIndex, pages[pageIndex].Size, positions))
            .ToList();
        var atlasSprites = Array.ConvertAll(sprites, sprite =>
        {
            var position = positions[sprite];
            var corner = new Vector2(position.X, position.Y);
            return new AtlasSprite(sprite.Source.Name, position.Page, corner, sprite.Size, sprite.Pivot, sprite.Source.Border);
        });
        return (images, atlasSprites);
    }

    private static Position PlaceSprite(List<Page> pages, RenderedSprite sprite)
    {
        var width = sprite.FullImage.Width + (2 * Padding);
        var height = sprite.FullImage.Height + (2 * Padding);
        if (Math.Max(width, height) > MaxPageSize)
        {
            throw new AssetException(sprite.Source.File, $"'{sprite.Source.Name}' is larger than {MaxPageSize - (2 * Padding)} units");
        }

        for (var pageIndex = 0; ; pageIndex++)
        {
            if (pageIndex == pages.Count)
            {
                pages.Add(new Page(MaxPageSize));
            }

            if (pages[pageIndex].Reserve(width, height) is (var x, var y))
            {
                return new Position(pageIndex, x + Padding, y + Padding);
            }
        }
    }

    private static (int Width, int Height, byte[] Full, byte[] Half) RenderPage(
        int pageIndex, (int Width, int Height) size, Dictionary<RenderedSprite, Position> positions)
    {
        var sprites = positions.Where(entry => entry.Value.Page == pageIndex).ToArray();
        var full = DrawSprites(
            size.Width, size.Height, sprites.Select(entry => (entry.Key.FullImage, entry.Value.X, entry.Value.Y)), Padding);
        var half = DrawSprites(
            size.Width / 2,
            size.Height / 2,
            sprites.Select(entry => (entry.Key.HalfImage, entry.Value.X / 2, entry.Value.Y / 2)),
            Padding / 2);
        return (size.Width, size.Height, PixelCodec.Pack(full), PixelCodec.Pack(half));
    }

    private static byte[] DrawSprites(int width, int height, IEnumerable<(SKBitmap Bitmap, int X, int Y)> sprites, int padding)
    {
        const int BytesPerPixel = 4;
        var pixels = new byte[width * height * BytesPerPixel];
        foreach (var (bitmap, x, y) in sprites)
        {
            var bitmapPixels = bitmap.GetPixelSpan();
            for (var row = -padding; row < bitmap.Height + padding; row++)
            {
                // Rows outside the sprite repeat its first or last row.
                var sourceRow = Math.Clamp(row, 0, bitmap.Height - 1);
                var source = bitmapPixels.Slice(sourceRow * bitmap.RowBytes, bitmap.Width * BytesPerPixel);
                var firstPixel = ((y + row) * width) + x - padding;
                var target = pixels.AsSpan(firstPixel * BytesPerPixel, source.Length + (2 * padding * BytesPerPixel));
                source.CopyTo(target[(padding * BytesPerPixel)..]);

                // Columns outside the sprite repeat the first or last pixel of the row.
                for (var i = 0; i < padding; i++)
                {
                    source[..BytesPerPixel].CopyTo(target[(i * BytesPerPixel)..]);
                    source[^BytesPerPixel..].CopyTo(target[^((i + 1) * BytesPerPixel)..]);
                }
            }
        }

        return pixels;
    }

    /// <summary>The position of a sprite without its padding, in pixels from the upper left corner of an atlas page.</summary>
    private readonly record struct Position(int Page, int X, int Y);

    /// <summary>
    /// An atlas page that is filled row by row. The first sprite of a row sets the height of the row, so sprites must be added from the
    /// tallest to the shortest.
    /// </summary>
    private sealed class Page(int maxSize)
    {
        private readonly List<(int Top, int Height, int UsedWidth)> _rows = [];

        public (int Width, int Height) Size => (_rows.Max(row => row.UsedWidth), Bottom);

        private int Bottom => _rows.Count == 0 ? 0 : _rows[^1].Top + _rows[^1].Height;

        /// <summary>Reserves an area and returns its upper left corner, or null if the page is too full.</summary>
        /// <remarks>The area must fit on an empty page.</remarks>
        public (int X, int Y)? Reserve(int width, int height)
        {
            for (var i = 0; i < _rows.Count; i++)
            {
                var row = _rows[i];
                if (row.UsedWidth + width <= maxSize && height <= row.Height)
                {
                    _rows[i] = row with { UsedWidth = row.UsedWidth + width };
                    return (row.UsedWidth, row.Top);
                }
            }

            var top = Bottom;
            if (top + height > maxSize)
            {
                return null;
            }

            _rows.Add((top, height, width));
            return (0, top);
        }
    }
}
