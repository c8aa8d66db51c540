namespace Vrelworks.Framework.Services.SQLite;

/// <summary>Functions over each group of rows, to be compared.</summary>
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

/// <summary>The conditions for groups of rows.</summary>
public interface IHavingExprScope<T> : IHavingExprScopeExtra<T>
{
    IHavingExprScope<T> And(IEnumerable<string> expressions);

    IHavingExprInnerScope<IHavingExprScope<T>> And();

    IHavingExprScope<T> Or(IEnumerable<string> expressions);

    IHavingExprInnerScope<IHavingExprScope<T>> Or();

    /// <summary>Conditions between parentheses.</summary>
    IHavingExprScope<IHavingExprScope<T>> Batch();

    IHavingExpr<IHavingExprScope<T>> Expr(string? fieldAlias, string fieldName);

    IHavingExpr<IHavingExprScope<T>> Expr(string fieldName);

    T End();
}

/// <inheritdoc cref="IHavingExprScope{T}"/>
public sealed class HavingExprScope<T>(T parent, Action<string> apply) : IHavingExprScope<T>
{
    private readonly ConditionList _conditions = new();

    public IHavingExpr<IHavingExprScope<T>> Count(string fieldName) => Of("COUNT", null, fieldName);

    public IHavingExpr<IHavingExprScope<T>> Count(string? fieldAlias, string fieldName) => Of("COUNT", fieldAlias, fieldName);

    public IHavingExpr<IHavingExprScope<T>> Sum(string fieldName) => Of("SUM", null, fieldName);

    public IHavingExpr<IHavingExprScope<T>> Sum(string? fieldAlias, string fieldName) => Of("SUM", fieldAlias, fieldName);

    public IHavingExpr<IHavingExprScope<T>> Avg(string fieldName) => Of("AVG", null, fieldName);

    public IHavingExpr<IHavingExprScope<T>> Avg(string? fieldAlias, string fieldName) => Of("AVG", fieldAlias, fieldName);

    public IHavingExpr<IHavingExprScope<T>> Max(string fieldName) => Of("MAX", null, fieldName);

    public IHavingExpr<IHavingExprScope<T>> Max(string? fieldAlias, string fieldName) => Of("MAX", fieldAlias, fieldName);

    public IHavingExpr<IHavingExprScope<T>> Min(string fieldName) => Of("MIN", null, fieldName);

    public IHavingExpr<IHavingExprScope<T>> Min(string? fieldAlias, string fieldName) => Of("MIN", fieldAlias, fieldName);

    public IHavingExprScope<T> And(IEnumerable<string> expressions)
    {
        _conditions.AddAll("AND", expressions);
        return this;
    }

    public IHavingExprInnerScope<IHavingExprScope<T>> And() => Group("AND");

    public IHavingExprScope<T> Or(IEnumerable<string> expressions)
    {
        _conditions.AddAll("OR", expressions);
        return this;
    }

    public IHavingExprInnerScope<IHavingExprScope<T>> Or() => Group("OR");

    public IHavingExprScope<IHavingExprScope<T>> Batch() => new HavingExprScope<IHavingExprScope<T>>(this, _conditions.AddBatch);

    public IHavingExpr<IHavingExprScope<T>> Expr(string? fieldAlias, string fieldName) => Compare(Helper.ApplyFieldAlias(fieldName, fieldAlias));

    public IHavingExpr<IHavingExprScope<T>> Expr(string fieldName) => Compare(fieldName);

    public T End()
    {
        apply(_conditions.ToString());
        return parent;
    }

    private Expr<IHavingExprScope<T>> Of(string command, string? fieldAlias, string fieldName) =>
        Compare($"{command}({Helper.ApplyFieldAlias(fieldName, fieldAlias)})");

    private Expr<IHavingExprScope<T>> Compare(string field) => new(this, field, _conditions.AddNext, _conditions.AddSubSelect);

    private HavingExprInnerScope<IHavingExprScope<T>> Group(string opr) => new(this, opr, _conditions.AddGroup);
}
