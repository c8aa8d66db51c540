using Microsoft.Data.Sqlite;
using Nexo;

namespace Benchmarks;

/// <summary>Stores strings by name in a folder. All strings are also kept in memory, so reading is fast.</summary>
internal interface ITextStore : IDisposable
{
    string Get(string key);

    /// <summary>Stores a string under a key. Returns false if it cannot be written to disk.</summary>
    /// <param name="waitForDisk">
    /// Whether to wait until the disk has stored the string, so that it survives a power failure. Otherwise, it only survives a crash of
    /// the process.
    /// </param>
    bool Save(string key, string value, bool waitForDisk);
}

/// <summary>Stores strings in the engine's preferences, as the game does.</summary>
internal sealed class PreferencesStore : ITextStore
{
    public PreferencesStore(string folder) => Preferences.Open(folder);

    public string Get(string key) => Preferences.GetText(key);

    public bool Save(string key, string value, bool waitForDisk)
    {
        Preferences.SetText(key, value);
        return waitForDisk ? Preferences.Save() : Preferences.SaveSoon();
    }

    public void Dispose() => Preferences.Close();
}

/// <summary>Stores strings in a table of an SQLite database. A write-ahead log makes saving faster.</summary>
internal sealed class SqliteStore : ITextStore
{
    private readonly Dictionary<string, string> _entries = new(StringComparer.Ordinal);
    private readonly SqliteConnection _connection;
    private readonly SqliteCommand _insertCommand;

    public SqliteStore(string folder)
    {
        _connection = new SqliteConnection($"Data Source={Path.Combine(folder, "store.db")};Pooling=False;Default Timeout=1");
        _insertCommand = new SqliteCommand("insert or replace into entries values ($key, $value)", _connection);
        _insertCommand.Parameters.Add("$key", SqliteType.Text);
        _insertCommand.Parameters.Add("$value", SqliteType.Text);
        try
        {
            Load();
        }
        catch
        {
            Dispose();
            throw;
        }
    }

    public string Get(string key) => _entries.GetValueOrDefault(key, "");

    public bool Save(string key, string value, bool waitForDisk)
    {
        _entries[key] = value;
        _insertCommand.Parameters[0].Value = key;
        _insertCommand.Parameters[1].Value = value;
        try
        {
            Execute(waitForDisk ? "pragma synchronous = full" : "pragma synchronous = normal");
            _insertCommand.ExecuteNonQuery();
            return true;
        }
        catch (SqliteException)
        {
            return false;
        }
    }

    public void Dispose()
    {
        _insertCommand.Dispose();
        _connection.Dispose();
    }

    private void Load()
    {
        _connection.Open();
        Execute("pragma journal_mode = wal; create table if not exists entries (key text primary key, value text not null) without rowid");
        using var selectCommand = new SqliteCommand("select key, value from entries", _connection);
        using var rows = selectCommand.ExecuteReader();
        while (rows.Read())
        {
            _entries[rows.GetString(0)] = rows.GetString(1);
        }
    }

    private void Execute(string statement)
    {
        using var command = new SqliteCommand(statement, _connection);
        command.ExecuteNonQuery();
    }
}
