namespace Vrelworks.Framework.Services.SQLite;

/// <summary>Conditions that one word joins with each other and with those before. It sets no parentheses.</summary>
public interface IConditionalExprInnerScope<T>
{
    IConditionalExpr<IConditionalExprInnerScope<T>> Expr(string fieldName);

    IConditionalExpr<IConditionalExprInnerScope<T>> Expr(string? fieldAlias, string fieldName);

    T End();
}

/// <inheritdoc cref="IConditionalExprInnerScope{T}"/>
public sealed class ConditionalExprInnerScope<T>(T parent, string groupOpr, Action<string> apply) : IConditionalExprInnerScope<T>
{
    private readonly List<string> _tokens = [];

    public IConditionalExpr<IConditionalExprInnerScope<T>> Expr(string fieldName) => Expr(null, fieldName);

    public IConditionalExpr<IConditionalExprInnerScope<T>> Expr(string? fieldAlias, string fieldName) =>
        new Expr<IConditionalExprInnerScope<T>>(this, Helper.ApplyFieldAlias(fieldName, fieldAlias), _tokens.Add, _tokens.Add);

    public T End()
    {
        apply($"{groupOpr} {string.Join($" {groupOpr} ", _tokens)}");
        return parent;
    }
}
