using System.Numerics;

namespace Nexo;

/// <summary>The area in which an object can be touched, whether it is drawn or not. <see cref="Colliders.At"/> finds it.</summary>
public sealed class Collider : Component
{
    /// <summary>
    /// Edges are compared on this grid of world units: neighbours compute their common border from different places, and a point
    /// on it must still lie in exactly one of them.
    /// </summary>
    private const float Grid = 1 / 1024f;

    /// <summary>The area in the object's own units.</summary>
    public Rect Area { get; set; } = new(-0.5f, -0.5f, 1, 1);

    /// <summary>The place of its highest picture in the drawing order, from 1; 0 when it has none.</summary>
    internal int Height { get; set; }

    /// <summary>Whether the area holds a world point. Left and lower edges belong to it, right and upper ones do not.</summary>
    public bool Contains(Vector2 point)
    {
        var world = Object.World;
        if (world is { M12: 0, M21: 0 })
        {
            var corner = Vector2.Transform(new Vector2(Area.X, Area.Y), world);
            var opposite = Vector2.Transform(new Vector2(Area.Right, Area.Top), world);
            var low = OnGrid(Vector2.Min(corner, opposite));
            var high = OnGrid(Vector2.Max(corner, opposite));
            return new Rect(low.X, low.Y, high.X - low.X, high.Y - low.Y).Contains(point);
        }

        return Matrix3x2.Invert(world, out var inverse) && Area.Contains(Vector2.Transform(point, inverse));
    }

    private static Vector2 OnGrid(Vector2 point) => new(MathF.Round(point.X / Grid) * Grid, MathF.Round(point.Y / Grid) * Grid);
}
