namespace Vrelworks.Framework.Services.SQLite;

/// <summary>A field that waits for its comparison. The comparison ends it and leads back.</summary>
public interface IExpr<T>
{
    /// <summary>Turns the comparison that follows into its opposite.</summary>
    IExpr<T> Not();

    /// <summary>Lets what is greater or lower be equal too.</summary>
    IExpr<T> EqualsOr();

    T Equals<TValue>(TValue value);

    T Equals(string? fieldAlias, string fieldName);

    T GreaterThan<TValue>(TValue value);

    T GreaterThan(string? fieldAlias, string fieldName);

    T LowerThan<TValue>(TValue value);

    T LowerThan(string? fieldAlias, string fieldName);

    T In<TValue>(IEnumerable<TValue> values);

    /// <summary>Looks for the field among the rows of another statement.</summary>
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

/// <summary>A field, or a function of one over a group of rows, that waits for its comparison.</summary>
public interface IHavingExpr<T> : IConditionalExpr<T>;
