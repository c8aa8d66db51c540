namespace Vrelworks.Framework.Services.SQLite;

/// <inheritdoc cref="IHavingExpr{T}"/>
/// <param name="apply">Takes the finished comparison.</param>
/// <param name="applySubSelect">Takes a comparison with the rows of another statement.</param>
public sealed class Expr<T>(T parent, string field, Action<string> apply, Action<string> applySubSelect) : IHavingExpr<T>
{
    private bool _notToken;
    private bool _equalsOr;

    private string Negation => _notToken ? "NOT " : "";

    private string Equality => _notToken ? "!=" : "=";

    private string Greater => (_equalsOr, _notToken) switch
    {
        (false, false) => ">",
        (false, true) => "<=",
        (true, false) => ">=",
        (true, true) => "<",
    };

    private string Lower => (_equalsOr, _notToken) switch
    {
        (false, false) => "<",
        (false, true) => ">=",
        (true, false) => "<=",
        (true, true) => ">",
    };

    public IConditionalExpr<T> Not()
    {
        _notToken = true;
        return this;
    }

    public IConditionalExpr<T> EqualsOr()
    {
        _equalsOr = true;
        return this;
    }

    IExpr<T> IExpr<T>.Not() => Not();

    IExpr<T> IExpr<T>.EqualsOr() => EqualsOr();

    public T Equals<TValue>(TValue value) => Apply($"{Equality} {Helper.ApplyLiteral(value)}");

    public T Equals(string? fieldAlias, string fieldName) => Apply($"{Equality} {Helper.ApplyFieldAlias(fieldName, fieldAlias)}");

    public T GreaterThan<TValue>(TValue value) => Apply($"{Greater} {Helper.ApplyLiteral(value)}");

    public T GreaterThan(string? fieldAlias, string fieldName) => Apply($"{Greater} {Helper.ApplyFieldAlias(fieldName, fieldAlias)}");

    public T LowerThan<TValue>(TValue value) => Apply($"{Lower} {Helper.ApplyLiteral(value)}");

    public T LowerThan(string? fieldAlias, string fieldName) => Apply($"{Lower} {Helper.ApplyFieldAlias(fieldName, fieldAlias)}");

    public T In<TValue>(IEnumerable<TValue> values) => Apply($"{Negation}IN ({string.Join(", ", Helper.ApplyLiteralList(values))})");

    public ISubSelect<T> In() => new SqliteSubQueryBuilder<T>(parent, Negation + "IN", field, applySubSelect);

    public T Like(string wildcard) => Apply($"{Negation}LIKE {Helper.ApplyLiteral(wildcard)}");

    public T Glob(string unixWildcard) => Apply($"{Negation}GLOB {Helper.ApplyLiteral(unixWildcard)}");

    public T Between<TValue>(TValue from, TValue to) => Apply($"{Negation}BETWEEN {Helper.ApplyLiteral(from)} AND {Helper.ApplyLiteral(to)}");

    public T EqualsToNull() => Apply($"IS {Negation}NULL");

    private T Apply(string rest)
    {
        apply($"{field} {rest}");
        return parent;
    }
}
