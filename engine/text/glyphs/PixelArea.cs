namespace Nexo;

/// <summary>The pixels that a glyph covers, relative to its origin with y pointing down.</summary>
internal readonly record struct PixelBox(int Left, int Top, int Right, int Bottom)
{
    public bool IsEmpty => Right <= Left;

    public int Width => Right - Left;

    public int Height => Bottom - Top;

    /// <summary>Returns the smallest box of whole pixels that contains an area.</summary>
    public static PixelBox FromBounds(float left, float top, float right, float bottom) =>
        new((int)MathF.Floor(left), (int)MathF.Floor(top), (int)MathF.Ceiling(right), (int)MathF.Ceiling(bottom));
}

/// <summary>The part of a texture that a glyph is drawn into.</summary>
/// <param name="Pixels">All pixels of the texture, with 4 bytes each.</param>
/// <param name="Start">The index of the first byte of the area.</param>
/// <param name="Stride">The number of bytes from one row to the next.</param>
internal readonly record struct PixelArea(byte[] Pixels, int Start, int Stride, int Width, int Height);
