namespace Vrelworks.Framework.Services.SQLite;

public enum OrderType
{
    ASC,
    DESC,
}

/// <summary>
/// Builds the clauses of a SELECT statement. Methods without arguments return a nested builder, whose End method returns to the statement.
/// </summary>
/// <typeparam name="S">The type of the statement, which each method returns to continue the chain of calls.</typeparam>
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

    /// <summary>Adds conditions that are joined with AND.</summary>
    S Where(IEnumerable<string> expressions);

    IConditionalExprScope<S> Where();

    S OrderBy(string fieldName, OrderType orderType);

    S OrderBy(string? fieldAlias, string fieldName, OrderType orderType);

    ISelectOrderBy<S> OrderBy();

    S GroupBy(string fieldName);

    S GroupBy(string? fieldAlias, string fieldName);

    ISelectGroupBy<S> GroupBy();

    /// <summary>Adds conditions without joining them. All except the first must begin with AND or OR.</summary>
    S Having(IEnumerable<string> expressions);

    IHavingExprScope<S> Having();

    /// <summary>Limits the number of rows.</summary>
    /// <param name="first">The maximum number of rows.</param>
    /// <param name="skip">The number of rows to skip at the beginning.</param>
    S Limit(int first, int skip = 0);
}

/// <summary>A complete SELECT statement, which can be combined with a second one.</summary>
public interface ISelect : ISelectClauses<ISelect>, ISqliteCommandBuilder
{
    ICombineSelect<ISelect> Union();

    ICombineSelect<ISelect> UnionAll();

    ICombineSelect<ISelect> Except();

    /// <summary>Combines two statements with INTERSECT, which returns the rows that both statements find.</summary>
    ICombineSelect<ISelect> Intercept();
}

/// <summary>A subquery within a condition.</summary>
public interface ISubSelect<T> : ISelectClauses<ISubSelect<T>>
{
    T End();
}

/// <summary>The second of two SELECT statements that are combined, for example with UNION.</summary>
public interface ICombineSelect<T> : ISelectClauses<ICombineSelect<T>>
{
    T End();
}
