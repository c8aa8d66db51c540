/*
 * Holds one value together with a flag that tells which of two types it has. The side is fixed at
 * construction, and callers reach the value only through Match, which runs the delegate for that
 * side. Equality, hashing and formatting follow the same flag.
 */
using System.Globalization;

namespace Quenza.Core.Util;

/// <summary>A value that has one of two possible types.</summary>
public interface IEither<out TLeft, out TRight>
{
    TOut Match<TOut>(Func<TLeft, TOut> funcLeft, Func<TRight, TOut> funcRight);

    void Match(Action<TLeft> actionLeft, Action<TRight> actionRight);
}

/// <summary>An immutable value that is either of type <typeparamref name="TLeft"/> or of type <typeparamref name="TRight"/>.</summary>
public class Either<TLeft, TRight> : IEither<TLeft, TRight>, IEquatable<Either<TLeft, TRight>>
{
    private readonly TLeft _left;
    private readonly TRight _right;
    /// <summary>
    /// The only reliable sign of the side, because the unused field holds a default that may also
    /// be a real value, such as 0 for an int.
    /// </summary>
    private readonly bool _isLeft;

    public Either(TLeft left)
    {
        _left = left;
        _right = default!;
        _isLeft = true;
    }

    public Either(TRight right)
    {
        _left = default!;
        _right = right;
    }

    public static implicit operator Either<TLeft, TRight>(TLeft left) => Left(left);

    public static implicit operator Either<TLeft, TRight>(TRight right) => Right(right);

    /// <summary>
    /// Selects the constructor by parameter type, so it still works if both types are the same,
    /// where calling a constructor directly would be ambiguous.
    /// </summary>
    public static Either<TLeft, TRight> Left(TLeft left) => new(left);

    public static Either<TLeft, TRight> Right(TRight right) => new(right);

    public virtual TOut Match<TOut>(Func<TLeft, TOut> funcLeft, Func<TRight, TOut> funcRight) =>
        _isLeft ? funcLeft(_left) : funcRight(_right);

    public virtual void Match(Action<TLeft> actionLeft, Action<TRight> actionRight)
    {
        if (_isLeft)
        {
            actionLeft(_left);
        }
        else
        {
            actionRight(_right);
        }
    }

    public virtual bool Equals(Either<TLeft, TRight>? other)
    {
        // The sides must agree first, so in an Either of two ints, Left(5) does not equal
        // Right(5).
        if (other == null || _isLeft != other._isLeft)
        {
            return false;
        }

        return _isLeft
            ? EqualityComparer<TLeft>.Default.Equals(_left, other._left)
            : EqualityComparer<TRight>.Default.Equals(_right, other._right);
    }

    public override bool Equals(object? obj) =>
        ReferenceEquals(this, obj) || (obj?.GetType() == GetType() && Equals((Either<TLeft, TRight>)obj));

    /// <summary>
    /// Ignores the side, so Left(5) and Right(5) share a hash code although they are unequal. A
    /// null value gives 0.
    /// </summary>
    public override int GetHashCode() => (_isLeft ? _left?.GetHashCode() : _right?.GetHashCode()) ?? 0;

    public override string ToString() => _isLeft
        ? string.Create(CultureInfo.InvariantCulture, $"Either(Left({_left}))")
        : string.Create(CultureInfo.InvariantCulture, $"Either(Right({_right}))");
}
