namespace Nexo;

/// <summary>A texture of the glyph atlas, which is filled row by row.</summary>
internal sealed class GlyphPage
{
    private const int Size = 1024;

    private readonly Texture _texture = new(Size, Size) { Name = "glyphs" };
    private readonly List<GlyphImage> _images = [];
    private readonly List<Row> _rows = [];
    private int _bottom;

    /// <summary>Rasterises a glyph. Returns null if the page is full.</summary>
    public GlyphImage? TryAdd(ShapeGlyph glyph, in GlyphStyle style, in PixelBox cover)
    {
        // A transparent pixel on each side prevents neighbours from being visible when the texture is filtered.
        var (width, height) = (cover.Width + 2, cover.Height + 2);
        if (FindRow(width, height) is not { } row)
        {
            return null;
        }

        var (x, y) = (row.End, row.Top);
        row.End += width;
        glyph.Paint(style, cover, new PixelArea(_texture.Pixels, (((y + 1) * Size) + x + 1) * 4, Size * 4, cover.Width, cover.Height));
        _texture.Upload(y, height);
        var image = new GlyphImage(glyph, style)
        {
            Texture = _texture,
            Source = new Rect(x / (float)Size, y / (float)Size, width / (float)Size, height / (float)Size),
            Box = new Rect(cover.Left - 1, -cover.Bottom - 1, width, height),
        };
        _images.Add(image);
        return image;
    }

    /// <summary>Returns the share of the page with images that were drawn since a frame.</summary>
    public float ShareUsedSince(int frame)
    {
        var share = 0f;
        foreach (var image in _images)
        {
            share += image.LastUse >= frame ? image.Source.Width * image.Source.Height : 0;
        }

        return share;
    }

    public void Forget() => _images.ForEach(static image => image.Forget());

    private Row? FindRow(int width, int height)
    {
        foreach (var row in _rows)
        {
            if (height <= row.Height && height > row.Height * 0.7f && row.End + width <= Size)
            {
                return row;
            }
        }

        if (_bottom + height > Size || width > Size)
        {
            return null;
        }

        var added = new Row(_bottom, height);
        _rows.Add(added);
        _bottom += height;
        return added;
    }

    private sealed class Row(int top, int height)
    {
        public int Top => top;

        public int Height => height;

        public int End { get; set; }
    }
}
