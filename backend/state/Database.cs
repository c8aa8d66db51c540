using System.Text.Json;
using Microsoft.Data.Sqlite;
using SQLitePCL;

namespace Backend;

/// <summary>Stores the records of all services in a SQLite database, which is opened on first use. Can be used from any thread.</summary>
/// <remarks>Only one thread at a time has access, so a long transaction blocks the others.</remarks>
internal sealed class Database(string? file) : IDisposable
{
    /// <summary>
    /// The value of SQLite's "user_version" while the file may contain remains of permanently deleted records. Otherwise, the value is 0.
    /// </summary>
    private const int NeedsCleanUpVersion = 1;

    private const string InitializationSql = """
        pragma journal_mode = wal;
        pragma secure_delete = on;
        begin immediate;
        create table if not exists records (
            number integer primary key, kind text not null, id text not null, owner text not null, value text not null, unique (kind, id));
        create index if not exists records_of_owner on records (owner) where owner <> '';
        commit;
        """;

    private const int ReadOnlyError = 8;
    private const int CorruptError = 11;
    private const int CannotOpenError = 14;
    private const int NotADatabaseError = 26;
    private static readonly TimeSpan RetryDelay = TimeSpan.FromMilliseconds(20);
    private static readonly TimeSpan CloseTimeout = TimeSpan.FromMilliseconds(200);

    private readonly Lock _lock = new();
    private readonly Dictionary<string, SqliteCommand> _commands = [];
    private SqliteConnection? _connection;
    private volatile bool _isClosed;
    private bool _isInTransaction;
    private bool? _isDurable;
    private bool _needsCleanUp;

    /// <summary>The remaining number of times to retry opening the file.</summary>
    private int _remainingRetries = 50;

    /// <summary>Runs a function in a transaction. If the function throws an exception, all its changes are rolled back.</summary>
    /// <param name="isDurable">Whether the changes must survive a power failure. The transaction then waits for the disk.</param>
    public T Transact<T>(Func<T> work, bool isDurable = true)
    {
        lock (_lock)
        {
            // Nested work is part of the outer transaction.
            if (_isInTransaction)
            {
                return work();
            }

            ObjectDisposedException.ThrowIf(_isClosed, this);
            SetDurability(isDurable);
            Execute("begin immediate");
            _isInTransaction = true;
            try
            {
                var result = work();
                Execute("commit");
                return result;
            }
            catch
            {
                Execute("rollback");
                throw;
            }
            finally
            {
                _isInTransaction = false;
                EraseDeletedRecords();
            }
        }
    }

    /// <summary>
    /// Counts the records by the given column, for example by their kind. Records in which the column is empty are not counted.
    /// </summary>
    public Dictionary<string, long> CountRecordsBy(string column) =>
        Query(
            $"select {column}, count(*) from records where {column} <> '' group by 1 order by 1",
            static row => (row.GetString(0), row.GetInt64(1))).ToDictionary();

    /// <summary>
    /// Deletes records permanently. The file is rewritten, so that neither the file nor its log contains the deleted data.
    /// </summary>
    public void DeletePermanently(string condition, params object[] parameters) => Transact(() =>
    {
        Execute($"pragma user_version = {NeedsCleanUpVersion}");
        _needsCleanUp = true;
        return Execute($"delete from records where {condition}", parameters);
    });

    /// <summary>Runs a statement with a value for each parameter, and returns the number of changed rows.</summary>
    public int Execute(string sql, params ReadOnlySpan<object> parameters)
    {
        lock (_lock)
        {
            return Prepare(sql, parameters).ExecuteNonQuery();
        }
    }

    public List<T> Query<T>(string sql, Func<SqliteDataReader, T> readRow, params ReadOnlySpan<object> parameters)
    {
        lock (_lock)
        {
            using var reader = Prepare(sql, parameters).ExecuteReader();
            var rows = new List<T>();
            while (reader.Read())
            {
                rows.Add(readRow(reader));
            }

            return rows;
        }
    }

    /// <summary>
    /// Replaces the file if an exception was caused by damage in it. The new file contains all records that are still readable.
    /// </summary>
    /// <remarks>
    /// SQLite notices most damage only when it reads the damaged part, not when it opens the file. It does not notice damage within the text
    /// of a record. The text is then usually not valid JSON.
    /// </remarks>
    public void ReplaceIfDamaged(Exception exception)
    {
        if (file == null || !(IsDamageError(exception) || exception is JsonException))
        {
            return;
        }

        lock (_lock)
        {
            try
            {
                // An earlier failure may already have led to the replacement of the file.
                if (!_isClosed && !IsIntact())
                {
                    ReplaceFile(file);
                }
            }
            catch (Exception e) when (e is IOException or UnauthorizedAccessException or SqliteException or ObjectDisposedException)
            {
                // Another program may be using the file, the disk may be full, or this program is closing. If the file is still damaged,
                // the next failed request tries again.
            }
        }
    }

    /// <summary>Closes the database. If another thread is still using it after a short wait, it is closed in the background.</summary>
    public void Dispose()
    {
        // Threads that are waiting to open the file give up.
        _isClosed = true;
        if (!TryClose(CloseTimeout))
        {
            _ = Task.Run(() => TryClose(Timeout.InfiniteTimeSpan));
        }
    }

    private bool TryClose(TimeSpan timeout)
    {
        if (!_lock.TryEnter(timeout))
        {
            return false;
        }

        try
        {
            CloseConnection();
            return true;
        }
        finally
        {
            _lock.Exit();
        }
    }

    private static bool IsDamageError(Exception exception) =>
        exception is SqliteException { SqliteErrorCode: CorruptError or NotADatabaseError };

    private void CloseConnection()
    {
        foreach (var command in _commands.Values)
        {
            command.Dispose();
        }

        _commands.Clear();
        _connection?.Dispose();
        _connection = null;
        _isDurable = null;
    }

    private bool IsIntact()
    {
        try
        {
            return Query("pragma integrity_check(1)", static row => row.GetString(0)) is ["ok"]
                && Query("select 1 from records where not json_valid(value) limit 1", static row => row.GetInt32(0)) is [];
        }
        catch (SqliteException e) when (IsDamageError(e))
        {
            return false;
        }
    }

    private void ReplaceFile(string damagedFile)
    {
        // The new file is completed first, and then replaces the damaged one in a single step. Otherwise, all records would be lost if the
        // program was closed in between or the new file could not be renamed.
        var newFile = $"{damagedFile}.new";
        File.Delete(newFile);
        using (var newDatabase = new Database(newFile))
        {
            var records = ReadUndamagedRecords();
            newDatabase.Transact(() => records.Sum(record =>
                newDatabase.Execute("insert or ignore into records values (?1, ?2, ?3, ?4, ?5)", record)));
        }

        // SQLite deletes the write-ahead log only after it has copied all records to the file itself. This fails if the disk is full.
        if (File.Exists($"{newFile}-wal"))
        {
            throw new IOException($"The new database file '{newFile}' is incomplete.");
        }

        CloseConnection();
        File.Copy(damagedFile, GetBackupPath(damagedFile), overwrite: true);
        DeleteLog(damagedFile);
        File.Move(newFile, damagedFile, overwrite: true);
    }

    /// <summary>Returns the rows of all records before the first and after the last damaged part of the file.</summary>
    private ICollection<object[]> ReadUndamagedRecords()
    {
        var records = new SortedDictionary<long, object[]>();
        foreach (var order in new[] { "asc", "desc" })
        {
            try
            {
                Query(
                    $"select number, kind, id, owner, value from records not indexed where json_valid(value) order by number {order}",
                    row =>
                    {
                        var values = new object[row.FieldCount];
                        row.GetValues(values);
                        records[row.GetInt64(0)] = values;
                        return values;
                    });
            }
            catch (SqliteException e) when (IsDamageError(e))
            {
                // The damaged part begins here.
            }
        }

        return records.Values;
    }

    /// <summary>Sets whether commits wait for the disk. Must be called before the transaction begins.</summary>
    private void SetDurability(bool isDurable)
    {
        if (_isDurable != isDurable)
        {
            _connection ??= Open();
            var mode = isDurable ? "full" : "normal";

            // SQLite applies this setting while it parses the statement, so the command cannot be cached.
            using var command = new SqliteCommand($"pragma synchronous = {mode}", _connection);
            command.ExecuteNonQuery();
            _isDurable = isDurable;
        }
    }

    /// <summary>
    /// Erases the remains of deleted records from the file, if there are any. If this fails or the program crashes, the next run tries
    /// again.
    /// </summary>
    private void EraseDeletedRecords()
    {
        if (!_needsCleanUp)
        {
            return;
        }

        // Records that were moved between pages have left copies, which only rewriting the file removes.
        _needsCleanUp = false;
        var isFileRewritten = TryExecute("vacuum");
        var isLogEmpty = TryExecute("pragma wal_checkpoint(truncate)");
        if (isFileRewritten && isLogEmpty)
        {
            // Marks the file as clean.
            TryExecute("pragma user_version = 0");
        }
    }

    /// <summary>
    /// Runs a statement and returns whether it has succeeded. Some statements report a failure by returning 1 instead of throwing an
    /// exception.
    /// </summary>
    private bool TryExecute(string sql)
    {
        try
        {
            return Query(sql, static row => row.GetInt32(0)) is [] or [0];
        }
        catch (SqliteException)
        {
            return false;
        }
    }

    private SqliteCommand Prepare(string sql, ReadOnlySpan<object> parameters)
    {
        if (!_commands.TryGetValue(sql, out var command))
        {
            _connection ??= Open();
            command = new SqliteCommand(sql, _connection);
            for (var i = 1; i <= parameters.Length; i++)
            {
                command.Parameters.Add(new SqliteParameter { ParameterName = $"?{i}" });
            }

            _commands[sql] = command;
        }

        for (var i = 0; i < parameters.Length; i++)
        {
            command.Parameters[i].Value = parameters[i];
        }

        return command;
    }

    /// <summary>
    /// Opens the database. Renames a damaged file and creates an empty database instead. If another program is using the file, retries for
    /// a limited time.
    /// </summary>
    /// <remarks>The limit applies to all calls together, so that a permanently locked file does not delay every request.</remarks>
    private SqliteConnection Open()
    {
        while (true)
        {
            ObjectDisposedException.ThrowIf(_isClosed, this);
            try
            {
                return Connect();
            }
            catch (SqliteException e) when (file != null && IsDamageError(e))
            {
                // For the player, an empty database is better than one that can never be opened.
                File.Move(file, GetBackupPath(file), overwrite: true);
                DeleteLog(file);
                return Connect();
            }
            catch (SqliteException e) when (_remainingRetries > 0 && e.SqliteErrorCode is ReadOnlyError or CannotOpenError)
            {
                Thread.Sleep(RetryDelay);
                _remainingRetries--;
            }
        }
    }

    private static string GetBackupPath(string damagedFile) => $"{damagedFile}.broken";

    /// <summary>Deletes the write-ahead log, which SQLite would otherwise apply to the next file with the same name.</summary>
    private static void DeleteLog(string file)
    {
        File.Delete($"{file}-wal");
        File.Delete($"{file}-shm");
    }

    private SqliteConnection Connect()
    {
        if (file != null && !File.Exists(file))
        {
            CreatePrivateFile(file);
        }

        // With the default timeout, this request and all that follow would wait 30 seconds for another program's lock.
        var settings = new SqliteConnectionStringBuilder { DataSource = file ?? ":memory:", Pooling = false, DefaultTimeout = 1 };
        var connection = new SqliteConnection(settings.ToString());
        try
        {
            connection.Open();

            // On Windows, SQLite silently opens the file as read-only while another program is reading it.
            if (raw.sqlite3_db_readonly(connection.Handle, "main") == 1)
            {
                throw new SqliteException("The file is read-only at the moment.", ReadOnlyError);
            }

            using var initialization = new SqliteCommand(InitializationSql, connection);
            initialization.ExecuteNonQuery();

            using var versionCommand = new SqliteCommand("pragma user_version", connection);
            _needsCleanUp = (long)versionCommand.ExecuteScalar()! == NeedsCleanUpVersion;
            return connection;
        }
        catch
        {
            connection.Dispose();
            throw;
        }
    }

    /// <summary>
    /// Creates the file so that only its owner can read it, because it contains credentials. SQLite gives its additional files the same
    /// permissions.
    /// </summary>
    private static void CreatePrivateFile(string file)
    {
        var options = new FileStreamOptions { Mode = FileMode.CreateNew, Access = FileAccess.Write };
        if (!OperatingSystem.IsWindows())
        {
            options.UnixCreateMode = UnixFileMode.UserRead | UnixFileMode.UserWrite;
        }

        new FileStream(file, options).Dispose();
    }
}
