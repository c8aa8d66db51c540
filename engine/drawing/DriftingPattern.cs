using System.Numerics;

namespace Nexo;

/// <summary>Covers the whole window with copies of a sprite that drift, fade in and fade out, such as waves on water.</summary>
public sealed class DriftingPattern : Renderer
{
    /// <summary>
    /// The fraction of a grid cell in which the sprite can be placed. The rest keeps the sprites of adjacent cells apart.
    /// </summary>
    private const float PlacementShare = 0.7f;

    public Sprite? Sprite { get; set; }

    public Color Color { get; set; } = Color.White;

    /// <summary>The size of the grid cells, in world units. Each cell contains one copy of the sprite at a random position.</summary>
    public Vector2 Spacing { get; set; } = new(3.6f, 2.2f);

    /// <summary>The velocity of the pattern, in world units per second.</summary>
    public Vector2 Velocity { get; set; } = new(0.15f, 0);

    /// <summary>The time in which a copy of the sprite fades out and in again, in seconds.</summary>
    public float FadePeriod { get; set; } = 8;

    public override void Draw(DrawList list)
    {
        if (Sprite == null || !Matrix3x2.Invert(list.View, out var toWorld))
        {
            return;
        }

        var window = list.Window;
        var size = Sprite.Size / Sprite.PixelsPerUnit;
        var offset = Velocity * Time.RealTime;
        var lowerLeft = Vector2.Transform(new Vector2(window.X, window.Y), toWorld);
        var upperRight = Vector2.Transform(new Vector2(window.Right, window.Top), toWorld);

        // One more sprite size on each side includes copies that extend into the window from a neighbouring cell.
        var (left, bottom) = GetCell(lowerLeft - offset - size);
        var (right, top) = GetCell(upperRight - offset + size);
        for (var row = bottom; row <= top; row++)
        {
            for (var column = left; column <= right; column++)
            {
                DrawCopy(list, column, row, size, offset);
            }
        }
    }

    private void DrawCopy(DrawList list, int column, int row, Vector2 size, Vector2 offset)
    {
        // The bits of one random number determine the position in the cell and the phase of the fading.
        var random = HashCell(column, row);
        var positionInCell = new Vector2((random & 0xff) / 256f, ((random >> 8) & 0xff) / 256f) * PlacementShare;
        var phase = (random >> 16) / 65536f;
        var wave = MathF.Sin(((Time.RealTime / FadePeriod) + phase) * MathF.Tau);
        var alpha = Color.A * (0.5f + (wave / 2));

        var position = ((new Vector2(column, row) + positionInCell) * Spacing) + offset - (Sprite!.Pivot * size);
        var area = new Rect(position.X, position.Y, size.X, size.Y);
        list.Add(Sprite, area, 1 / Sprite.PixelsPerUnit, Matrix3x2.Identity, Color.WithAlpha(alpha));
    }

    /// <summary>Returns a pseudo-random number that is always the same for a cell.</summary>
    private static uint HashCell(int column, int row)
    {
        var hash = ((uint)column * 0x9e3779b1) ^ ((uint)row * 0x85ebca6b);
        hash = (hash ^ (hash >> 15)) * 0x2c1b3c6d;
        hash = (hash ^ (hash >> 12)) * 0x297a2d39;
        return hash ^ (hash >> 15);
    }

    private (int Column, int Row) GetCell(Vector2 point)
    {
        var cell = point / Spacing;
        return ((int)MathF.Floor(cell.X), (int)MathF.Floor(cell.Y));
    }
}
