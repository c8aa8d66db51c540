namespace Vrelworks.Framework.Services.SQLite;

/// <inheritdoc cref="IExpr{T}"/>
public class Expr<T>(T parent, string fieldName, string? fieldAlias = null) : IExpr<T>
    where T : IExprDelegate, ISubSelectDelegate
{
    private bool _notToken;
    private bool _equalsOr;

    protected T Parent => parent;

    /// <summary>The left side of the comparison.</summary>
    protected virtual string Field { get; } = Helper.ApplyFieldAlias(fieldName, fieldAlias);

    protected string Negation => _notToken ? "NOT " : "";

    private string EqualityOperator => _notToken ? "!=" : "=";

    private string GreaterOperator => (_equalsOr, _notToken) switch
    {
        (false, false) => ">",
        (false, true) => "<=",
        (true, false) => ">=",
        (true, true) => "<",
    };

    private string LowerOperator => (_equalsOr, _notToken) switch
    {
        (false, false) => "<",
        (false, true) => ">=",
        (true, false) => "<=",
        (true, true) => ">",
    };

    public IExpr<T> Not()
    {
        _notToken = true;
        return this;
    }

    public IExpr<T> EqualsOr()
    {
        _equalsOr = true;
        return this;
    }

    public T Equals<TValue>(TValue value) => ApplyPartialToken($"{EqualityOperator} {Helper.ApplyLiteral(value)}");

    public T Equals(string? fieldAlias, string fieldName) =>
        ApplyPartialToken($"{EqualityOperator} {Helper.ApplyFieldAlias(fieldName, fieldAlias)}");

    public T GreaterThan<TValue>(TValue value) => ApplyPartialToken($"{GreaterOperator} {Helper.ApplyLiteral(value)}");

    public T GreaterThan(string? fieldAlias, string fieldName) =>
        ApplyPartialToken($"{GreaterOperator} {Helper.ApplyFieldAlias(fieldName, fieldAlias)}");

    public T LowerThan<TValue>(TValue value) => ApplyPartialToken($"{LowerOperator} {Helper.ApplyLiteral(value)}");

    public T LowerThan(string? fieldAlias, string fieldName) =>
        ApplyPartialToken($"{LowerOperator} {Helper.ApplyFieldAlias(fieldName, fieldAlias)}");

    public T In<TValue>(IEnumerable<TValue> values) =>
        ApplyPartialToken($"{Negation}IN ({string.Join(", ", Helper.ApplyLiteralList(values))})");

    public ISubSelect<T> In() => new SqliteSubQueryBuilder<T>(parent, Negation + "IN", Field);

    public T Like(string wildcard) => ApplyPartialToken($"{Negation}LIKE {Helper.ApplyLiteral(wildcard)}");

    public T Glob(string unixWildcard) => ApplyPartialToken($"{Negation}GLOB {Helper.ApplyLiteral(unixWildcard)}");

    public T Between<TValue>(TValue from, TValue to) =>
        ApplyPartialToken($"{Negation}BETWEEN {Helper.ApplyLiteral(from)} AND {Helper.ApplyLiteral(to)}");

    /// <summary>Completes the comparison with its operator and right side, and passes it to the enclosing builder.</summary>
    protected T ApplyPartialToken(string rest)
    {
        ApplyToken($"{Field} {rest}");
        return parent;
    }

    protected virtual void ApplyToken(string token) => parent.ApplyExpr(GetType(), token);
}

/// <inheritdoc cref="IConditionalExpr{T}"/>
public class ConditionalExpr<T>(T parent, string fieldName, string? fieldAlias = null) : Expr<T>(parent, fieldName, fieldAlias), IConditionalExpr<T>
    where T : IExprDelegate, ISubSelectDelegate, IConditionalExprDelegate
{
    public new IConditionalExpr<T> Not()
    {
        base.Not();
        return this;
    }

    public new IConditionalExpr<T> EqualsOr()
    {
        base.EqualsOr();
        return this;
    }

    public T EqualsToNull() => ApplyPartialToken($"IS {Negation}NULL");

    protected override void ApplyToken(string token) => Parent.ApplyConditionalExpr(GetType(), token);
}

/// <inheritdoc cref="IHavingExpr{T}"/>
/// <param name="commandName">The aggregate function that is applied to the field, or null if there is none.</param>
public sealed class HavingExpr<T>(T parent, string fieldName, string? fieldAlias, string? commandName)
    : ConditionalExpr<T>(parent, fieldName, fieldAlias), IHavingExpr<T>
    where T : IExprDelegate, ISubSelectDelegate, IConditionalExprDelegate, IHavingExprDelegate
{
    protected override string Field => commandName == null ? base.Field : $"{commandName}({base.Field})";

    protected override void ApplyToken(string token) => Parent.ApplyHavingExpr(GetType(), token);
}
