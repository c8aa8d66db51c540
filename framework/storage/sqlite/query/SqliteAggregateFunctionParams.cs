namespace Vrelworks.Framework.Services.SQLite;

/// <inheritdoc cref="ISqliteAggregateFunctionParams{T}"/>
public sealed class SqliteAggregateFunctionParams<T> : ISqliteAggregateFunctionParams<T>
{
    private readonly T _parent;
    private readonly string? _aggregateFunction;
    private readonly object?[] _functionParams;
    private readonly string? _firstParam;
    private readonly Action<string, string?> _apply;
    private readonly SqliteFunctionParams<T> _argument;
    private bool _isUsed;

    /// <param name="aggregateFunction">None for a bare value.</param>
    /// <param name="functionParams">What follows the argument.</param>
    /// <param name="firstParam">What stands before it, or none.</param>
    public SqliteAggregateFunctionParams(
        T parent, string? aggregateFunction, object?[] functionParams, Action<string, string?> apply, string? firstParam = null)
    {
        (_parent, _apply, _aggregateFunction) = (parent, apply, aggregateFunction);
        (_firstParam, _functionParams) = (firstParam, functionParams);
        _argument = new SqliteFunctionParams<T>(parent, Apply);
    }

    public T SetField(string fieldName, string? asAlias = null) => _argument.SetField(fieldName, asAlias);

    public T SetField(string? fieldAlias, string fieldName, string? asAlias) => _argument.SetField(fieldAlias, fieldName, asAlias);

    public T SetExpr<TValue>(TValue value, string? asAlias = null) => _argument.SetExpr(value, asAlias);

    public ISqliteAggregateFunctionsScope<ISqliteAggregateFunctionParams<T>> IfNull(string leftValueFieldName) =>
        IfNull(null, leftValueFieldName);

    public ISqliteAggregateFunctionsScope<ISqliteAggregateFunctionParams<T>> IfNull(
        string? leftValueFieldAlias, string leftValueFieldName) =>
        Within("IFNULL", Helper.ApplyFieldAlias(leftValueFieldName, leftValueFieldAlias));

    public ISqliteAggregateFunctionsScope<ISqliteAggregateFunctionParams<T>> NullIf(string leftValueFieldName) =>
        NullIf(null, leftValueFieldName);

    public ISqliteAggregateFunctionsScope<ISqliteAggregateFunctionParams<T>> NullIf(
        string? leftValueFieldAlias, string leftValueFieldName) =>
        Within("NULLIF", Helper.ApplyFieldAlias(leftValueFieldName, leftValueFieldAlias));

    public T End() => _parent;

    private SqliteAggregateFunctionParamsScopeNullOpr<ISqliteAggregateFunctionParams<T>> Within(string nullOpr, string field) =>
        new(this, nullOpr, field, Apply);

    private void Apply(string token, string? asAlias)
    {
        if (_isUsed)
        {
            throw new InvalidOperationException("This method is already used.");
        }

        _isUsed = true;
        string[] first = _firstParam == null ? [] : [Helper.ApplyLiteral(_firstParam)];
        var arguments = string.Join(", ", [.. first, token, .. Helper.ApplyLiteralList(_functionParams)]);
        _apply(_aggregateFunction == null ? token : $"{_aggregateFunction}({arguments})", asAlias);
    }
}

/// <summary>A field and what stands for it, both within another function.</summary>
/// <param name="nullOpr">IFNULL or NULLIF.</param>
public sealed class SqliteAggregateFunctionParamsScopeNullOpr<T>(T parent, string nullOpr, string field, Action<string, string?> apply)
    : SqliteFunctionParams<T>(parent, (token, asAlias) => apply($"{nullOpr}({field}, {token})", asAlias)),
      ISqliteAggregateFunctionsScope<T>;
