using Quenza.Core.ErrorHandling;
using Quenza.Core.Util;

namespace Quenza.Qdk.Services.Common;

/// <summary>The publisher's ID for a player. A value that is not positive is logged as an error and treated as not set.</summary>
public readonly struct Qid : IEquatable<Qid>, IComparable<Qid>
{
    public Qid(long value) => Value = Preconditions.True(value > 0, "qid > 0") ? value : 0;

    public Qid(string? text) => Value = ParseNumber(text) is { } value ? new Qid(value).Value : 0;

    /// <summary>The ID as a number, or 0 if the ID is not set.</summary>
    public long Value { get; }

    public static bool operator ==(Qid left, Qid right) => left.Value == right.Value;

    public static bool operator !=(Qid left, Qid right) => left.Value != right.Value;

    public static bool operator <(Qid left, Qid right) => left.Value < right.Value;

    public static bool operator >(Qid left, Qid right) => left.Value > right.Value;

    public static bool operator <=(Qid left, Qid right) => left.Value <= right.Value;

    public static bool operator >=(Qid left, Qid right) => left.Value >= right.Value;

    public bool Equals(Qid other) => Value == other.Value;

    public override bool Equals(object? obj) => obj is Qid other && Equals(other);

    public int CompareTo(Qid other) => Value.CompareTo(other.Value);

    public override int GetHashCode() => Value.GetHashCode();

    public override string ToString() => StringUtil.ToStringInvariant(Value);

    internal static long? ParseNumber(string? text)
    {
        var isNumber = StringUtil.TryParseInvariant(text, out long value);
        return Preconditions.True(isNumber, "unable to parse '{0}' as long", text) ? value : null;
    }
}
