using System.Collections;
using System.Diagnostics.CodeAnalysis;
using System.Globalization;

namespace Quenza.Core.Util;

/// <summary>An optional value whose type is unknown to the caller.</summary>
[SuppressMessage("Design", "CA1010", Justification = "Callers do not know the type of the value.")]
public interface IOption : IEnumerable
{
    bool IsEmpty { get; }
}

/// <summary>An optional value, which is also a sequence of zero or one elements.</summary>
/// <remarks>Only the values are compared, so an empty option equals an option that contains the default value.</remarks>
public readonly struct Option<T> : IOption, IEnumerable<T>, IEquatable<Option<T>>
{
    private Option(bool isSet, T value)
    {
        IsSet = isSet;
        Value = value;
    }

    public static IEqualityComparer<Option<T>> ValueComparer { get; } = new ValueEqualityComparer();

    public bool IsSet { get; }

    /// <summary>The value, or the default value if the option is empty.</summary>
    public T Value { get; }

    public bool IsEmpty => !IsSet;

    public T? ValueOrDefault => IsSet ? Value : default;

    public static bool operator ==(object? left, Option<T> right) => left is Option<T> option && option.Equals(right);

    public static bool operator !=(object? left, Option<T> right) => !(left == right);

    /// <summary>Creates an option that contains the value, even if it is null.</summary>
    public static Option<T> Some(T value) => new(true, value);

    public static Option<T> None() => default;

    /// <summary>Creates an option that contains the value, or an empty option if the value is null.</summary>
    public static Option<T> Create(T? value) => value == null ? None() : Some(value);

    public T ValueOrElse(T fallback) => IsSet ? Value : fallback;

    public Option<TU> Map<TU>(Func<T, TU> mapper) => IsSet ? Option<TU>.Some(mapper(Value)) : Option<TU>.None();

    public Option<TU> FlatMap<TU>(Func<T, Option<TU>> mapper) => IsSet ? mapper(Value) : Option<TU>.None();

    public Option<T> Filter(Func<T, bool> predicate) => Exists(predicate) ? this : None();

    public bool Exists(Func<T, bool> predicate) => IsSet && predicate(Value);

    public bool Contains(Func<T, bool> predicate) => Exists(predicate);

    public bool Contains(T expectedValue) => IsSet && Equals(Value, expectedValue);

    /// <summary>Uses the value as a key and returns the matching dictionary entry, if any.</summary>
    public Option<TU> FlatLookup<TU>(IDictionary<T, TU>? dictionary)
    {
        if (!IsSet || dictionary == null || !dictionary.TryGetValue(Value, out var found))
        {
            return Option<TU>.None();
        }

        return Option<TU>.Some(found);
    }

    public IEnumerator<T> GetEnumerator()
    {
        if (IsSet)
        {
            yield return Value;
        }
    }

    IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();

    public bool Equals(Option<T> other) => EqualityComparer<T>.Default.Equals(Value, other.Value);

    public override bool Equals(object? obj) => obj is Option<T> other && Equals(other);

    public override int GetHashCode() => Value?.GetHashCode() ?? 0;

    public override string ToString() => IsSet ? string.Create(CultureInfo.InvariantCulture, $"Some({Value})") : "None";

    public sealed class ValueEqualityComparer : IEqualityComparer<Option<T>>
    {
        public bool Equals(Option<T> x, Option<T> y) => x.Equals(y);

        public int GetHashCode(Option<T> obj) => obj.GetHashCode();
    }
}

/// <summary>Extension methods for sequences of options.</summary>
public static class OptionExtensions
{
    /// <summary>Returns the values of all options that are not empty.</summary>
    public static IEnumerable<T> Flatten<T>(this IEnumerable<Option<T>> options) =>
        options.Where(static option => option.IsSet).Select(static option => option.Value);

    public static IEnumerable<KeyValuePair<T, TU>> FlattenValues<T, TU>(this IEnumerable<KeyValuePair<T, Option<TU>>> pairs) =>
        pairs.Where(static pair => pair.Value.IsSet).Select(static pair => KeyValuePair.Create(pair.Key, pair.Value.Value));

    /// <summary>Returns the first element, or an empty option if it is null or missing.</summary>
    public static Option<T> FirstOption<T>(this IEnumerable<T>? source)
    {
        foreach (var first in source ?? [])
        {
            return Option<T>.Create(first);
        }

        return Option<T>.None();
    }
}
