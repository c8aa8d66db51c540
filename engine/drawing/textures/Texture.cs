namespace Nexo;

/// <summary>
/// An image that can be drawn. Each pixel has 4 bytes: red, green, blue and alpha, with premultiplied alpha. The first row is at the top.
/// </summary>
/// <remarks>
/// Renderers of the host have their own copies of the pixels. <see cref="GetChangedRows"/> returns the rows that they must update.
/// </remarks>
public sealed partial class Texture
{
    internal const int BytesPerPixel = 4;
    private const int MaxTrackedUploads = 8;
    private readonly (int First, int End)[] _uploads = new (int, int)[MaxTrackedUploads];
    private readonly Func<byte[]>? _loadPixels;
    private Lazy<byte[]> _pixels;

    public Texture(int width, int height)
        : this(width, height, new byte[width * height * BytesPerPixel])
    {
    }

    public Texture(int width, int height, byte[] pixels)
        : this(width, height, new Lazy<byte[]>(pixels))
    {
        var byteCount = width * height * BytesPerPixel;
        if (pixels.Length != byteCount)
        {
            throw new ArgumentException(
                $"A texture of {width} x {height} pixels needs {byteCount} bytes, not {pixels.Length}.", nameof(pixels));
        }
    }

    /// <summary>Creates a texture whose pixels are loaded when they are first needed.</summary>
    /// <param name="loadPixels">Returns the pixels. Can be called from any thread.</param>
    public Texture(int width, int height, Func<byte[]> loadPixels)
        : this(width, height, new Lazy<byte[]>(loadPixels)) => _loadPixels = loadPixels;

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

    /// <summary>The same image at half the size, which is drawn in small windows, or null.</summary>
    public Texture? HalfSizeVersion { get; set; }

    /// <summary>The version of the pixels, which increases with each <see cref="Upload()"/> and is never 0.</summary>
    public int Version { get; private set; }

    /// <summary>Makes changed pixels visible in the next frame.</summary>
    public void Upload() => Upload(0, Height);

    public void Upload(int firstRow, int rowCount)
    {
        Version++;
        _uploads[Version % MaxTrackedUploads] = (firstRow, firstRow + rowCount);
    }

    /// <summary>
    /// Releases the pixels if they can be loaded again. Must be called on the main thread, after the pixels have been copied.
    /// </summary>
    public void ReleasePixels()
    {
        if (_loadPixels != null && _pixels.IsValueCreated)
        {
            _pixels = new Lazy<byte[]>(_loadPixels);
            GarbageCollectionTrigger.ReportLargeGarbage((long)Width * Height * BytesPerPixel);
        }
    }

    /// <summary>Returns the rows of pixels that have changed since a version of this texture. Returns all rows for version 0.</summary>
    public (int First, int Count) GetChangedRows(int knownVersion)
    {
        if (knownVersion >= Version)
        {
            return (0, 0);
        }

        if (Version - knownVersion > MaxTrackedUploads)
        {
            return (0, Height);
        }

        var firstRow = Height;
        var endRow = 0;
        for (var changedVersion = knownVersion + 1; changedVersion <= Version; changedVersion++)
        {
            var upload = _uploads[changedVersion % MaxTrackedUploads];
            firstRow = Math.Min(firstRow, upload.First);
            endRow = Math.Max(endRow, upload.End);
        }

        return (firstRow, endRow - firstRow);
    }

    /// <summary>
    /// Returns this image at the size that suits the scale. Reduced images look smoother and are drawn faster if the scale is less than
    /// three quarters.
    /// </summary>
    /// <param name="scale">The number of physical pixels per pixel of this texture.</param>
    public Texture SelectForScale(float scale)
    {
        var texture = this;
        while (texture.HalfSizeVersion != null && scale < 0.75f)
        {
            texture = texture.HalfSizeVersion;
            scale *= 2;
        }

        return texture;
    }
}
