using System.Numerics;

namespace Nexo;

/// <summary>Draws copies of a sprite over the whole window that drift and fade in and out, such as waves on water.</summary>
public sealed class DriftingPattern : Renderer
{
    public Sprite? Sprite { get; set; }

    public Color Color { get; set; } = Color.White;

    /// <summary>The size of the grid cells, in world units. Each cell contains one copy at a random position.</summary>
    public Vector2 Spacing { get; set; } = new(3.6f, 2.2f);

    /// <summary>The velocity of the pattern, in world units per second.</summary>
    public Vector2 Drift { get; set; } = new(0.15f, 0);

    /// <summary>The time in which a copy fades out and in again, in seconds.</summary>
    public float Breath { get; set; } = 8;

    public override void Draw(DrawList list)
    {
        if (Sprite == null || !Matrix3x2.Invert(list.View, out var toWorld))
        {
            return;
        }

        var window = list.Clips[0];
        var size = Sprite.Size / Sprite.PixelsPerUnit;
        var shift = Drift * Time.RealTime;
        var (left, bottom) = CellAt(Vector2.Transform(new Vector2(window.X, window.Y), toWorld) - shift - size);
        var (right, top) = CellAt(Vector2.Transform(new Vector2(window.Right, window.Top), toWorld) - shift + size);
        for (var row = bottom; row <= top; row++)
        {
            for (var column = left; column <= right; column++)
            {
                DrawCopy(list, column, row, size, shift);
            }
        }
    }

    private void DrawCopy(DrawList list, int column, int row, Vector2 size, Vector2 shift)
    {
        var chance = ChanceOf(column, row);
        var inCell = new Vector2((chance & 0xff) / 256f, ((chance >> 8) & 0xff) / 256f) * 0.7f;
        var breath = MathF.Sin(((Time.RealTime / Breath) + ((chance >> 16) / 65536f)) * MathF.Tau);
        var corner = ((new Vector2(column, row) + inCell) * Spacing) + shift - (Sprite!.Pivot * size);
        list.Add(Sprite, new Rect(corner.X, corner.Y, size.X, size.Y), 1 / Sprite.PixelsPerUnit, Matrix3x2.Identity, Color.WithAlpha(Color.A * (0.5f + (breath / 2))));
    }

    /// <summary>Returns a pseudo-random number that is always the same for a cell.</summary>
    private static uint ChanceOf(int column, int row)
    {
        var mixed = ((uint)column * 0x9e3779b1) ^ ((uint)row * 0x85ebca6b);
        mixed = (mixed ^ (mixed >> 15)) * 0x2c1b3c6d;
        mixed = (mixed ^ (mixed >> 12)) * 0x297a2d39;
        return mixed ^ (mixed >> 15);
    }

    private (int Column, int Row) CellAt(Vector2 point) => ((int)MathF.Floor(point.X / Spacing.X), (int)MathF.Floor(point.Y / Spacing.Y));
}
