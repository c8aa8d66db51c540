namespace Vrelworks.Framework.Services.SQLite;

/// <summary>Makes the text of a query.</summary>
public interface ISqliteCommandBuilder
{
    string GetCommandText();
}

/// <summary>All columns of one table.</summary>
/// <param name="limit">The most rows; 0 for all.</param>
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
