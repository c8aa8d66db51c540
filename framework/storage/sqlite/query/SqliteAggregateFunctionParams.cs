namespace Vrelworks.Framework.Services.SQLite;

/// <inheritdoc cref="ISqliteAggregateFunctionParams{T}"/>
/// <param name="aggregateFunction">The name of the function, or null for a value without a function.</param>
/// <param name="functionParams">The arguments after the main argument.</param>
/// <param name="firstParam">The argument before the main argument, or null if there is none.</param>
public sealed class SqliteAggregateFunctionParams<T>(T parent, string? aggregateFunction, object?[] functionParams, string? firstParam = null)
    : SqliteFunctionParams<T>(parent), ISqliteAggregateFunctionParams<T>
    where T : ISqliteFunctionParamsDelegate
{
    private bool _isUsed;

    public ISqliteAggregateFunctionsScope<ISqliteAggregateFunctionParams<T>> IfNull(string leftValueFieldName) =>
        IfNull(null, leftValueFieldName);

    public ISqliteAggregateFunctionsScope<ISqliteAggregateFunctionParams<T>> IfNull(string? leftValueFieldAlias, string leftValueFieldName) =>
        new SqliteAggregateFunctionParamsScopeNullOpr<ISqliteAggregateFunctionParams<T>>(this, "IFNULL", leftValueFieldName, leftValueFieldAlias);

    public ISqliteAggregateFunctionsScope<ISqliteAggregateFunctionParams<T>> NullIf(string leftValueFieldName) =>
        NullIf(null, leftValueFieldName);

    public ISqliteAggregateFunctionsScope<ISqliteAggregateFunctionParams<T>> NullIf(string? leftValueFieldAlias, string leftValueFieldName) =>
        new SqliteAggregateFunctionParamsScopeNullOpr<ISqliteAggregateFunctionParams<T>>(this, "NULLIF", leftValueFieldName, leftValueFieldAlias);

    public T End() => Parent;

    void ISqliteFunctionParamsDelegate.ApplySqliteFunction(Type sender, string token, string? asAlias) => Apply(token, asAlias);

    /// <summary>Adds the call of the function to the statement, for example "COUNT(age)".</summary>
    /// <param name="token">The main argument of the function.</param>
    protected override void Apply(string token, string? asAlias)
    {
        if (_isUsed)
        {
            throw new InvalidOperationException("This method is already used.");
        }

        _isUsed = true;
        string[] firstArgument = firstParam == null ? [] : [Helper.ApplyLiteral(firstParam)];
        var arguments = string.Join(", ", [.. firstArgument, token, .. Helper.ApplyLiteralList(functionParams)]);
        base.Apply(aggregateFunction == null ? token : $"{aggregateFunction}({arguments})", asAlias);
    }
}

/// <summary>Builds an IFNULL or NULLIF call inside another function call, such as COUNT(IFNULL(age, 0)).</summary>
/// <param name="nullOpr">IFNULL or NULLIF.</param>
public sealed class SqliteAggregateFunctionParamsScopeNullOpr<T>(T parent, string nullOpr, string fieldName, string? fieldAlias)
    : SqliteFunctionParams<T>(parent), ISqliteAggregateFunctionsScope<T>
    where T : ISqliteFunctionParamsDelegate
{
    protected override void Apply(string token, string? asAlias) =>
        base.Apply($"{nullOpr}({Helper.ApplyFieldAlias(fieldName, fieldAlias)}, {token})", asAlias);
}
