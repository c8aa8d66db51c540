namespace Nexo;

/// <summary>A texture of the glyph atlas, which is filled row by row.</summary>
internal sealed class GlyphPage
{
    private const int Size = 1024;

    /// <summary>The minimum height of an image relative to the height of its row, so that little space is wasted.</summary>
    private const float MinRelativeHeight = 0.7f;

    private readonly Texture _texture = new(Size, Size) { Name = "glyphs" };
    private readonly List<GlyphImage> _images = [];
    private readonly List<Row> _rows = [];
    private int _bottom;

    /// <summary>Rasterises a glyph. Returns null if the page is full.</summary>
    public GlyphImage? TryAdd(ShapeGlyph glyph, in GlyphStyle style, in PixelBox pixelBounds)
    {
        // A transparent pixel on each side prevents neighbours from being visible when the texture is filtered.
        var width = pixelBounds.Width + 2;
        var height = pixelBounds.Height + 2;
        var row = FindOrCreateRow(width, height);
        if (row == null)
        {
            return null;
        }

        var x = row.End;
        var y = row.Top;
        row.End += width;
        var firstByte = (((y + 1) * Size) + x + 1) * Texture.BytesPerPixel;
        var area = new PixelArea(_texture.Pixels, firstByte, Size * Texture.BytesPerPixel, pixelBounds.Width, pixelBounds.Height);
        glyph.Paint(style, pixelBounds, area);
        _texture.Upload(y, height);
        var image = new GlyphImage(glyph, style)
        {
            Texture = _texture,
            Source = new Rect(x / (float)Size, y / (float)Size, width / (float)Size, height / (float)Size),
            Box = new Rect(pixelBounds.Left - 1, -pixelBounds.Bottom - 1, width, height),
        };
        _images.Add(image);
        return image;
    }

    /// <summary>Returns the fraction of the page that is covered by images drawn since the given frame.</summary>
    public float GetShareUsedSince(int frame)
    {
        var share = 0f;
        foreach (var image in _images)
        {
            if (image.LastUsedFrame >= frame)
            {
                // Texture coordinates are relative to the size of the page, so this area is already a fraction.
                share += image.Source.Width * image.Source.Height;
            }
        }

        return share;
    }

    public void RemoveImages() => _images.ForEach(static image => image.RemoveFromGlyph());

    /// <summary>
    /// Returns a row with enough space for an image, or null if the page is full. Rows that are much higher than the image are not used.
    /// </summary>
    private Row? FindOrCreateRow(int width, int height)
    {
        foreach (var row in _rows)
        {
            if (height <= row.Height && height > row.Height * MinRelativeHeight && row.End + width <= Size)
            {
                return row;
            }
        }

        if (_bottom + height > Size || width > Size)
        {
            return null;
        }

        var newRow = new Row(_bottom, height);
        _rows.Add(newRow);
        _bottom += height;
        return newRow;
    }

    private sealed class Row(int top, int height)
    {
        public int Top => top;

        public int Height => height;

        public int End { get; set; }
    }
}
