using System.Data;
using System.Text;
using Microsoft.Data.Sqlite;
using Nexo;
using SQLitePCL;

namespace Vrelworks.Framework.Services.SQLite;

/// <summary>A SQLite database file with the tables of a schema. Must not be used by several threads at the same time.</summary>
public sealed partial class SqliteDatabase : IDisposable
{
    private readonly string _connectionString;
    private readonly SqliteSchema _schema;
    private SqliteConnection? _connection;

    static SqliteDatabase() => StaticState.OnReset(static () => EnableSchemaValidation = false);

    /// <summary>Opens the database. Creates the file and its tables if they do not exist.</summary>
    public SqliteDatabase(SqliteSchema schema)
    {
        _connectionString = SqliteUtilities.GetConnectionString(schema.info);
        _schema = new SqliteSchema(schema);
        OpenConnection();
        try
        {
            schema.GetCreateCommands().ForEach(command => RunCommand(command, []));
        }
        catch
        {
            CloseConnectionImmediately();
            throw;
        }
    }

    /// <summary>Whether rows are compared with the schema before they are written.</summary>
    public static bool EnableSchemaValidation { get; set; }

    public SqliteConnection? Connection => _connection;

    public void OpenConnection()
    {
        CloseConnectionImmediately();

        // Without pooling, closing the connection releases the file. The default timeout would wait 30 seconds for a lock of another
        // program.
        var connectionSettings = new SqliteConnectionStringBuilder { DataSource = _schema.info.dbPath, Pooling = false, DefaultTimeout = 1 };
        _connection = new SqliteConnection(connectionSettings.ToString());
        LockedFile.RetryWhileLocked(() => SqliteUtilities.OpenForWriting(_connection));
        EngineConsole.Log("[SQLITE] opened connection to database: " + _connectionString);
    }

    public ConnectionState GetConnectionState() => _connection?.State ?? ConnectionState.Closed;

    public bool IsConnectionOpen() => GetConnectionState() != ConnectionState.Closed;

    /// <summary>Closes the connection unless it is busy. Returns whether it was closed.</summary>
    public bool TryCloseConnection()
    {
        var isIdle = GetConnectionState() is ConnectionState.Open or ConnectionState.Broken;
        if (isIdle)
        {
            CloseConnectionImmediately();
        }

        return isIdle;
    }

    public void CloseConnectionImmediately()
    {
        _connection?.Dispose();
        _connection = null;
    }

    public void Dispose() => CloseConnectionImmediately();

    /// <summary>Runs a statement and returns its rows, or null if the connection is closed.</summary>
    public SqliteQueryResult? Query(string query)
    {
        if (!IsConnectionOpen())
        {
            return null;
        }

        using var command = _connection!.CreateCommand();
        command.CommandText = query;
        using var reader = command.ExecuteReader();
        var result = new SqliteQueryResult();
        while (reader.Read())
        {
            result.rows.Add(ReadRow(reader));
        }

        return result;
    }

    public SqliteQueryResult? Query(ISqliteCommandBuilder builder) => Query(builder.GetCommandText());

    public SqliteQueryResult? QueryTable(ISqliteCommandBuilder builder) => Query(builder);

    private static SqliteQueryResultRow ReadRow(SqliteDataReader reader)
    {
        var row = new SqliteQueryResultRow();
        for (var column = 0; column < reader.FieldCount; column++)
        {
            var type = raw.sqlite3_column_decltype(reader.Handle, column).utf8_to_string() ?? "";
            var field = new SqliteField(reader.GetName(column), type, value: null);
            row.fields[field] = ReadCell(reader, column);
        }

        return row;
    }

    /// <summary>
    /// Returns a cell value. Text is read as bytes, because the library would truncate it at the first null character.
    /// </summary>
    private static object? ReadCell(SqliteDataReader reader, int column) => reader.GetValue(column) switch
    {
        DBNull => null,
        string => Encoding.UTF8.GetString(reader.GetFieldValue<byte[]>(column)),
        var value => value,
    };
}
