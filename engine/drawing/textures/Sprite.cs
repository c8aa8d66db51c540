using System.Numerics;

namespace Nexo;

/// <summary>A part of a texture with a pivot point.</summary>
public sealed class Sprite(Texture texture, Rect source, Vector2 pivot)
{
    /// <summary>The number of design pixels per world unit. The sizes of sprites, and of text in the world, are in design pixels.</summary>
    public const float PixelsPerUnit = 100;

    /// <summary>Creates a sprite that shows a whole texture and has its pivot in the centre.</summary>
    public Sprite(Texture texture)
        : this(texture, new Rect(0, 0, 1, 1), new Vector2(0.5f))
    {
    }

    public string Name { get; init; } = "";

    public Texture Texture => texture;

    /// <summary>The part of the texture that contains the sprite, in texture coordinates from 0 to 1 with y pointing down.</summary>
    public Rect Source => source;

    /// <summary>
    /// The point of the sprite that lies at the position of its scene object, from (0, 0) at the lower left to (1, 1) at the upper right.
    /// </summary>
    public Vector2 Pivot => pivot;

    /// <summary>The size in design pixels, which does not depend on the resolution of the texture.</summary>
    public Vector2 Size { get; init; } = new(source.Width * texture.Width, source.Height * texture.Height);

    /// <summary>
    /// The widths of the left, bottom, right and top borders that keep their size when the sprite is stretched, in design pixels.
    /// </summary>
    public Vector4 Border { get; init; }
}
