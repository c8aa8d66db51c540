using Microsoft.Data.Sqlite;
using SQLitePCL;

namespace Backend;

/// <summary>
/// The memory of the world: one table in a SQLite database with a write-ahead log. The first use opens it. Threads take turns, and what
/// a thread does within <see cref="Transact"/> is kept as a whole or not at all.
/// </summary>
internal sealed class Database(string? file) : IDisposable
{
    private const string Start = """
        pragma journal_mode = wal;
        pragma secure_delete = on;
        begin immediate;
        create table if not exists records (
            number integer primary key, kind text not null, id text not null, owner text not null, value text not null, unique (kind, id));
        create index if not exists records_of_owner on records (owner) where owner <> '';
        commit;
        """;

    private const int ReadOnly = 8;
    private const int Corrupt = 11;
    private const int CannotOpen = 14;
    private const int NoDatabase = 26;
    private static readonly TimeSpan Rest = TimeSpan.FromMilliseconds(20);
    private static readonly TimeSpan LongestEnd = TimeSpan.FromMilliseconds(200);

    private readonly Lock _gate = new();
    private readonly Dictionary<string, SqliteCommand> _commands = [];
    private SqliteConnection? _connection;
    private volatile bool _isClosed;
    private bool _isBusy;
    private bool? _isLasting;
    private bool _hasForgotten;

    /// <summary>How often the file may still be waited for.</summary>
    private int _restsLeft = 50;

    /// <param name="isLasting">Whether it outlives a power cut once it is done, for which it waits for the disk.</param>
    public T Transact<T>(Func<T> work, bool isLasting = true)
    {
        lock (_gate)
        {
            if (_isBusy)
            {
                return work();
            }

            ObjectDisposedException.ThrowIf(_isClosed, this);
            WaitForDisk(isLasting);
            Execute("begin immediate");
            _isBusy = true;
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
                _isBusy = false;
                CleanUp();
            }
        }
    }

    /// <summary>How many records there are of each value of a column, without those that have none.</summary>
    public Dictionary<string, long> Count(string column) =>
        Query($"select {column}, count(*) from records where {column} <> '' group by 1 order by 1", static row => (row.GetString(0), row.GetInt64(1))).ToDictionary();

    /// <summary>Removes those records for good: the file is written anew, and their bytes leave it and its log.</summary>
    public void Forget(string which, params object[] values) => Transact(() =>
    {
        Execute("pragma user_version = 1");
        _hasForgotten = true;
        return Execute($"delete from records where {which}", values);
    });

    /// <summary>Runs a statement with a value for each "?" and tells how many rows it changed.</summary>
    public int Execute(string sql, params ReadOnlySpan<object> values)
    {
        lock (_gate)
        {
            return Prepare(sql, values).ExecuteNonQuery();
        }
    }

    public List<T> Query<T>(string sql, Func<SqliteDataReader, T> read, params ReadOnlySpan<object> values)
    {
        lock (_gate)
        {
            using var reader = Prepare(sql, values).ExecuteReader();
            var rows = new List<T>();
            while (reader.Read())
            {
                rows.Add(read(reader));
            }

            return rows;
        }
    }

    /// <summary>Waits a moment at most for who works with the file, since another program may hold him up. Then it is closed right after him.</summary>
    public void Dispose()
    {
        // Whoever waits for the file at this moment gives up.
        _isClosed = true;
        if (!TryClose(LongestEnd))
        {
            _ = Task.Run(() => TryClose(Timeout.InfiniteTimeSpan));
        }
    }

    private bool TryClose(TimeSpan patience)
    {
        if (!_gate.TryEnter(patience))
        {
            return false;
        }

        try
        {
            foreach (var command in _commands.Values)
            {
                command.Dispose();
            }

            _connection?.Dispose();
            return true;
        }
        finally
        {
            _gate.Exit();
        }
    }

    /// <summary>SQLite changes this between transactions only, and as soon as it reads the statement, which therefore is not kept.</summary>
    private void WaitForDisk(bool isLasting)
    {
        if (_isLasting != isLasting)
        {
            using var change = new SqliteCommand($"pragma synchronous = {(isLasting ? "full" : "normal")}", _connection ??= Open());
            change.ExecuteNonQuery();
            _isLasting = isLasting;
        }
    }

    /// <summary>Until it is done the file itself remembers that it has to be, for programs are killed, disks full, and files read by others.</summary>
    private void CleanUp()
    {
        if (!_hasForgotten)
        {
            return;
        }

        // What has moved from page to page has left copies, which only a file written anew does without.
        _hasForgotten = false;
        var isWrittenAnew = Try("vacuum");
        var isLogEmpty = Try("pragma wal_checkpoint(truncate)");
        if (isWrittenAnew && isLogEmpty)
        {
            Try("pragma user_version = 0");
        }
    }

    /// <summary>Whether a statement has worked. If it tells anything, then whether somebody was in its way.</summary>
    private bool Try(string sql)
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

    private SqliteCommand Prepare(string sql, ReadOnlySpan<object> values)
    {
        if (!_commands.TryGetValue(sql, out var command))
        {
            command = new SqliteCommand(sql, _connection ??= Open());
            for (var i = 1; i <= values.Length; i++)
            {
                command.Parameters.Add(new SqliteParameter { ParameterName = $"?{i}" });
            }

            _commands[sql] = command;
        }

        for (var i = 0; i < values.Length; i++)
        {
            command.Parameters[i].Value = values[i];
        }

        return command;
    }

    /// <summary>
    /// Waits a moment for a program that uses the file. Where it goes on doing so, each later request tries once, for all others wait behind it.
    /// </summary>
    private SqliteConnection Open()
    {
        for (; ; _restsLeft--)
        {
            ObjectDisposedException.ThrowIf(_isClosed, this);
            try
            {
                return Connect();
            }
            catch (SqliteException e) when (file != null && e.SqliteErrorCode is (Corrupt or NoDatabase))
            {
                // A world that begins anew serves the player better than one that never answers again.
                File.Move(file, $"{file}.broken", overwrite: true);
                File.Delete($"{file}-wal");
                File.Delete($"{file}-shm");
                return Connect();
            }
            catch (SqliteException e) when (_restsLeft > 0 && e.SqliteErrorCode is ReadOnly or CannotOpen)
            {
                Thread.Sleep(Rest);
            }
        }
    }

    private SqliteConnection Connect()
    {
        if (file != null && !File.Exists(file))
        {
            CreateForOwnerAlone(file);
        }

        // One without a limit would wait half a minute for another program's lock, and all requests behind it.
        var connection = new SqliteConnection(
            new SqliteConnectionStringBuilder { DataSource = file ?? ":memory:", Pooling = false, DefaultTimeout = 1 }.ToString());
        try
        {
            connection.Open();

            // What another program reads, SQLite opens for reading only on Windows, without a word.
            if (raw.sqlite3_db_readonly(connection.Handle, "main") == 1)
            {
                throw new SqliteException("The file can only be read at the moment.", ReadOnly);
            }

            using var start = new SqliteCommand(Start, connection);
            start.ExecuteNonQuery();
            using var mark = new SqliteCommand("pragma user_version", connection);
            _hasForgotten = (long)mark.ExecuteScalar()! != 0;
            return connection;
        }
        catch
        {
            connection.Dispose();
            throw;
        }
    }

    /// <summary>Only its owner may read the database, which holds credentials; what SQLite puts beside it gets the same rights.</summary>
    private static void CreateForOwnerAlone(string file)
    {
        var options = new FileStreamOptions { Mode = FileMode.CreateNew, Access = FileAccess.Write };
        if (!OperatingSystem.IsWindows())
        {
            options.UnixCreateMode = UnixFileMode.UserRead | UnixFileMode.UserWrite;
        }

        new FileStream(file, options).Dispose();
    }
}
