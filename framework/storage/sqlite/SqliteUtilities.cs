using Microsoft.Data.Sqlite;
using Nexo;
using SQLitePCL;

namespace Vrelworks.Framework.Services.SQLite;

/// <summary>The files of databases, which lie in the data folder under their names.</summary>
public static class SqliteUtilities
{
    public static string GetSqliteVersion() => raw.sqlite3_libversion().utf8_to_string();

    public static string GetConnectionString(SqliteDatabaseInfo info) => "URI=file:" + info.dbPath;

    public static string GetPathToDatabaseFile(string dbName) => Path.Combine(Application.DataFolder, dbName + ".db");

    public static void DeleteDatabaseFile(string dbName) => DeleteDatabaseFile(SqliteDatabaseInfo.FromName(dbName));

    public static void DeleteDatabaseFile(SqliteDatabaseInfo info)
    {
        if (!File.Exists(info.dbPath))
        {
            EngineConsole.Log("[SQLITE] database file does not exist: " + info.dbPath);
            return;
        }

        File.Delete(info.dbPath);
        EngineConsole.LogWarning("[SQLITE] deleted database file: " + info.dbPath);
    }

    /// <summary>
    /// Opens a connection that can also write. What another program reads, SQLite opens for reading only on Windows, without a word, and goes on
    /// so when that program has long ended.
    /// </summary>
    /// <exception cref="IOException">Another program uses the file, as <see cref="LockedFile.IsInUse(Exception)"/> tells.</exception>
    internal static void OpenForWriting(SqliteConnection connection)
    {
        const int CannotOpen = 14;
        const int InUse = unchecked((int)0x80070020);
        try
        {
            connection.Open();
        }
        catch (SqliteException e) when (e.SqliteErrorCode == CannotOpen && File.Exists(connection.DataSource))
        {
            // SQLite does not say why, but the system does.
            new FileStream(connection.DataSource, FileMode.Open, FileAccess.ReadWrite, FileShare.ReadWrite | FileShare.Delete).Dispose();
            throw;
        }

        if (raw.sqlite3_db_readonly(connection.Handle, "main") == 1)
        {
            connection.Close();
            throw new IOException($"The database {connection.DataSource} can only be read at the moment.", InUse);
        }
    }
}
