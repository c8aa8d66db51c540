namespace Vrelworks.Framework.Services.SQLite;

/// <summary>A group of conditions that are joined with AND or OR. The group is not put in parentheses.</summary>
public interface IConditionalExprInnerScope<T> : IExprDelegate, ISubSelectDelegate, IConditionalExprDelegate
{
    IConditionalExpr<IConditionalExprInnerScope<T>> Expr(string fieldName);

    IConditionalExpr<IConditionalExprInnerScope<T>> Expr(string? fieldAlias, string fieldName);

    T End();
}

/// <inheritdoc cref="IConditionalExprInnerScope{T}"/>
/// <param name="groupOpr">AND or OR, or null to write the conditions without an operator between them.</param>
public class ConditionalExprInnerScope<T>(T parent, string? groupOpr = null) : IConditionalExprInnerScope<T>
    where T : IConditionalExprDelegate
{
    protected T Parent => parent;

    protected List<string> Tokens { get; } = [];

    public IConditionalExpr<IConditionalExprInnerScope<T>> Expr(string fieldName) => Expr(null, fieldName);

    public IConditionalExpr<IConditionalExprInnerScope<T>> Expr(string? fieldAlias, string fieldName) =>
        new ConditionalExpr<IConditionalExprInnerScope<T>>(this, fieldName, fieldAlias);

    public T End()
    {
        Apply(groupOpr == null ? string.Join(' ', Tokens) : $"{groupOpr} {string.Join($" {groupOpr} ", Tokens)}");
        return parent;
    }

    void IConditionalExprDelegate.ApplyConditionalExpr(Type sender, string token) => Tokens.Add(token);

    void ISubSelectDelegate.ApplySubSelect(Type sender, string query) => Tokens.Add(query);

    /// <summary>
    /// Does nothing. The group receives its comparisons through <see cref="IConditionalExprDelegate.ApplyConditionalExpr"/> instead.
    /// </summary>
    void IExprDelegate.ApplyExpr(Type sender, string token)
    {
    }

    protected virtual void Apply(string token) => parent.ApplyConditionalExpr(GetType(), token);
}

/// <summary>A group of conditions in a HAVING clause, joined with AND or OR. The group is not put in parentheses.</summary>
public interface IHavingExprInnerScope<T> : IExprDelegate, ISubSelectDelegate, IConditionalExprDelegate, IHavingExprDelegate
{
    IHavingExpr<IHavingExprInnerScope<T>> Expr(string fieldName);

    IHavingExpr<IHavingExprInnerScope<T>> Expr(string? fieldAlias, string fieldName);

    T End();
}

/// <inheritdoc cref="IHavingExprInnerScope{T}"/>
public sealed class HavingExprInnerScope<T>(T parent, string? groupOpr = null)
    : ConditionalExprInnerScope<T>(parent, groupOpr), IHavingExprInnerScope<T>
    where T : IConditionalExprDelegate, IHavingExprDelegate
{
    public new IHavingExpr<IHavingExprInnerScope<T>> Expr(string fieldName) => Expr(null, fieldName);

    public new IHavingExpr<IHavingExprInnerScope<T>> Expr(string? fieldAlias, string fieldName) =>
        new HavingExpr<IHavingExprInnerScope<T>>(this, fieldName, fieldAlias, null);

    void IHavingExprDelegate.ApplyHavingExpr(Type sender, string token) => Tokens.Add(token);

    protected override void Apply(string token) => Parent.ApplyHavingExpr(GetType(), token);
}
