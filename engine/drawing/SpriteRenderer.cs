using System.Numerics;

namespace Nexo;

/// <summary>Draws a sprite at the position of its object. A negative scale mirrors the sprite.</summary>
public sealed class SpriteRenderer : Renderer
{
    public Sprite? Sprite { get; set; }

    public Color Color { get; set; } = Color.White;

    /// <summary>The size in world units, or null for the size of the sprite. The borders of a stretched sprite keep their size.</summary>
    public Vector2? Size { get; set; }

    /// <summary>Whether the sprite is a progress bar. The horizontal scale of a bar's object is the filled fraction, from 0 to 1.</summary>
    public bool IsProgressBar { get; set; }

    public override void Draw(DrawList list)
    {
        if (Sprite == null)
        {
            return;
        }

        var pixelSize = 1 / Sprite.PixelsPerUnit;
        var size = Size ?? Sprite.Size / Sprite.PixelsPerUnit;
        var corner = -Sprite.Pivot * size;
        var area = new Rect(corner.X, corner.Y, size.X, size.Y);
        if (!IsProgressBar)
        {
            list.Add(Sprite, area, pixelSize, Object.WorldMatrix, Color);
            return;
        }

        var fill = Object.LocalScale.X;
        if (fill > 0)
        {
            // The scale of the object is the filled fraction, so it must not shrink the sprite as well.
            var world = Matrix3x2.CreateScale(1 / fill, 1) * Object.WorldMatrix;
            list.AddBar(Sprite, area, fill, pixelSize, world, Color);
        }
    }
}
