namespace Vrelworks.Framework.Services.SQLite;

/// <summary>Compares aggregate functions, such as COUNT, in a HAVING clause.</summary>
public interface IHavingExprScopeExtra<T>
{
    IHavingExpr<IHavingExprScope<T>> Count(string fieldName);

    IHavingExpr<IHavingExprScope<T>> Count(string? fieldAlias, string fieldName);

    IHavingExpr<IHavingExprScope<T>> Sum(string fieldName);

    IHavingExpr<IHavingExprScope<T>> Sum(string? fieldAlias, string fieldName);

    IHavingExpr<IHavingExprScope<T>> Avg(string fieldName);

    IHavingExpr<IHavingExprScope<T>> Avg(string? fieldAlias, string fieldName);

    IHavingExpr<IHavingExprScope<T>> Max(string fieldName);

    IHavingExpr<IHavingExprScope<T>> Max(string? fieldAlias, string fieldName);

    IHavingExpr<IHavingExprScope<T>> Min(string fieldName);

    IHavingExpr<IHavingExprScope<T>> Min(string? fieldAlias, string fieldName);
}

/// <summary>The conditions of a HAVING clause.</summary>
public interface IHavingExprScope<T> :
    IHavingExprScopeExtra<T>,
    IExprDelegate,
    ISubSelectDelegate,
    IConditionalExprDelegate,
    IHavingExprDelegate
{
    IHavingExprScope<T> And(IEnumerable<string> expressions);

    IHavingExprInnerScope<IHavingExprScope<T>> And();

    IHavingExprScope<T> Or(IEnumerable<string> expressions);

    IHavingExprInnerScope<IHavingExprScope<T>> Or();

    /// <summary>Opens a group of conditions in parentheses.</summary>
    IHavingExprScope<IHavingExprScope<T>> Batch();

    IHavingExpr<IHavingExprScope<T>> Expr(string? fieldAlias, string fieldName);

    IHavingExpr<IHavingExprScope<T>> Expr(string fieldName);

    T End();
}

/// <inheritdoc cref="IHavingExprScope{T}"/>
public sealed class HavingExprScope<T>(T parent) : ConditionalExprScope<T>(parent), IHavingExprScope<T>
    where T : IConditionalExprDelegate, IHavingExprDelegate
{
    public IHavingExpr<IHavingExprScope<T>> Count(string fieldName) => OpenComparison("COUNT", null, fieldName);

    public IHavingExpr<IHavingExprScope<T>> Count(string? fieldAlias, string fieldName) => OpenComparison("COUNT", fieldAlias, fieldName);

    public IHavingExpr<IHavingExprScope<T>> Sum(string fieldName) => OpenComparison("SUM", null, fieldName);

    public IHavingExpr<IHavingExprScope<T>> Sum(string? fieldAlias, string fieldName) => OpenComparison("SUM", fieldAlias, fieldName);

    public IHavingExpr<IHavingExprScope<T>> Avg(string fieldName) => OpenComparison("AVG", null, fieldName);

    public IHavingExpr<IHavingExprScope<T>> Avg(string? fieldAlias, string fieldName) => OpenComparison("AVG", fieldAlias, fieldName);

    public IHavingExpr<IHavingExprScope<T>> Max(string fieldName) => OpenComparison("MAX", null, fieldName);

    public IHavingExpr<IHavingExprScope<T>> Max(string? fieldAlias, string fieldName) => OpenComparison("MAX", fieldAlias, fieldName);

    public IHavingExpr<IHavingExprScope<T>> Min(string fieldName) => OpenComparison("MIN", null, fieldName);

    public IHavingExpr<IHavingExprScope<T>> Min(string? fieldAlias, string fieldName) => OpenComparison("MIN", fieldAlias, fieldName);

    public new IHavingExprScope<T> And(IEnumerable<string> expressions)
    {
        base.And(expressions);
        return this;
    }

    public new IHavingExprInnerScope<IHavingExprScope<T>> And() => new HavingExprInnerScope<IHavingExprScope<T>>(this, "AND");

    public new IHavingExprScope<T> Or(IEnumerable<string> expressions)
    {
        base.Or(expressions);
        return this;
    }

    public new IHavingExprInnerScope<IHavingExprScope<T>> Or() => new HavingExprInnerScope<IHavingExprScope<T>>(this, "OR");

    public new IHavingExprScope<IHavingExprScope<T>> Batch() => new HavingExprScope<IHavingExprScope<T>>(this);

    public new IHavingExpr<IHavingExprScope<T>> Expr(string? fieldAlias, string fieldName) => OpenComparison(null, fieldAlias, fieldName);

    public new IHavingExpr<IHavingExprScope<T>> Expr(string fieldName) => OpenComparison(null, null, fieldName);

    void IHavingExprDelegate.ApplyHavingExpr(Type sender, string token) =>
        Add(sender, typeof(HavingExpr<IHavingExprScope<T>>), typeof(HavingExprScope<IHavingExprScope<T>>), token);

    protected override void ApplyToken(string token) => Parent.ApplyHavingExpr(GetType(), token);

    private HavingExpr<IHavingExprScope<T>> OpenComparison(string? command, string? fieldAlias, string fieldName) =>
        new(this, fieldName, fieldAlias, command);
}
