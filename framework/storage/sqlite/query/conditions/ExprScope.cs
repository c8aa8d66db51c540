namespace Vrelworks.Framework.Services.SQLite;

/// <summary>A clause that can have only one condition. Setting a second condition replaces the first.</summary>
public interface IExprScope<T> : IExprDelegate, ISubSelectDelegate
{
    IExpr<IExprScope<T>> Expr(string? fieldAlias, string fieldName);

    IExpr<IExprScope<T>> Expr(string fieldName);

    T End();
}

/// <inheritdoc cref="IExprScope{T}"/>
public sealed class ExprScope<T>(T parent) : IExprScope<T>
    where T : IExprDelegate
{
    private string _scopeToken = "";

    public IExpr<IExprScope<T>> Expr(string? fieldAlias, string fieldName) => new Expr<IExprScope<T>>(this, fieldName, fieldAlias);

    public IExpr<IExprScope<T>> Expr(string fieldName) => Expr(null, fieldName);

    public T End()
    {
        parent.ApplyExpr(GetType(), _scopeToken);
        return parent;
    }

    void IExprDelegate.ApplyExpr(Type sender, string token) => _scopeToken = token;

    void ISubSelectDelegate.ApplySubSelect(Type sender, string query) => _scopeToken = query;
}
