namespace Vrelworks.Framework.Services.SQLite;

/// <summary>A single condition; a later one takes its place.</summary>
public interface IExprScope<T>
{
    IExpr<IExprScope<T>> Expr(string? fieldAlias, string fieldName);

    IExpr<IExprScope<T>> Expr(string fieldName);

    T End();
}

/// <inheritdoc cref="IExprScope{T}"/>
public sealed class ExprScope<T>(T parent, Action<string> apply) : IExprScope<T>
{
    private string _scopeToken = "";

    public IExpr<IExprScope<T>> Expr(string? fieldAlias, string fieldName) =>
        new Expr<IExprScope<T>>(this, Helper.ApplyFieldAlias(fieldName, fieldAlias), Keep, Keep);

    public IExpr<IExprScope<T>> Expr(string fieldName) => Expr(null, fieldName);

    public T End()
    {
        apply(_scopeToken);
        return parent;
    }

    private void Keep(string token) => _scopeToken = token;
}
