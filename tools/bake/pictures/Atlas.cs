/*
 * Renders pictures and packs them onto atlas pages, which come out at full and half resolution.
 * Make paints the pictures, lets Place find a spot for each one, and then has Compose draw the
 * pages. Place asks one Sheet after another to reserve an area and opens a new Sheet when none has
 * room. Placement must be complete before drawing starts, because a page's size follows from the
 * rows filled on it.
 */
using System.Numerics;
using Nexo;
using SkiaSharp;

namespace Bake;

/// <summary>Packs rendered sprites onto as few atlas pages as possible.</summary>
internal static class Atlas
{
    private const int LongestSide = 2048;

    /// <summary>
    /// The number of pixels by which the edges of each sprite are repeated around it, so that neighbouring sprites do not bleed in when it
    /// is scaled.
    /// </summary>
    private const int Padding = 4;

    public static (List<(int Width, int Height, byte[] Full, byte[] Half)> Pages, AtlasSprite[] Pictures) Make(IReadOnlyList<Picture> pictures)
    {
        var painted = Pictures.Each(pictures, Painted.From);
        var sheets = new List<Sheet>();
        var places = new Dictionary<Painted, (int Page, int X, int Y)>();
        // The name breaks ties between equal heights, so that the layout does not depend on the
        // order of the input.
        foreach (var picture in painted.OrderByDescending(p => p.Full.Height).ThenBy(p => p.Picture.Name, StringComparer.Ordinal))
        {
            places[picture] = Place(sheets, picture);
        }

        // AsOrdered keeps each page at the list index that "places" has recorded as its page
        // number.
        var pages = Enumerable.Range(0, sheets.Count).AsParallel().AsOrdered().Select(page =>
        {
            var (width, height) = sheets[page].Size;
            var own = painted.Where(p => places[p].Page == page).ToArray();
            var full = Compose(width, height, own.Select(p => (p.Full, places[p].X, places[p].Y)), Padding);
            // Halving is exact because image sizes and padding are even, and so are the corners
            // and page sizes made from them. A sprite at X 68 with 4 pixels of padding lands at 34
            // with 2.
            var half = Compose(width / 2, height / 2, own.Select(p => (p.Half, places[p].X / 2, places[p].Y / 2)), Padding / 2);
            return (width, height, PixelCodec.Pack(full), PixelCodec.Pack(half));
        }).ToList();
        return (pages, Array.ConvertAll(painted, p =>
            new AtlasSprite(p.Picture.Name, places[p].Page, new Vector2(places[p].X, places[p].Y), p.Size, p.Pivot, p.Picture.Border)));
    }

    private static (int Page, int X, int Y) Place(List<Sheet> sheets, Painted picture)
    {
        var width = picture.Full.Width + (2 * Padding);
        var height = picture.Full.Height + (2 * Padding);
        if (Math.Max(width, height) > LongestSide)
        {
            throw new AssetException(picture.Picture.File, $"'{picture.Picture.Name}' is larger than {LongestSide - (2 * Padding)} units");
        }

        // The loop ends because the check above guarantees that an empty page can hold the area.
        // Trying earlier pages first lets short sprites fill space left there.
        for (var page = 0; ; page++)
        {
            if (page == sheets.Count)
            {
                sheets.Add(new Sheet(LongestSide));
            }

            // The pattern does not match null, so a full page leads on to the next one.
            if (sheets[page].Reserve(width, height) is var (x, y))
            {
                return (page, x + Padding, y + Padding);
            }
        }
    }

    private static byte[] Compose(int width, int height, IEnumerable<(SKBitmap Bitmap, int X, int Y)> pictures, int padding)
    {
        var pixels = new byte[width * height * 4];
        foreach (var (bitmap, x, y) in pictures)
        {
            var source = bitmap.GetPixelSpan();
            for (var row = -padding; row < bitmap.Height + padding; row++)
            {
                var from = source.Slice(Math.Clamp(row, 0, bitmap.Height - 1) * bitmap.RowBytes, bitmap.Width * 4);
                // The target row starts "padding" pixels left of the sprite and is longer by that
                // many pixels on both sides: 8 bytes per unit of padding.
                var to = pixels.AsSpan((((y + row) * width) + x - padding) * 4, from.Length + (padding * 8));
                from.CopyTo(to[(padding * 4)..]);
                for (var i = 0; i < padding; i++)
                {
                    from[..4].CopyTo(to[(i * 4)..]);
                    from[^4..].CopyTo(to[^((i + 1) * 4)..]);
                }
            }
        }

        return pixels;
    }

    /// <summary>
    /// An atlas page that is filled in rows. Sprites must be added in descending height, because the first one sets the height of its row.
    /// </summary>
    private sealed class Sheet(int side)
    {
        private readonly List<(int Top, int Height, int Used)> _rows = [];

        /// <summary>
        /// Needs at least one row, which holds because Place adds a sheet only when it is about to
        /// reserve an area on it.
        /// </summary>
        public (int Width, int Height) Size => (_rows.Max(r => r.Used), _rows[^1].Top + _rows[^1].Height);

        public (int X, int Y)? Reserve(int width, int height)
        {
            for (var i = 0; i < _rows.Count; i++)
            {
                var row = _rows[i];
                if (row.Used + width <= side && height <= row.Height)
                {
                    _rows[i] = row with { Used = row.Used + width };
                    return (row.Used, row.Top);
                }
            }

            // Only the last row's lower edge counts, since rows are stacked without gaps.
            var top = _rows.Count == 0 ? 0 : _rows[^1].Top + _rows[^1].Height;
            if (top + height > side)
            {
                return null;
            }

            _rows.Add((top, height, width));
            return (0, top);
        }
    }
}
