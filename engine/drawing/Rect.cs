using System.Numerics;

namespace Nexo;

/// <summary>An axis-aligned rectangle. <c>X</c> and <c>Y</c> are its lower left corner.</summary>
public readonly record struct Rect(float X, float Y, float Width, float Height)
{
    public float Right => X + Width;

    public float Top => Y + Height;

    public Vector2 Center => new(X + (Width / 2), Y + (Height / 2));

    /// <summary>
    /// Returns whether a point is inside the rectangle. The left and lower edges are inside, the right and upper edges are outside.
    /// </summary>
    public bool Contains(Vector2 point) => point.X >= X && point.X < Right && point.Y >= Y && point.Y < Top;

    public Rect Intersect(Rect other)
    {
        var x = MathF.Max(X, other.X);
        var y = MathF.Max(Y, other.Y);
        var right = MathF.Min(Right, other.Right);
        var top = MathF.Min(Top, other.Top);
        return new Rect(x, y, MathF.Max(0, right - x), MathF.Max(0, top - y));
    }
}
