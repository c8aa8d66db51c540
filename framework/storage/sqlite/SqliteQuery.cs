namespace Vrelworks.Framework.Services.SQLite;

/// <summary>Creates the text of an SQL statement.</summary>
public interface ISqliteCommandBuilder
{
    string GetCommandText();
}

/// <summary>A query that selects all columns of one table.</summary>
/// <param name="limit">The maximum number of rows, or 0 for all rows.</param>
public readonly record struct SqliteQuery(
    string tableName,
    string? condition = null,
    string? orderByFieldName = null,
    SqliteOrderType orderType = SqliteOrderType.Ascending,
    int limit = 0) : ISqliteCommandBuilder
{
    public string sqliteOrderType => orderType switch
    {
        SqliteOrderType.Ascending => "ASC",
        SqliteOrderType.Descending => "DESC",
        _ => "UNDEFINED",
    };

    public string GetCommandText() => $"SELECT * FROM {tableName}"
        + (string.IsNullOrEmpty(condition) ? "" : $" WHERE {condition}")
        + (string.IsNullOrEmpty(orderByFieldName) ? "" : $" ORDER BY {orderByFieldName} {sqliteOrderType}")
        + (limit > 0 ? $" LIMIT {limit}" : "")
        + ";";
}
