namespace Vrelworks.Framework.Services.SQLite;

public enum OrderType
{
    ASC,
    DESC,
}

/// <summary>What can be said of a select statement. Forms without arguments open a scope, whose End leads back.</summary>
/// <typeparam name="S">The statement as the chain of calls goes on with it.</typeparam>
public interface ISelectClauses<S> :
    ISelectFieldsDelegate,
    IExprDelegate,
    IJoinOrSubQueryExprDelegate,
    IConditionalExprDelegate,
    ISelectGroupByDelegate,
    ISelectOrderByDelegate,
    IHavingExprDelegate,
    ISubSelectDelegate
{
    S Select(string tableName, string? asAlias = null);

    S Fields(IEnumerable<string> fields);

    ISelectFields<S> Fields();

    S LeftJoin(string tableName, string? asAlias, string expression);

    IJoinOrSubQueryExprScope<S> LeftJoin(string tableName, string? asAlias = null);

    S RightJoin(string tableName, string? asAlias, string expression);

    IJoinOrSubQueryExprScope<S> RightJoin(string tableName, string? asAlias = null);

    S InnerJoin(string tableName, string? asAlias, string expression);

    IJoinOrSubQueryExprScope<S> InnerJoin(string tableName, string? asAlias = null);

    S CrossJoin(string tableName, string? asAlias, string expression);

    IJoinOrSubQueryExprScope<S> CrossJoin(string tableName, string? asAlias = null);

    S FullOuterJoin(string tableName, string? asAlias, string expression);

    IJoinOrSubQueryExprScope<S> FullOuterJoin(string tableName, string? asAlias = null);

    /// <summary>Adds conditions that must all hold.</summary>
    S Where(IEnumerable<string> expressions);

    IConditionalExprScope<S> Where();

    S OrderBy(string fieldName, OrderType orderType);

    S OrderBy(string? fieldAlias, string fieldName, OrderType orderType);

    ISelectOrderBy<S> OrderBy();

    S GroupBy(string fieldName);

    S GroupBy(string? fieldAlias, string fieldName);

    ISelectGroupBy<S> GroupBy();

    /// <summary>Adds conditions as they stand: all but the first begin with AND or OR.</summary>
    S Having(IEnumerable<string> expressions);

    IHavingExprScope<S> Having();

    /// <summary>Takes so many rows, after those that are skipped.</summary>
    S Limit(int first, int skip = 0);
}

/// <summary>A whole statement, which can be joined with one more.</summary>
public interface ISelect : ISelectClauses<ISelect>, ISqliteCommandBuilder
{
    ICombineSelect<ISelect> Union();

    ICombineSelect<ISelect> UnionAll();

    ICombineSelect<ISelect> Except();

    /// <summary>Keeps the rows that both statements find.</summary>
    ICombineSelect<ISelect> Intercept();
}

/// <summary>A statement within a condition.</summary>
public interface ISubSelect<T> : ISelectClauses<ISubSelect<T>>
{
    T End();
}

/// <summary>The second statement of two.</summary>
public interface ICombineSelect<T> : ISelectClauses<ICombineSelect<T>>
{
    T End();
}
