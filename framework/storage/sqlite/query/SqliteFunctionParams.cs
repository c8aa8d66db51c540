namespace Vrelworks.Framework.Services.SQLite;

/// <summary>A function call whose argument has not been set yet. The argument can be a field or a value.</summary>
public interface ISqliteFunctionParams<T>
{
    T SetField(string fieldName, string? asAlias = null);

    T SetField(string? fieldAlias, string fieldName, string? asAlias);

    T SetExpr<TValue>(TValue value, string? asAlias = null);
}

/// <summary>A function call whose second argument has not been set yet. Its result is the argument of another function.</summary>
public interface ISqliteAggregateFunctionsScope<T> : ISqliteFunctionParams<T>;

/// <summary>A function call in a SELECT clause. Its argument can be another function call.</summary>
public interface ISqliteAggregateFunctionParams<T> : ISqliteFunctionParams<T>, ISqliteFunctionParamsDelegate
{
    /// <summary>Uses the field as the argument, or the value that is set next if the field is NULL.</summary>
    ISqliteAggregateFunctionsScope<ISqliteAggregateFunctionParams<T>> IfNull(string leftValueFieldName);

    ISqliteAggregateFunctionsScope<ISqliteAggregateFunctionParams<T>> IfNull(string? leftValueFieldAlias, string leftValueFieldName);

    /// <summary>Uses the field as the argument, or NULL if the field equals the value that is set next.</summary>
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

    /// <summary>Passes the argument and the column name to the parent.</summary>
    protected virtual void Apply(string token, string? asAlias) => parent.ApplySqliteFunction(GetType(), token, asAlias);

    private T Set(string token, string? asAlias)
    {
        Apply(token, asAlias);
        return parent;
    }
}
