namespace Vrelworks.Framework.Services.SQLite;

/// <summary>The conditions of a clause. They all must hold, unless a group says otherwise.</summary>
public interface IConditionalExprScope<T>
{
    IConditionalExprScope<T> And(IEnumerable<string> expressions);

    IConditionalExprInnerScope<IConditionalExprScope<T>> And();

    IConditionalExprScope<T> Or(IEnumerable<string> expressions);

    IConditionalExprInnerScope<IConditionalExprScope<T>> Or();

    IConditionalExpr<IConditionalExprScope<T>> Expr(string fieldName);

    IConditionalExpr<IConditionalExprScope<T>> Expr(string? fieldAlias, string fieldName);

    /// <summary>Conditions between parentheses.</summary>
    IConditionalExprScope<IConditionalExprScope<T>> Batch();

    /// <summary>Asks whether another statement finds anything.</summary>
    ISubSelect<IConditionalExprScope<T>> Exists();

    T End();
}

/// <summary>The conditions under which rows of two tables belong together.</summary>
public interface IJoinOrSubQueryExprScope<T> : IConditionalExprScope<T>;

/// <inheritdoc cref="IConditionalExprScope{T}"/>
public class ConditionalExprScope<T>(T parent, Action<string> apply) : IConditionalExprScope<T>
{
    private readonly ConditionList _conditions = new();

    public IConditionalExprScope<T> And(IEnumerable<string> expressions)
    {
        _conditions.AddAll("AND", expressions);
        return this;
    }

    public IConditionalExprInnerScope<IConditionalExprScope<T>> And() => Group("AND");

    public IConditionalExprScope<T> Or(IEnumerable<string> expressions)
    {
        _conditions.AddAll("OR", expressions);
        return this;
    }

    public IConditionalExprInnerScope<IConditionalExprScope<T>> Or() => Group("OR");

    public IConditionalExpr<IConditionalExprScope<T>> Expr(string fieldName) => Expr(null, fieldName);

    public IConditionalExpr<IConditionalExprScope<T>> Expr(string? fieldAlias, string fieldName) => new Expr<IConditionalExprScope<T>>(
        this, Helper.ApplyFieldAlias(fieldName, fieldAlias), _conditions.AddNext, _conditions.AddSubSelect);

    public IConditionalExprScope<IConditionalExprScope<T>> Batch() => new ConditionalExprScope<IConditionalExprScope<T>>(this, _conditions.AddBatch);

    public ISubSelect<IConditionalExprScope<T>> Exists() =>
        new SqliteSubQueryBuilder<IConditionalExprScope<T>>(this, "EXISTS", null, _conditions.AddSubSelect);

    public T End()
    {
        apply(_conditions.ToString());
        return parent;
    }

    private ConditionalExprInnerScope<IConditionalExprScope<T>> Group(string opr) => new(this, opr, _conditions.AddGroup);
}

/// <inheritdoc cref="IJoinOrSubQueryExprScope{T}"/>
public sealed class JoinOrSubQueryExprScope<T>(T parent, string joinOpr, string tableName, string? tableAlias, Action<string> apply)
    : ConditionalExprScope<T>(
        parent,
        conditions => apply($"{joinOpr} {Helper.ApplyTableAlias(tableName, tableAlias)} ON ({Helper.LeftLogicalOprTrim(conditions)}) ")),
      IJoinOrSubQueryExprScope<T>;
