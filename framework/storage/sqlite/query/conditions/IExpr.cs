namespace Vrelworks.Framework.Services.SQLite;

/// <summary>The left side of a comparison. Each comparison method returns the clause or group that the comparison belongs to.</summary>
public interface IExpr<T>
{
    /// <summary>Negates the comparison that follows.</summary>
    IExpr<T> Not();

    /// <summary>Makes the "greater than" or "less than" comparison that follows include equality.</summary>
    IExpr<T> EqualsOr();

    T Equals<TValue>(TValue value);

    T Equals(string? fieldAlias, string fieldName);

    T GreaterThan<TValue>(TValue value);

    T GreaterThan(string? fieldAlias, string fieldName);

    T LowerThan<TValue>(TValue value);

    T LowerThan(string? fieldAlias, string fieldName);

    T In<TValue>(IEnumerable<TValue> values);

    /// <summary>Adds an IN condition, which compares the field with the rows of a subquery. Returns the builder of the subquery.</summary>
    ISubSelect<T> In();

    T Like(string wildcard);

    T Glob(string unixWildcard);

    T Between<TValue>(TValue from, TValue to);
}

/// <inheritdoc cref="IExpr{T}"/>
public interface IConditionalExpr<T> : IExpr<T>
{
    new IConditionalExpr<T> Not();

    new IConditionalExpr<T> EqualsOr();

    T EqualsToNull();
}

/// <summary>The left side of a comparison in a HAVING clause. It is a field or an aggregate function.</summary>
public interface IHavingExpr<T> : IConditionalExpr<T>;
