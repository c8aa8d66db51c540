using System.Numerics;

namespace Nexo;

/// <summary>A part of a texture with the point by which it is placed, at 100 pixels to a world unit.</summary>
public sealed class Sprite(Texture texture, Rect source, Vector2 pivot)
{
    public const float PixelsPerUnit = 100;

    /// <summary>A sprite of a whole texture, placed by its middle.</summary>
    public Sprite(Texture texture)
        : this(texture, new Rect(0, 0, 1, 1), new Vector2(0.5f))
    {
    }

    public string Name { get; init; } = "";

    public Texture Texture => texture;

    /// <summary>The part of the texture from 0 to 1, y downwards as in the picture.</summary>
    public Rect Source => source;

    /// <summary>The placing point from 0 to 1, from the lower left corner.</summary>
    public Vector2 Pivot => pivot;

    /// <summary>Size in design pixels, whatever the resolution of the texture is.</summary>
    public Vector2 Size { get; init; } = new(source.Width * texture.Width, source.Height * texture.Height);

    /// <summary>Left, bottom, right and top borders in design pixels that keep their size when the sprite is stretched; all 0 for a plain one.</summary>
    public Vector4 Border { get; init; }
}
