namespace Vrelworks.Framework.Services.SQLite;

/// <summary>The conditions of a clause. They are joined with AND, unless they are added with an <c>Or</c> method.</summary>
public interface IConditionalExprScope<T> : IExprDelegate, ISubSelectDelegate, IConditionalExprDelegate
{
    IConditionalExprScope<T> And(IEnumerable<string> expressions);

    IConditionalExprInnerScope<IConditionalExprScope<T>> And();

    IConditionalExprScope<T> Or(IEnumerable<string> expressions);

    IConditionalExprInnerScope<IConditionalExprScope<T>> Or();

    IConditionalExpr<IConditionalExprScope<T>> Expr(string fieldName);

    IConditionalExpr<IConditionalExprScope<T>> Expr(string? fieldAlias, string fieldName);

    /// <summary>Opens a group of conditions in parentheses.</summary>
    IConditionalExprScope<IConditionalExprScope<T>> Batch();

    /// <summary>Adds an EXISTS condition, which is true if a subquery returns any rows. Returns the builder of the subquery.</summary>
    ISubSelect<IConditionalExprScope<T>> Exists();

    T End();
}

/// <summary>The conditions of a JOIN clause.</summary>
public interface IJoinOrSubQueryExprScope<T> : IConditionalExprScope<T>;

/// <inheritdoc cref="IConditionalExprScope{T}"/>
public class ConditionalExprScope<T>(T parent) : IConditionalExprScope<T>
    where T : IConditionalExprDelegate
{
    private readonly List<string> _tokens = [];

    protected T Parent => parent;

    public IConditionalExprScope<T> And(IEnumerable<string> expressions) => AddGroup("AND", expressions);

    public IConditionalExprInnerScope<IConditionalExprScope<T>> And() =>
        new ConditionalExprInnerScope<IConditionalExprScope<T>>(this, "AND");

    public IConditionalExprScope<T> Or(IEnumerable<string> expressions) => AddGroup("OR", expressions);

    public IConditionalExprInnerScope<IConditionalExprScope<T>> Or() => new ConditionalExprInnerScope<IConditionalExprScope<T>>(this, "OR");

    public IConditionalExpr<IConditionalExprScope<T>> Expr(string fieldName) => Expr(null, fieldName);

    public IConditionalExpr<IConditionalExprScope<T>> Expr(string? fieldAlias, string fieldName) =>
        new ConditionalExpr<IConditionalExprScope<T>>(this, fieldName, fieldAlias);

    public IConditionalExprScope<IConditionalExprScope<T>> Batch() => new ConditionalExprScope<IConditionalExprScope<T>>(this);

    public ISubSelect<IConditionalExprScope<T>> Exists() => new SqliteSubQueryBuilder<IConditionalExprScope<T>>(this, "EXISTS");

    public T End()
    {
        ApplyToken(string.Join(' ', _tokens));
        return parent;
    }

    void IConditionalExprDelegate.ApplyConditionalExpr(Type sender, string token) =>
        Add(sender, typeof(ConditionalExpr<IConditionalExprScope<T>>), typeof(ConditionalExprScope<IConditionalExprScope<T>>), token);

    void ISubSelectDelegate.ApplySubSelect(Type sender, string query) => _tokens.Add("AND " + query);

    /// <summary>
    /// Does nothing. The clause receives its comparisons through <see cref="IConditionalExprDelegate.ApplyConditionalExpr"/> instead.
    /// </summary>
    void IExprDelegate.ApplyExpr(Type sender, string token)
    {
    }

    protected virtual void ApplyToken(string token) => parent.ApplyConditionalExpr(GetType(), token);

    /// <summary>
    /// Adds the result of a nested builder. Joins single conditions and batches to the earlier conditions with AND. Other groups already
    /// start with their own operator.
    /// </summary>
    /// <param name="sender">The type of the nested builder.</param>
    /// <param name="conditionType">The type of nested builder that adds single conditions.</param>
    /// <param name="batchType">The type of nested builder whose conditions are put in parentheses.</param>
    /// <param name="token">The result of the nested builder as SQL text.</param>
    protected void Add(Type sender, Type conditionType, Type batchType, string token)
    {
        if (sender == conditionType && _tokens.Count > 0)
        {
            _tokens.Add("AND " + token);
        }
        else if (sender == batchType)
        {
            _tokens.Add($"AND ({Helper.LeftLogicalOprTrim(token)})");
        }
        else
        {
            _tokens.Add(token);
        }
    }

    private ConditionalExprScope<T> AddGroup(string logicalOperator, IEnumerable<string> expressions)
    {
        _tokens.Add($"{logicalOperator} {string.Join($" {logicalOperator} ", expressions)}");
        return this;
    }
}

/// <inheritdoc cref="IJoinOrSubQueryExprScope{T}"/>
public sealed class JoinOrSubQueryExprScope<T>(T parent, string joinOpr, string tableName, string? tableAlias)
    : ConditionalExprScope<T>(parent), IJoinOrSubQueryExprScope<T>
    where T : IConditionalExprDelegate, IJoinOrSubQueryExprDelegate
{
    protected override void ApplyToken(string token) => Parent.ApplyJoinOrSubQueryExpr(
        GetType(), $"{joinOpr} {Helper.ApplyTableAlias(tableName, tableAlias)} ON ({Helper.LeftLogicalOprTrim(token)}) ");
}
