using Quenza.Core.ErrorHandling;
using Quenza.Core.Util;

namespace Quenza.Qdk.Services.Common;

/// <summary>A player's ID in one application. A value that is not positive is logged as an error and treated as not set.</summary>
public readonly struct Pid : IEquatable<Pid>, IComparable<Pid>
{
    public Pid(long value) => Value = Preconditions.True(value > 0, "pid > 0") ? value : 0;

    public Pid(string? text) => Value = Qid.ParseNumber(text) is { } value ? new Pid(value).Value : 0;

    /// <summary>The ID as a number, or 0 if the ID is not set.</summary>
    public long Value { get; }

    public static bool operator ==(Pid left, Pid right) => left.Value == right.Value;

    public static bool operator !=(Pid left, Pid right) => left.Value != right.Value;

    public static bool operator <(Pid left, Pid right) => left.Value < right.Value;

    public static bool operator >(Pid left, Pid right) => left.Value > right.Value;

    public static bool operator <=(Pid left, Pid right) => left.Value <= right.Value;

    public static bool operator >=(Pid left, Pid right) => left.Value >= right.Value;

    public static Pid FromQid(Qid qid) => new(qid.Value);

    public Qid ToQid() => new(Value);

    public bool Equals(Pid other) => Value == other.Value;

    public override bool Equals(object? obj) => obj is Pid other && Equals(other);

    public int CompareTo(Pid other) => Value.CompareTo(other.Value);

    public override int GetHashCode() => Value.GetHashCode();

    public override string ToString() => StringUtil.ToStringInvariant(Value);
}
