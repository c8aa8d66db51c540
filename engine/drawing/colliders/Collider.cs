using System.Numerics;

namespace Nexo;

/// <summary>
/// The touch area of an object, which does not depend on what the object draws. <see cref="Colliders.FindAt"/> finds colliders by position.
/// </summary>
public sealed class Collider : Component
{
    /// <summary>The spacing of the grid to which edges are rounded, in world units.</summary>
    private const float GridSize = 1 / 1024f;

    /// <summary>The touch area, in the local units of the object.</summary>
    public Rect Area { get; set; } = new(-0.5f, -0.5f, 1, 1);

    /// <summary>The position of the topmost renderer of this collider in the drawing order, starting at 1, or 0 if there is none.</summary>
    internal int DrawingIndex { get; set; }

    /// <summary>
    /// Returns whether a world position is inside the touch area. The left and lower edges are inside, the right and upper edges are
    /// outside.
    /// </summary>
    public bool Contains(Vector2 point)
    {
        var toWorld = Object.WorldMatrix;
        var isAxisAligned = toWorld is { M12: 0, M21: 0 };
        if (!isAxisAligned)
        {
            return Matrix3x2.Invert(toWorld, out var inverse) && Area.Contains(Vector2.Transform(point, inverse));
        }

        // Adjacent colliders compute their common edge from different positions. Rounding ensures that a point on this edge belongs to
        // exactly one of them.
        var corner = Vector2.Transform(new Vector2(Area.X, Area.Y), toWorld);
        var oppositeCorner = Vector2.Transform(new Vector2(Area.Right, Area.Top), toWorld);
        var min = RoundToGrid(Vector2.Min(corner, oppositeCorner));
        var max = RoundToGrid(Vector2.Max(corner, oppositeCorner));
        return new Rect(min.X, min.Y, max.X - min.X, max.Y - min.Y).Contains(point);
    }

    private static Vector2 RoundToGrid(Vector2 point) =>
        new(MathF.Round(point.X / GridSize) * GridSize, MathF.Round(point.Y / GridSize) * GridSize);
}
