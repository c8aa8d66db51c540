/*
 * Treats all instances as equal, so the comparisons between two units return constants and the
 * hash code is constant to match. Only the overloads that take an object inspect their argument,
 * to tell a Unit from null or another type.
 */
namespace Quenza.Core.Util;

/// <summary>A type with a single value, for generic code that needs a type but no data.</summary>
public readonly struct Unit : IEquatable<Unit>, IComparable<Unit>, IComparable
{
    public static bool operator ==(Unit left, Unit right) => true;

    public static bool operator !=(Unit left, Unit right) => false;

    public static bool operator <(Unit left, Unit right) => false;

    public static bool operator >(Unit left, Unit right) => false;

    public static bool operator <=(Unit left, Unit right) => true;

    public static bool operator >=(Unit left, Unit right) => true;

    public bool Equals(Unit other) => true;

    public override bool Equals(object? obj) => obj is Unit;

    public int CompareTo(Unit other) => 0;

    /// <summary>
    /// Null sorts before a Unit, following the usual IComparable convention.
    /// </summary>
    public int CompareTo(object? other) => other switch
    {
        null => 1,
        Unit => 0,
        _ => throw new ArgumentException("Argument other must be a Unit", nameof(other)),
    };

    public override int GetHashCode() => 0;

    public override string ToString() => "()";
}
