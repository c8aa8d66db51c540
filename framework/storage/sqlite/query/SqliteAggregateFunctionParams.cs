namespace Vrelworks.Framework.Services.SQLite;

/// <inheritdoc cref="ISqliteAggregateFunctionParams{T}"/>
public sealed class SqliteAggregateFunctionParams<T> : ISqliteAggregateFunctionParams<T>
{
    private readonly T _parent;
    private readonly string? _aggregateFunction;
    private readonly object?[] _functionParams;
    private readonly Action<string, string?> _apply;
    private readonly SqliteFunctionParams<T> _argument;
    private bool _isUsed;

    /// <param name="aggregateFunction">None for a bare value.</param>
    /// <param name="functionParams">What follows the argument.</param>
    public SqliteAggregateFunctionParams(T parent, string? aggregateFunction, object?[] functionParams, Action<string, string?> apply)
    {
        (_parent, _aggregateFunction, _functionParams, _apply) = (parent, aggregateFunction, functionParams, apply);
        _argument = new SqliteFunctionParams<T>(parent, Apply);
    }

    public T SetField(string fieldName, string? asAlias = null) => _argument.SetField(fieldName, asAlias);

    public T SetField(string? fieldAlias, string fieldName, string? asAlias) => _argument.SetField(fieldAlias, fieldName, asAlias);

    public T SetExpr<TValue>(TValue value, string? asAlias = null) => _argument.SetExpr(value, asAlias);

    public ISqliteFunctionParams<ISqliteAggregateFunctionParams<T>> IfNull(string leftValueFieldName) => IfNull(null, leftValueFieldName);

    public ISqliteFunctionParams<ISqliteAggregateFunctionParams<T>> IfNull(string? leftValueFieldAlias, string leftValueFieldName) =>
        Within("IFNULL", Helper.ApplyFieldAlias(leftValueFieldName, leftValueFieldAlias));

    public ISqliteFunctionParams<ISqliteAggregateFunctionParams<T>> NullIf(string leftValueFieldName) => NullIf(null, leftValueFieldName);

    public ISqliteFunctionParams<ISqliteAggregateFunctionParams<T>> NullIf(string? leftValueFieldAlias, string leftValueFieldName) =>
        Within("NULLIF", Helper.ApplyFieldAlias(leftValueFieldName, leftValueFieldAlias));

    public T End() => _parent;

    private SqliteFunctionParams<ISqliteAggregateFunctionParams<T>> Within(string nullOpr, string field) =>
        new(this, (token, asAlias) => Apply($"{nullOpr}({field}, {token})", asAlias));

    private void Apply(string token, string? asAlias)
    {
        if (_isUsed)
        {
            throw new InvalidOperationException("This method is already used.");
        }

        _isUsed = true;
        var arguments = string.Join(", ", Helper.ApplyLiteralList(_functionParams).Prepend(token));
        _apply(_aggregateFunction == null ? token : $"{_aggregateFunction}({arguments})", asAlias);
    }
}
