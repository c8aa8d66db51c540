using System.Numerics;

namespace Vrelworks.Orchado;

/// <summary>A cell on the board (column and row, from the lower left) or a size in cells. (-1, -1) means no cell.</summary>
public struct IntVector2(int x, int y) : IEquatable<IntVector2>
{
    public static readonly IntVector2 zero = new(0, 0);
    public static readonly IntVector2 one = new(1, 1);

    /// <summary>A position far outside the board, for stored items whose position cannot be read.</summary>
    public static readonly IntVector2 unreadable = new(1_000_000, 1_000_000);

    public int x = x;
    public int y = y;

    public static IntVector2 operator +(IntVector2 a, IntVector2 b) => new(a.x + b.x, a.y + b.y);

    public static IntVector2 operator -(IntVector2 a, IntVector2 b) => new(a.x - b.x, a.y - b.y);

    public static IntVector2 operator *(IntVector2 a, int factor) => new(a.x * factor, a.y * factor);

    public static IntVector2 operator /(IntVector2 a, int divisor) => new(a.x / divisor, a.y / divisor);

    public static bool operator ==(IntVector2 a, IntVector2 b) => a.x == b.x && a.y == b.y;

    public static bool operator !=(IntVector2 a, IntVector2 b) => !(a == b);

    public static implicit operator IntVector2(Vector2 v) => new((int)v.X, (int)v.Y);

    public static implicit operator IntVector2(Vector3 v) => new((int)v.X, (int)v.Y);

    public static implicit operator Vector2(IntVector2 v) => new(v.x, v.y);

    /// <summary>Returns whether the cells share a side.</summary>
    public readonly bool IsImmediateNeighborOf(IntVector2 otherVector) => Math.Abs(x - otherVector.x) + Math.Abs(y - otherVector.y) == 1;

    public readonly Vector3 ToVector3(float z) => new(x, y, z);

    public readonly bool Equals(IntVector2 other) => this == other;

    public override readonly bool Equals(object? obj) => obj is IntVector2 other && this == other;

    public override readonly int GetHashCode() => x ^ y;

    public override readonly string ToString() => $"[IntVector2: x={x}, y={y}]";
}

/// <summary>A point in the format of the data files.</summary>
public class SimplifiedVector2(float x, float y)
{
    public float x = x;
    public float y = y;

    public static SimplifiedVector2 Parse(Vector2 v) => new(v.X, v.Y);
}
