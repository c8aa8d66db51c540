namespace Vrelworks.Framework.Services.SQLite;

/// <summary>The rows returned by a query, in their original order.</summary>
public sealed class SqliteQueryResult
{
    public List<SqliteQueryResultRow> rows { get; } = [];
}

/// <summary>
/// The values of one row, keyed by column and in the order of the columns. Integers have the type long, and other numbers the type double.
/// </summary>
public sealed class SqliteQueryResultRow
{
    public OrderedDictionary<SqliteField, object?> fields { get; } = [];
}
