/*
 * Groups the location of a database file with the descriptions of its tables. SqliteDatabase runs
 * the create commands when it opens, and looks up tables by name in its own copy to validate rows.
 */
namespace Vrelworks.Framework.Services.SQLite;

/// <summary>Describes a database file and its tables.</summary>
public sealed class SqliteSchema(SqliteDatabaseInfo info = default)
{
    public SqliteSchema(string dbName)
        : this(SqliteDatabaseInfo.FromName(dbName))
    {
    }

    public SqliteSchema(string dbName, SqliteTable table)
        : this(dbName) => AddTable(table);

    public SqliteSchema(SqliteDatabaseInfo info, SqliteTable table)
        : this(info) => AddTable(table);

    /// <summary>
    /// Copies each table too, so later changes to either schema do not affect the other.
    /// </summary>
    public SqliteSchema(SqliteSchema copySchema)
        : this(copySchema.info) => tables.AddRange(copySchema.tables.Select(static table => new SqliteTable(table)));

    public SqliteDatabaseInfo info { get; } = info;

    public List<SqliteTable> tables { get; } = [];

    public void AddTable(SqliteTable table) => tables.Add(table);

    /// <summary>
    /// Matches the exact name, including case, and returns null if there is none.
    /// </summary>
    public SqliteTable? GetTable(string tableName) => tables.Find(table => table.name == tableName);

    public List<string> GetCreateCommands() => tables.ConvertAll(static table => table.GetCreateCommand());
}

/// <summary>The full path of a database file, and its file name without the extension.</summary>
public readonly record struct SqliteDatabaseInfo(string dbPath, string dbName)
{
    /// <summary>
    /// The path "saves/world.db" gives the name "world".
    /// </summary>
    public static SqliteDatabaseInfo FromPath(string path) => new(path, Path.GetFileNameWithoutExtension(path));

    public static SqliteDatabaseInfo FromName(string name) => new(SqliteUtilities.GetPathToDatabaseFile(name), name);
}
