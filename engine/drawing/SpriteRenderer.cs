using System.Numerics;

namespace Nexo;

/// <summary>Shows a sprite at the object's place; a negative scale mirrors it.</summary>
public sealed class SpriteRenderer : Renderer
{
    public Sprite? Sprite { get; set; }

    public Color Color { get; set; } = Color.White;

    /// <summary>Stretches the sprite to that many world units, its borders kept; none for its own size.</summary>
    public Vector2? Size { get; set; }

    public override void Draw(DrawList list)
    {
        if (Sprite == null)
        {
            return;
        }

        var size = Size ?? Sprite.Size / Sprite.PixelsPerUnit;
        var corner = -Sprite.Pivot * size;
        list.Add(Sprite, new Rect(corner.X, corner.Y, size.X, size.Y), 1 / Sprite.PixelsPerUnit, Object.World, Color);
    }
}
