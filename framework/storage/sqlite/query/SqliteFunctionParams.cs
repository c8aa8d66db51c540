namespace Vrelworks.Framework.Services.SQLite;

/// <summary>Waits for the argument of a function: a field or a value.</summary>
public interface ISqliteFunctionParams<T>
{
    T SetField(string fieldName, string? asAlias = null);

    T SetField(string? fieldAlias, string fieldName, string? asAlias);

    T SetExpr<TValue>(TValue value, string? asAlias = null);
}

/// <summary>Waits for the second argument of a function within another one.</summary>
public interface ISqliteAggregateFunctionsScope<T> : ISqliteFunctionParams<T>;

/// <summary>A function of the result's columns, whose argument may be made of another one.</summary>
public interface ISqliteAggregateFunctionParams<T> : ISqliteFunctionParams<T>, ISqliteFunctionParamsDelegate
{
    /// <summary>The field, or the value that follows where the field has none.</summary>
    ISqliteAggregateFunctionsScope<ISqliteAggregateFunctionParams<T>> IfNull(string leftValueFieldName);

    ISqliteAggregateFunctionsScope<ISqliteAggregateFunctionParams<T>> IfNull(string? leftValueFieldAlias, string leftValueFieldName);

    /// <summary>The field, or nothing where it has the value that follows.</summary>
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

    /// <summary>Hands on the argument, and the name of the column.</summary>
    protected virtual void Apply(string token, string? asAlias) => parent.ApplySqliteFunction(GetType(), token, asAlias);

    private T Set(string token, string? asAlias)
    {
        Apply(token, asAlias);
        return parent;
    }
}
