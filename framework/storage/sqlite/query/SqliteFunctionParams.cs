namespace Vrelworks.Framework.Services.SQLite;

/// <summary>Sets the argument of an SQL function, which can be a field or a value.</summary>
public interface ISqliteFunctionParams<T>
{
    T SetField(string fieldName, string? asAlias = null);

    T SetField(string? fieldAlias, string fieldName, string? asAlias);

    T SetExpr<TValue>(TValue value, string? asAlias = null);
}

/// <summary>Sets the second argument of an IFNULL or NULLIF call inside another function call.</summary>
public interface ISqliteAggregateFunctionsScope<T> : ISqliteFunctionParams<T>;

/// <summary>
/// Sets the argument of an SQL function in a SELECT clause. The argument can be a field, a value, or an IFNULL or NULLIF call.
/// </summary>
public interface ISqliteAggregateFunctionParams<T> : ISqliteFunctionParams<T>, ISqliteFunctionParamsDelegate
{
    /// <summary>Uses IFNULL(field, value) as the argument, which replaces NULL with the value.</summary>
    /// <remarks>The next call in the chain specifies the value.</remarks>
    ISqliteAggregateFunctionsScope<ISqliteAggregateFunctionParams<T>> IfNull(string leftValueFieldName);

    ISqliteAggregateFunctionsScope<ISqliteAggregateFunctionParams<T>> IfNull(string? leftValueFieldAlias, string leftValueFieldName);

    /// <summary>Uses NULLIF(field, value) as the argument, which is NULL if the field equals the value.</summary>
    /// <remarks>The next call in the chain specifies the value.</remarks>
    ISqliteAggregateFunctionsScope<ISqliteAggregateFunctionParams<T>> NullIf(string leftValueFieldName);

    ISqliteAggregateFunctionsScope<ISqliteAggregateFunctionParams<T>> NullIf(string? leftValueFieldAlias, string leftValueFieldName);

    T End();
}

/// <inheritdoc cref="ISqliteFunctionParams{T}"/>
public class SqliteFunctionParams<T>(T parent) : ISqliteFunctionParams<T>
    where T : ISqliteFunctionParamsDelegate
{
    protected T Parent => parent;

    public T SetField(string fieldName, string? asAlias = null) => Set(fieldName, asAlias);

    public T SetField(string? fieldAlias, string fieldName, string? asAlias) => Set(Helper.ApplyFieldAlias(fieldName, fieldAlias), asAlias);

    public T SetExpr<TValue>(TValue value, string? asAlias = null) => Set(Helper.ApplyLiteral(value), asAlias);

    /// <summary>Passes the SQL function's argument and the alias of its column to the enclosing builder.</summary>
    /// <param name="token">The argument as SQL text.</param>
    protected virtual void Apply(string token, string? asAlias) => parent.ApplySqliteFunction(GetType(), token, asAlias);

    private T Set(string token, string? asAlias)
    {
        Apply(token, asAlias);
        return parent;
    }
}
