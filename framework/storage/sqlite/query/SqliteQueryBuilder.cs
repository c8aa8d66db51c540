namespace Vrelworks.Framework.Services.SQLite;

/// <summary>Writes a select statement from a chain of calls.</summary>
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

    private SqliteCombineQueryBuilder<ISelect> Combine(string keyword) => _combineQuery == null
        ? _combineQuery = new SqliteCombineQueryBuilder<ISelect>(this, keyword)
        : throw new InvalidOperationException("Cannot use combined Query second time.");
}

/// <summary>The second of two statements, which the first one writes behind its own.</summary>
public sealed class SqliteCombineQueryBuilder<T>(T parent, string combineKeyword) : SelectBuilder<ICombineSelect<T>>, ICombineSelect<T>
{
    public string CombineKeyword { get; set; } = combineKeyword;

    protected override ICombineSelect<T> Self => this;

    public T End() => parent;
}

/// <summary>A statement within a condition: a field is compared with its rows, or it is asked whether there are any.</summary>
/// <param name="fieldName">What is compared, or none.</param>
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
