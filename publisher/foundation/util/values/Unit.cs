namespace Quenza.Core.Util;

/// <summary>The type with one value, for places that want a type where there is nothing to carry.</summary>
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

    public int CompareTo(object? other) => other switch
    {
        null => 1,
        Unit => 0,
        _ => throw new ArgumentException("Argument other must be a Unit", nameof(other)),
    };

    public override int GetHashCode() => 0;

    public override string ToString() => "()";
}
