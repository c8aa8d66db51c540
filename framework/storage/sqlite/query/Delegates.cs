namespace Vrelworks.Framework.Services.SQLite;

// When a nested builder ends, it adds its result to the builder that created it. The sender is the type of the nested builder.

/// <summary>Lets a nested builder add columns to a SELECT clause.</summary>
public interface ISelectFieldsDelegate
{
    void ApplySelectFields(Type sender, string[] tokens);
}

/// <summary>Lets a nested builder add a CASE expression to a SELECT clause.</summary>
public interface ISelectCaseWhenThenDelegate
{
    void ApplyCaseWhenThen(Type sender, string token, string? asAlias);
}

/// <summary>Lets a nested builder add an SQL function call, or the argument of a call, to the enclosing builder.</summary>
public interface ISqliteFunctionParamsDelegate
{
    void ApplySqliteFunction(Type sender, string token, string? asAlias);
}

/// <summary>Lets a nested builder add fields to a GROUP BY clause.</summary>
public interface ISelectGroupByDelegate
{
    void ApplySelectGroupBy(Type sender, string token);
}

/// <summary>Lets a nested builder add fields to an ORDER BY clause.</summary>
public interface ISelectOrderByDelegate
{
    void ApplySelectOrderBy(Type sender, string token);
}

/// <summary>Lets a nested builder add a joined table, with its conditions, to a SELECT statement.</summary>
public interface IJoinOrSubQueryExprDelegate
{
    void ApplyJoinOrSubQueryExpr(Type sender, string token);
}

/// <summary>Lets a nested builder add a single comparison to a clause or a group of conditions.</summary>
public interface IExprDelegate
{
    void ApplyExpr(Type sender, string token);
}

/// <summary>Lets a nested builder add conditions to a WHERE or JOIN clause.</summary>
public interface IConditionalExprDelegate
{
    void ApplyConditionalExpr(Type sender, string token);
}

/// <summary>Lets a nested builder add conditions to a HAVING clause.</summary>
public interface IHavingExprDelegate
{
    void ApplyHavingExpr(Type sender, string token);
}

/// <summary>Lets a nested builder add a condition that contains a subquery.</summary>
public interface ISubSelectDelegate
{
    void ApplySubSelect(Type sender, string query);
}

/// <summary>A nested builder, with a reference to the builder that created it.</summary>
public interface IParental
{
    object? Parent { get; }
}
