namespace Vrelworks.Framework.Services.SQLite;

/// <summary>The rows that a query found, in their order.</summary>
public sealed class SqliteQueryResult
{
    public List<SqliteQueryResultRow> rows { get; } = [];
}

/// <summary>The values of a row under their columns, in the order of these. A whole number is a long, a fraction a double.</summary>
public sealed class SqliteQueryResultRow
{
    public OrderedDictionary<SqliteField, object?> fields { get; } = [];
}
