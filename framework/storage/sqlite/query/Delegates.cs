namespace Vrelworks.Framework.Services.SQLite;

// What a scope tells the object that opened it when it ends. The sender is the type of the scope.

/// <summary>Takes columns of the result.</summary>
public interface ISelectFieldsDelegate
{
    void ApplySelectFields(Type sender, string[] tokens);
}

/// <summary>Takes a column whose value depends on that of a field.</summary>
public interface ISelectCaseWhenThenDelegate
{
    void ApplyCaseWhenThen(Type sender, string token, string? asAlias);
}

/// <summary>Takes a function's argument, or the function with it.</summary>
public interface ISqliteFunctionParamsDelegate
{
    void ApplySqliteFunction(Type sender, string token, string? asAlias);
}

/// <summary>Takes the fields by which rows are put together.</summary>
public interface ISelectGroupByDelegate
{
    void ApplySelectGroupBy(Type sender, string token);
}

/// <summary>Takes the order of the rows.</summary>
public interface ISelectOrderByDelegate
{
    void ApplySelectOrderBy(Type sender, string token);
}

/// <summary>Takes a table with the conditions under which its rows belong to the others.</summary>
public interface IJoinOrSubQueryExprDelegate
{
    void ApplyJoinOrSubQueryExpr(Type sender, string token);
}

/// <summary>Takes a single comparison.</summary>
public interface IExprDelegate
{
    void ApplyExpr(Type sender, string token);
}

/// <summary>Takes conditions for rows.</summary>
public interface IConditionalExprDelegate
{
    void ApplyConditionalExpr(Type sender, string token);
}

/// <summary>Takes conditions for groups of rows.</summary>
public interface IHavingExprDelegate
{
    void ApplyHavingExpr(Type sender, string token);
}

/// <summary>Takes a condition that asks another statement.</summary>
public interface ISubSelectDelegate
{
    void ApplySubSelect(Type sender, string query);
}

/// <summary>Knows who opened it.</summary>
public interface IParental
{
    object? Parent { get; }
}
