namespace Nexo;

/// <summary>What a glyph covers around its origin, in pixels, y downwards.</summary>
internal readonly record struct PixelBox(int Left, int Top, int Right, int Bottom)
{
    public bool IsEmpty => Right <= Left;

    public int Width => Right - Left;

    public int Height => Bottom - Top;

    /// <summary>The whole pixels that a shape touches.</summary>
    public static PixelBox Around(float left, float top, float right, float bottom) =>
        new((int)MathF.Floor(left), (int)MathF.Floor(top), (int)MathF.Ceiling(right), (int)MathF.Ceiling(bottom));
}

/// <summary>The part of a texture into which a glyph is painted.</summary>
/// <param name="Pixels">All pixels of the texture, 4 bytes each.</param>
/// <param name="Start">The byte where the part begins.</param>
/// <param name="Stride">Bytes from one row to the next.</param>
internal readonly record struct PixelArea(byte[] Pixels, int Start, int Stride, int Width, int Height);
