using Nexo;

namespace Vrelworks.Framework.Services.SQLite;

/// <summary>The files of databases, which lie in the data folder under their names.</summary>
public static class SqliteUtilities
{
    public static string GetSqliteVersion() => SQLitePCL.raw.sqlite3_libversion().utf8_to_string();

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
}
