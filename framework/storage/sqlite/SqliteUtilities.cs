using Microsoft.Data.Sqlite;
using Nexo;
using SQLitePCL;

namespace Vrelworks.Framework.Services.SQLite;

/// <summary>Finds and deletes database files, which are stored in the data folder under the names of their databases.</summary>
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

    /// <summary>Opens a connection that can write. Throws instead of opening a database that is read-only.</summary>
    /// <remarks>
    /// On Windows, SQLite silently opens a file as read-only while another program is reading it, and the connection stays read-only
    /// afterwards.
    /// </remarks>
    /// <exception cref="IOException">
    /// Another program is using the file. <see cref="LockedFile.IsInUse(Exception)"/> recognises this exception.
    /// </exception>
    internal static void OpenForWriting(SqliteConnection connection)
    {
        const int SqliteCannotOpenError = 14;
        const int SharingViolationResult = unchecked((int)0x80070020);
        try
        {
            connection.Open();
        }
        catch (SqliteException e) when (e.SqliteErrorCode == SqliteCannotOpenError && File.Exists(connection.DataSource))
        {
            // SQLite does not report the reason, so opening the file directly throws the exception of the operating system.
            new FileStream(connection.DataSource, FileMode.Open, FileAccess.ReadWrite, FileShare.ReadWrite | FileShare.Delete).Dispose();
            throw;
        }

        if (raw.sqlite3_db_readonly(connection.Handle, "main") == 1)
        {
            connection.Close();
            throw new IOException($"The database {connection.DataSource} is read-only at the moment.", SharingViolationResult);
        }
    }
}
