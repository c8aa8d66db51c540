namespace Nexo;

/// <summary>
/// Pixels that can be drawn: 4 bytes each (red, green, blue, alpha), colours multiplied by alpha, rows from the top.
/// Painters keep their own copy and renew what <see cref="ChangedSince"/> names.
/// </summary>
public sealed partial class Texture
{
    private const int RememberedUploads = 8;
    private readonly (int First, int End)[] _uploads = new (int, int)[RememberedUploads];
    private readonly Func<byte[]>? _read;
    private Lazy<byte[]> _pixels;

    public Texture(int width, int height)
        : this(width, height, new byte[width * height * 4])
    {
    }

    public Texture(int width, int height, byte[] pixels)
        : this(width, height, new Lazy<byte[]>(pixels))
    {
        if (pixels.Length != width * height * 4)
        {
            throw new ArgumentException($"A texture of {width} by {height} takes {width * height * 4} bytes, not {pixels.Length}.", nameof(pixels));
        }
    }

    /// <summary>A texture whose pixels are read when they are needed, on whichever thread that is.</summary>
    public Texture(int width, int height, Func<byte[]> read)
        : this(width, height, new Lazy<byte[]>(read)) => _read = read;

    private Texture(int width, int height, Lazy<byte[]> pixels)
    {
        Width = width;
        Height = height;
        _pixels = pixels;
        Upload();
    }

    public string Name { get; set; } = "";

    public int Width { get; }

    public int Height { get; }

    public byte[] Pixels => _pixels.Value;

    /// <summary>The same picture at half the size, for small windows; drawn with the same coordinates from 0 to 1.</summary>
    public Texture? Half { get; set; }

    /// <summary>Grows with each <see cref="Upload()"/>; never 0.</summary>
    public int Version { get; private set; }

    /// <summary>Shows the changed pixels from the next drawing on.</summary>
    public void Upload() => Upload(0, Height);

    public void Upload(int firstRow, int rows)
    {
        Version++;
        _uploads[Version % RememberedUploads] = (firstRow, firstRow + rows);
    }

    /// <summary>Lets go of pixels that can be read again. Painters that have made their copy call it on the main thread.</summary>
    public void Release()
    {
        if (_read != null && _pixels.IsValueCreated)
        {
            _pixels = new Lazy<byte[]>(_read);
            Garbage.ReportUnused(Width * Height * 4L);
        }
    }

    /// <summary>The rows that a painter must renew when its copy is of that version; 0 for a painter that has none.</summary>
    public (int First, int Count) ChangedSince(int version)
    {
        if (version >= Version)
        {
            return (0, 0);
        }

        if (Version - version > RememberedUploads)
        {
            return (0, Height);
        }

        var (first, end) = (Height, 0);
        for (var v = version + 1; v <= Version; v++)
        {
            var upload = _uploads[v % RememberedUploads];
            first = Math.Min(first, upload.First);
            end = Math.Max(end, upload.End);
        }

        return (first, end - first);
    }

    /// <summary>
    /// The version of this picture to paint with: where its pixels would be shrunk to less than three quarters, a halved one is
    /// smoother and faster.
    /// </summary>
    /// <param name="shrink">Real pixels for each pixel of this texture.</param>
    public Texture ForScale(float shrink)
    {
        var texture = this;
        while (texture.Half != null && shrink < 0.75f)
        {
            texture = texture.Half;
            shrink *= 2;
        }

        return texture;
    }
}
