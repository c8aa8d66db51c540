namespace Vrelworks.Framework.Services.SQLite;

/// <summary>Conditions that one word joins with each other and with those before. It sets no parentheses.</summary>
public interface IConditionalExprInnerScope<T>
{
    IConditionalExpr<IConditionalExprInnerScope<T>> Expr(string fieldName);

    IConditionalExpr<IConditionalExprInnerScope<T>> Expr(string? fieldAlias, string fieldName);

    T End();
}

/// <inheritdoc cref="IConditionalExprInnerScope{T}"/>
public class ConditionalExprInnerScope<T>(T parent, string groupOpr, Action<string> apply) : IConditionalExprInnerScope<T>
{
    private readonly List<string> _tokens = [];

    public IConditionalExpr<IConditionalExprInnerScope<T>> Expr(string fieldName) => Expr(null, fieldName);

    public IConditionalExpr<IConditionalExprInnerScope<T>> Expr(string? fieldAlias, string fieldName) =>
        Compare<IConditionalExprInnerScope<T>>(this, fieldAlias, fieldName);

    public T End()
    {
        apply($"{groupOpr} {string.Join($" {groupOpr} ", _tokens)}");
        return parent;
    }

    /// <param name="self">This group as the chain of calls goes on with it.</param>
    protected Expr<S> Compare<S>(S self, string? fieldAlias, string fieldName) =>
        new(self, Helper.ApplyFieldAlias(fieldName, fieldAlias), _tokens.Add, _tokens.Add);
}

/// <inheritdoc cref="IConditionalExprInnerScope{T}"/>
public interface IHavingExprInnerScope<T>
{
    IHavingExpr<IHavingExprInnerScope<T>> Expr(string fieldName);

    IHavingExpr<IHavingExprInnerScope<T>> Expr(string? fieldAlias, string fieldName);

    T End();
}

/// <inheritdoc cref="IHavingExprInnerScope{T}"/>
public sealed class HavingExprInnerScope<T>(T parent, string groupOpr, Action<string> apply)
    : ConditionalExprInnerScope<T>(parent, groupOpr, apply), IHavingExprInnerScope<T>
{
    public new IHavingExpr<IHavingExprInnerScope<T>> Expr(string fieldName) => Expr(null, fieldName);

    public new IHavingExpr<IHavingExprInnerScope<T>> Expr(string? fieldAlias, string fieldName) =>
        Compare<IHavingExprInnerScope<T>>(this, fieldAlias, fieldName);
}
