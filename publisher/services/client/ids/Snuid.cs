/*
 * Wraps a text ID so that rejected input and the default struct value end up in the same state, a
 * null field. The constructor alone decides validity. Equality, ordering and hashing then use
 * ordinal comparison of that field, and the operators delegate to Equals and CompareTo.
 */
using Quenza.Core.ErrorHandling;

namespace Quenza.Qdk.Services.Common;

/// <summary>A player's ID on a social or login network. An invalid ID is logged as an error and treated as not set.</summary>
public readonly struct Snuid : IEquatable<Snuid>, IComparable<Snuid>
{
    private readonly string? _snuid;

    public Snuid(string? text)
    {
        var checks = new MultiPreconditions();
        checks.NotNullOrEmpty(text);
        checks.False(text == "0", "'0' is invalid Snuid");
        checks.False(text == "1", "'1' is invalid Snuid");
        // One failed check is enough to store null, so null, empty text, "0" and "1" all compare
        // equal afterwards.
        _snuid = checks.IsSuccessful ? text : null;
    }

    public static bool operator ==(Snuid left, Snuid right) => left.Equals(right);

    public static bool operator !=(Snuid left, Snuid right) => !left.Equals(right);

    public static bool operator <(Snuid left, Snuid right) => left.CompareTo(right) < 0;

    public static bool operator >(Snuid left, Snuid right) => left.CompareTo(right) > 0;

    public static bool operator <=(Snuid left, Snuid right) => left.CompareTo(right) <= 0;

    public static bool operator >=(Snuid left, Snuid right) => left.CompareTo(right) >= 0;

    public bool Equals(Snuid other) => _snuid == other._snuid;

    public override bool Equals(object? obj) => obj is Snuid other && Equals(other);

    /// <summary>
    /// CompareOrdinal puts null first, so an ID that is not set sorts before the others.
    /// </summary>
    public int CompareTo(Snuid other) => string.CompareOrdinal(_snuid, other._snuid);

    public override int GetHashCode() => _snuid?.GetHashCode(StringComparison.Ordinal) ?? 0;

    public override string ToString() => _snuid ?? "not set";
}
