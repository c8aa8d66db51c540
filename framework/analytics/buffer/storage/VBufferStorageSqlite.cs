using System.Data;
using Microsoft.Data.Sqlite;
using Nexo;
using Vrelworks.Framework.Core.Crypto;
using Vrelworks.Framework.Logging;
using Vrelworks.Framework.Services.SQLite;
using Consts = Vrelworks.Framework.Services.Analytics.Events.Buffers.Storage.VBufferStorageSqliteConsts;
using Disk = System.IO.File;

namespace Vrelworks.Framework.Services.Analytics.Events.Buffers.Storage;

/// <summary>Stores the events that the analytics server has not accepted yet. Must be used by one thread at a time.</summary>
/// <remarks>Failures are logged and reported by the return value, never thrown.</remarks>
public sealed partial class VBufferStorageSqlite : IDisposable
{
    private const int NotADatabaseErrorCode = 26;
    private const int CorruptDatabaseErrorCode = 11;
    private readonly string _bufferFilePath;
    private readonly RijndaelConverter _cryptoProvider;
    private readonly Logger _logger = Logger.Factory.Create<VBufferStorageSqlite>();
    private SqliteConnection _sqliteConnection;
    private SqliteTransaction? _sqliteTransaction;

    public VBufferStorageSqlite(string bufferFilePath, string key, byte[] iv)
    {
        _bufferFilePath = bufferFilePath;
        _cryptoProvider = new RijndaelConverter(key, iv);
        _sqliteConnection = CreateConnection();
        Meta = new VBufferMeta(this);
    }

    public VBufferMeta Meta { get; }

    /// <summary>The open transaction, or null.</summary>
    internal SqliteTransaction? Transaction => _sqliteTransaction;

    public bool IsReady() => _sqliteConnection.State is ConnectionState.Open or ConnectionState.Executing or ConnectionState.Fetching;

    public bool IsConnecting() => _sqliteConnection.State == ConnectionState.Connecting;

    public string GetStateString() => _sqliteConnection.State.ToString();

    /// <summary>Opens the database, and returns whether it is open. A damaged database is renamed and replaced by a new one.</summary>
    public bool Initialize()
    {
        if (IsReady())
        {
            return true;
        }

        if (IsConnecting())
        {
            return false;
        }

        try
        {
            Open();
            return true;
        }
        catch (SqliteException e) when (e.SqliteErrorCode is NotADatabaseErrorCode or CorruptDatabaseErrorCode)
        {
            return ReplaceDamagedDatabase(e);
        }
        catch (Exception e)
        {
            return HandleOpenFailure(e);
        }
    }

    public void CreateSchemaIfNotExists()
    {
        if (IsReady())
        {
            ExecuteSql(Consts.SchemaEvent);
            ExecuteSql(Consts.SchemaMeta);
        }
    }

    /// <summary>
    /// Updates the schema version that is stored in the database. The tables need no conversion, because they are the same in all versions.
    /// </summary>
    public void UpgradeDatabase()
    {
        const int CurrentRevision = Consts.Revision;
        var storedRevision = Meta.GetRevision();
        if (storedRevision == CurrentRevision)
        {
            _logger.Debug("Sqlite Buffer is up to date.");
            return;
        }

        if (storedRevision > CurrentRevision)
        {
            _logger.Error("Sqlite Buffer version higher than the code version. Database={0}, Code={1}", storedRevision, CurrentRevision);
            return;
        }

        if (storedRevision == 0)
        {
            Meta.SetRevision(CurrentRevision);
            _logger.Debug("Possibly a new install. Sqlite Buffer schema should be up to date.");
            return;
        }

        // Each step stores its version, so that an interrupted upgrade continues from there.
        for (var revision = storedRevision; revision <= CurrentRevision; revision++)
        {
            _logger.Debug("Upgrading database from to: {0}, target={1}", revision, CurrentRevision);
            Meta.SetRevision(revision);
        }

        _logger.Debug("Upgrade database has completed to={0}", CurrentRevision);
    }

    /// <summary>Begins a transaction, unless one is already open. Failures are only logged.</summary>
    public void BeginTransaction()
    {
        if (!IsReady())
        {
            _logger.Error("Database is not ready to begin for a transaction.");
            return;
        }

        try
        {
            _sqliteTransaction ??= _sqliteConnection.BeginTransaction();
        }
        catch (Exception e)
        {
            _logger.Error("Transaction starting has been failed with an exception: " + e.Message);
        }
    }

    /// <returns>Whether a transaction was open and its changes are now on disk.</returns>
    public bool CommitTransaction()
    {
        if (!IsReady())
        {
            _logger.Error("Database is not ready to commit for a transaction.");
            return false;
        }

        try
        {
            _sqliteTransaction?.Commit();
            return _sqliteTransaction != null;
        }
        catch (Exception e)
        {
            _logger.Error("Transaction committing has been failed with an exception: " + e.Message);
            return false;
        }
        finally
        {
            CloseTransaction();
        }
    }

    /// <summary>Discards the changes of the open transaction, if there is one.</summary>
    public void RollbackTransaction()
    {
        if (!IsReady())
        {
            _logger.Error("Database is not ready to rollback for a transaction.");
            return;
        }

        CloseTransaction();
    }

    public void Dispose()
    {
        try
        {
            CloseTransaction();
            _sqliteConnection.Dispose();
        }
        catch (Exception e)
        {
            _logger.Error("Database connection closing has been failed with an exception: " + e.Message);
        }

        _cryptoProvider.Dispose();
    }

    /// <summary>Deletes a database that is not open, with its journal files.</summary>
    internal static void Delete(string bufferFilePath)
    {
        foreach (var fileSuffix in (string[])["", "-journal", "-wal", "-shm"])
        {
            LockedFile.RetryWhileLocked(() => Disk.Delete(bufferFilePath + fileSuffix));
        }
    }

    internal SqliteCommand? BuildQuery(string sql, Action<SqliteParameterCollection>? addParameters)
    {
        try
        {
            var command = _sqliteConnection.CreateCommand();
            command.CommandText = sql;
            command.Transaction = _sqliteTransaction;
            addParameters?.Invoke(command.Parameters);
            return command;
        }
        catch (Exception e)
        {
            _logger.Error($"Sqlite query building has failed with an exception: {e.Message}, SQL: '{sql}'");
            return null;
        }
    }

    /// <summary>Runs a statement and returns the number of changed rows, or 0 if it fails.</summary>
    internal int QueryWrite(string sql, Action<SqliteParameterCollection>? addParameters)
    {
        using var command = BuildQuery(sql, addParameters);
        try
        {
            return command?.ExecuteNonQuery() ?? 0;
        }
        catch (Exception e)
        {
            _logger.Error($"Sqlite query writing has failed with an exception: {e.Message}, SQL: '{sql}'");
            return 0;
        }
    }

    /// <summary>Runs a query and calls <paramref name="onRow"/> for each row. Errors are only logged.</summary>
    internal void QueryRead(string sql, Action<SqliteParameterCollection>? addParameters, Action<SqliteDataReader> onRow)
    {
        using var command = BuildQuery(sql, addParameters);
        try
        {
            using var reader = command?.ExecuteReader();
            while (reader?.Read() == true)
            {
                onRow(reader);
            }
        }
        catch (Exception e)
        {
            _logger.Error($"Sqlite query reading has failed with an exception: {e.Message}, SQL: '{sql}'");
        }
    }

    private SqliteConnection CreateConnection() => new(new SqliteConnectionStringBuilder
    {
        DataSource = _bufferFilePath,
        Pooling = false,
        DefaultTimeout = 1,
    }.ToString());

    private void Open()
    {
        SqliteUtilities.OpenForWriting(_sqliteConnection);
        CreateSchemaIfNotExists();
        VerifyEventTable();
        UpgradeDatabase();
    }

    /// <summary>
    /// Throws if the table of events is damaged. Undetected damage would later prevent all events from being read or written.
    /// </summary>
    private void VerifyEventTable()
    {
        using var command = _sqliteConnection.CreateCommand();
        command.CommandText = Consts.QueryCheckEvents;
        var result = command.ExecuteScalar();
        if (result is not "ok")
        {
            throw new SqliteException($"{result}", CorruptDatabaseErrorCode);
        }
    }

    private void ExecuteSql(string sql)
    {
        using var command = _sqliteConnection.CreateCommand();
        command.CommandText = sql;
        command.ExecuteNonQuery();
    }

    private bool ReplaceDamagedDatabase(Exception error)
    {
        var damagedFilePath = $"{_bufferFilePath}.damaged";
        _logger.Error("The event database is damaged. Moving it to '{0}' and creating a new one: {1}", damagedFilePath, error.Message);
        try
        {
            var events = ReadUndamagedEvents();
            _sqliteConnection.Dispose();
            Disk.Move(_bufferFilePath, damagedFilePath, overwrite: true);

            // Deletes the journal files of the damaged database, which must not be applied to the new one.
            Delete(_bufferFilePath);

            _sqliteConnection = CreateConnection();
            Open();
            InsertEvents(events);
            return true;
        }
        catch (Exception e)
        {
            return HandleOpenFailure(e);
        }
    }

    private bool HandleOpenFailure(Exception e)
    {
        _logger.Error("Sqlite connection has been failed with an exception: " + e.Message, e);
        _sqliteConnection.Close();
        return false;
    }

    /// <summary>Closes the transaction and rolls back uncommitted changes.</summary>
    private void CloseTransaction()
    {
        try
        {
            _sqliteTransaction?.Dispose();
        }
        catch (SqliteException)
        {
            // A failed commit may have closed the transaction already.
        }

        _sqliteTransaction = null;
    }
}
