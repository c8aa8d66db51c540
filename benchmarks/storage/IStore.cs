using Microsoft.Data.Sqlite;
using Nexo;

namespace Benchmarks;

/// <summary>Stores texts by name in a folder. All texts are also in memory, so reading is fast.</summary>
internal interface IStore : IDisposable
{
    string Get(string key);

    /// <summary>Stores a text. Returns false if it cannot be written to disk.</summary>
    /// <param name="isLasting">
    /// Whether to wait until the disk has stored the text, so that it survives a power failure. Otherwise, it only survives a crash of the
    /// process.
    /// </param>
    bool Save(string key, string value, bool isLasting);
}

/// <summary>The store of the engine's preferences, which the game uses.</summary>
internal sealed class OwnStore : IStore
{
    public OwnStore(string folder) => Preferences.Open(folder);

    public string Get(string key) => Preferences.GetText(key);

    public bool Save(string key, string value, bool isLasting)
    {
        Preferences.SetText(key, value);
        return isLasting ? Preferences.Save() : Preferences.SaveSoon();
    }

    public void Dispose() => Preferences.Close();
}

/// <summary>A table in an SQLite database with a write-ahead log, which is SQLite's fastest mode.</summary>
internal sealed class SqliteStore : IStore
{
    private readonly Dictionary<string, string> _entries = new(StringComparer.Ordinal);
    private readonly SqliteConnection _connection;
    private readonly SqliteCommand _write;

    public SqliteStore(string folder)
    {
        _connection = new SqliteConnection($"Data Source={Path.Combine(folder, "store.db")};Pooling=False;Default Timeout=1");
        _write = new SqliteCommand("insert or replace into entries values ($key, $value)", _connection);
        _write.Parameters.Add("$key", SqliteType.Text);
        _write.Parameters.Add("$value", SqliteType.Text);
        try
        {
            Read();
        }
        catch
        {
            Dispose();
            throw;
        }
    }

    public string Get(string key) => _entries.GetValueOrDefault(key, "");

    public bool Save(string key, string value, bool isLasting)
    {
        _entries[key] = value;
        _write.Parameters[0].Value = key;
        _write.Parameters[1].Value = value;
        try
        {
            Execute(isLasting ? "pragma synchronous = full" : "pragma synchronous = normal");
            _write.ExecuteNonQuery();
            return true;
        }
        catch (SqliteException)
        {
            return false;
        }
    }

    public void Dispose()
    {
        _write.Dispose();
        _connection.Dispose();
    }

    private void Read()
    {
        _connection.Open();
        Execute("pragma journal_mode = wal; create table if not exists entries (key text primary key, value text not null) without rowid");
        using var all = new SqliteCommand("select key, value from entries", _connection);
        using var rows = all.ExecuteReader();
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
