namespace Vrelworks.Framework.Services.SQLite;

// When a scope of the query builder ends, it reports its result to the object that opened it. The sender is the type of the scope.

/// <summary>Receives the columns of a SELECT clause.</summary>
public interface ISelectFieldsDelegate
{
    void ApplySelectFields(Type sender, string[] tokens);
}

/// <summary>Receives a CASE expression that selects a column's value.</summary>
public interface ISelectCaseWhenThenDelegate
{
    void ApplyCaseWhenThen(Type sender, string token, string? asAlias);
}

/// <summary>Receives the text of an SQL function call or of a function's argument.</summary>
public interface ISqliteFunctionParamsDelegate
{
    void ApplySqliteFunction(Type sender, string token, string? asAlias);
}

/// <summary>Receives the fields of a GROUP BY clause.</summary>
public interface ISelectGroupByDelegate
{
    void ApplySelectGroupBy(Type sender, string token);
}

/// <summary>Receives the fields of an ORDER BY clause.</summary>
public interface ISelectOrderByDelegate
{
    void ApplySelectOrderBy(Type sender, string token);
}

/// <summary>Receives a joined table with its conditions.</summary>
public interface IJoinOrSubQueryExprDelegate
{
    void ApplyJoinOrSubQueryExpr(Type sender, string token);
}

/// <summary>Receives a single comparison.</summary>
public interface IExprDelegate
{
    void ApplyExpr(Type sender, string token);
}

/// <summary>Receives the conditions of a WHERE or JOIN clause.</summary>
public interface IConditionalExprDelegate
{
    void ApplyConditionalExpr(Type sender, string token);
}

/// <summary>Receives the conditions of a HAVING clause.</summary>
public interface IHavingExprDelegate
{
    void ApplyHavingExpr(Type sender, string token);
}

/// <summary>Receives a condition that contains a subquery.</summary>
public interface ISubSelectDelegate
{
    void ApplySubSelect(Type sender, string query);
}

/// <summary>A scope of the query builder, with a reference to the object that opened the scope.</summary>
public interface IParental
{
    object? Parent { get; }
}
