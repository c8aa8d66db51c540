namespace Vrelworks.Framework.Services.SQLite;

/// <summary>Builds a SELECT statement with a chain of calls.</summary>
public sealed class SqliteQueryBuilder : SelectBuilder<ISelect>, ISelect
{
    private SqliteCombineQueryBuilder<ISelect>? _combineQuery;

    protected override ISelect Self => this;

    public ICombineSelect<ISelect> Union() => Combine("UNION");

    public ICombineSelect<ISelect> UnionAll() => Combine("UNION ALL");

    public ICombineSelect<ISelect> Except() => Combine("EXCEPT");

    public ICombineSelect<ISelect> Intercept() => Combine("INTERSECT");

    public override string GetCommandText() => _combineQuery == null
        ? base.GetCommandText()
        : $"{base.GetCommandText()[..^1]}{_combineQuery.CombineKeyword}\n{_combineQuery.GetCommandText()}\n";

    private SqliteCombineQueryBuilder<ISelect> Combine(string keyword)
    {
        if (_combineQuery != null)
        {
            throw new InvalidOperationException("Cannot use combined Query second time.");
        }

        _combineQuery = new SqliteCombineQueryBuilder<ISelect>(this, keyword);
        return _combineQuery;
    }
}

/// <summary>
/// Builds the second of two SELECT statements that are combined, for example with UNION. The text of the first statement includes the
/// second.
/// </summary>
public sealed class SqliteCombineQueryBuilder<T>(T parent, string combineKeyword) : SelectBuilder<ICombineSelect<T>>, ICombineSelect<T>
{
    public string CombineKeyword { get; set; } = combineKeyword;

    protected override ICombineSelect<T> Self => this;

    public T End() => parent;
}

/// <summary>
/// A subquery within a condition. The condition compares a field with the rows of the subquery, or checks whether there are any rows.
/// </summary>
/// <param name="fieldName">The field to compare, or null to check only whether there are rows.</param>
public sealed class SqliteSubQueryBuilder<T>(T parent, string keyword, string? fieldName = null, string? fieldAlias = null)
    : SelectBuilder<ISubSelect<T>>, ISubSelect<T>
    where T : ISubSelectDelegate
{
    public string Keyword { get; set; } = keyword;

    protected override ISubSelect<T> Self => this;

    public T End()
    {
        var field = fieldName == null ? "" : Helper.ApplyFieldAlias(fieldName, fieldAlias) + " ";
        parent.ApplySubSelect(GetType(), $"{field}{Keyword} ({GetCommandText()}) ");
        return parent;
    }
}
