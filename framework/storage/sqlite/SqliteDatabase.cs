using System.Data;
using System.Text;
using Microsoft.Data.Sqlite;
using Nexo;
using SQLitePCL;

namespace Vrelworks.Framework.Services.SQLite;

/// <summary>A database file with the tables of a schema. For one thread at a time.</summary>
public sealed partial class SqliteDatabase : IDisposable
{
    private readonly string _connectionString;
    private readonly SqliteSchema _schema;
    private SqliteConnection? _connection;

    static SqliteDatabase() => ProcessState.OnReset(static () => EnableSchemaValidation = false);

    /// <summary>Opens the file, and creates what is missing of it and its tables.</summary>
    public SqliteDatabase(SqliteSchema schema)
    {
        _connectionString = SqliteUtilities.GetConnectionString(schema.info);
        _schema = new SqliteSchema(schema);
        OpenConnection();
        try
        {
            schema.GetCreateCommands().ForEach(command => Run(command, []));
        }
        catch
        {
            CloseConnectionImmediately();
            throw;
        }
    }

    /// <summary>Compares what is written with the schema before SQLite sees it.</summary>
    public static bool EnableSchemaValidation { get; set; }

    public SqliteConnection? Connection => _connection;

    public void OpenConnection()
    {
        CloseConnectionImmediately();

        // A pooled connection would go on holding the file, and one without a limit would wait half a minute for another's lock.
        _connection = new SqliteConnection(
            new SqliteConnectionStringBuilder { DataSource = _schema.info.dbPath, Pooling = false, DefaultTimeout = 1 }.ToString());
        LockedFile.RetryWhileLocked(() => SqliteUtilities.OpenForWriting(_connection));
        EngineConsole.Log("[SQLITE] opened connection to database: " + _connectionString);
    }

    public ConnectionState GetConnectionState() => _connection?.State ?? ConnectionState.Closed;

    public bool IsConnectionOpen() => GetConnectionState() != ConnectionState.Closed;

    /// <summary>Closes the connection unless it works at something.</summary>
    public bool TryCloseConnection()
    {
        var isFree = GetConnectionState() is ConnectionState.Open or ConnectionState.Broken;
        if (isFree)
        {
            CloseConnectionImmediately();
        }

        return isFree;
    }

    public void CloseConnectionImmediately()
    {
        _connection?.Dispose();
        _connection = null;
    }

    public void Dispose() => CloseConnectionImmediately();

    /// <summary>Runs a statement and returns its rows; none when the connection is closed.</summary>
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
            var row = new SqliteQueryResultRow();
            for (var i = 0; i < reader.FieldCount; i++)
            {
                var type = raw.sqlite3_column_decltype(reader.Handle, i).utf8_to_string() ?? "";
                row.fields[new SqliteField(reader.GetName(i), type, null)] = ReadCell(reader, i);
            }

            result.rows.Add(row);
        }

        return result;
    }

    public SqliteQueryResult? Query(ISqliteCommandBuilder builder) => Query(builder.GetCommandText());

    public SqliteQueryResult? QueryTable(ISqliteCommandBuilder builder) => Query(builder);

    /// <summary>The library would end a text at its first null character.</summary>
    private static object? ReadCell(SqliteDataReader reader, int column) => reader.GetValue(column) switch
    {
        DBNull => null,
        string => Encoding.UTF8.GetString(reader.GetFieldValue<byte[]>(column)),
        var value => value,
    };
}
