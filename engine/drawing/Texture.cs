namespace Nexo;

/// <summary>
/// Pixels that can be drawn: 4 bytes each (red, green, blue, alpha), colours multiplied by alpha, rows from the top.
/// Painters keep their own copy and renew it when <see cref="Version"/> has changed.
/// </summary>
public sealed class Texture
{
    public Texture(int width, int height)
        : this(width, height, new byte[width * height * 4])
    {
    }

    public Texture(int width, int height, byte[] pixels)
    {
        Width = width;
        Height = height;
        Pixels = pixels;
    }

    public string Name { get; set; } = "";

    public int Width { get; }

    public int Height { get; }

    public byte[] Pixels { get; }

    /// <summary>The same picture at half the size, for small windows; drawn with the same coordinates from 0 to 1.</summary>
    public Texture? Half { get; set; }

    /// <summary>Grows with each <see cref="Upload()"/>.</summary>
    public int Version { get; private set; } = 1;

    /// <summary>The rows that changed since a painter last looked, as first row and count.</summary>
    public (int First, int Count) ChangedRows { get; private set; }

    /// <summary>Shows the changed pixels from the next drawing on.</summary>
    public void Upload() => Upload(0, Height);

    public void Upload(int firstRow, int rows)
    {
        ChangedRows = (firstRow, rows);
        Version++;
    }
}
