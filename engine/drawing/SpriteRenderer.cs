using System.Numerics;

namespace Nexo;

/// <summary>Shows a sprite at the object's place; a negative scale mirrors it.</summary>
public sealed class SpriteRenderer : Renderer
{
    public Sprite? Sprite { get; set; }

    public Color Color { get; set; } = Color.White;

    /// <summary>Stretches the sprite to that many world units, its borders kept; none for its own size.</summary>
    public Vector2? Size { get; set; }

    /// <summary>Lets the width of the object say how much of the sprite is seen, as in a bar, instead of squeezing it.</summary>
    public bool IsBar { get; set; }

    public override void Draw(DrawList list)
    {
        if (Sprite == null)
        {
            return;
        }

        var size = Size ?? Sprite.Size / Sprite.PixelsPerUnit;
        var corner = -Sprite.Pivot * size;
        var area = new Rect(corner.X, corner.Y, size.X, size.Y);
        if (!IsBar)
        {
            list.Add(Sprite, area, 1 / Sprite.PixelsPerUnit, Object.World, Color);
        }
        else if (Object.LocalScale.X is > 0 and var fill)
        {
            list.AddBar(Sprite, area, fill, 1 / Sprite.PixelsPerUnit, Matrix3x2.CreateScale(1 / fill, 1) * Object.World, Color);
        }
    }
}
