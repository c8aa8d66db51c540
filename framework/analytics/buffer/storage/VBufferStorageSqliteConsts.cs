/*
 * Holds the SQL and metadata keys for a SQLite file with one table of events and one of named
 * values. At each opening, the storage class runs both schema statements, checks the event table
 * and then compares revisions. Placeholder names must match the parameters that callers add.
 */
namespace Vrelworks.Framework.Services.Analytics.Events.Buffers.Storage;

public static class VBufferStorageSqliteConsts
{
    /// <summary>The schema version that this program creates.</summary>
    public const int Revision = 1;

    public const string MetaKeyIntRevision = "revision";
    public const string MetaKeyLongMigrationDatelineUtc = "migration_dateline_utc";
    public const string MetaKeyIntMigratedEventCount = "migrated_event_count";
    public const string MetaKeyBoolMigrationSuccess = "migration_success";

    public const string SchemaEvent =
        "CREATE TABLE IF NOT EXISTS vevent (vevent_id INTEGER PRIMARY KEY, data BLOB NOT NULL, in_progress INTEGER DEFAULT 0, dateline_utc INTEGER DEFAULT 0)";

    /// <summary>
    /// INSERT OR REPLACE depends on the UNIQUE name: without it, storing a value again would add a
    /// second row instead of replacing the first.
    /// </summary>
    public const string SchemaMeta = "CREATE TABLE IF NOT EXISTS meta (name TEXT NOT NULL UNIQUE, value BLOB NULL, dateline_utc INTEGER DEFAULT 0)";
    public const string QueryInsertEvent_CData_CDatelineUtc = "INSERT INTO vevent (data, dateline_utc) VALUES (@data, @dateline_utc)";

    public const string QueryInsertOrUpdateMeta_CName_CValue_CDatelineUtc =
        "INSERT OR REPLACE INTO meta (name, value, dateline_utc) VALUES (@name, @value, @dateline_utc)";

    public const string QuerySelectMeta_CName = "SELECT * FROM meta WHERE name = @name";
    public const string QueryCheckEvents = "PRAGMA quick_check(vevent)";
    public const string QuerySelectEvents = "SELECT vevent_id, data, dateline_utc FROM vevent ORDER BY vevent_id";
    public const string QuerySelectEvents_QLimit = "SELECT * FROM vevent WHERE vevent_id > @id ORDER BY vevent_id ASC LIMIT @limit";
    public const string QueryDeleteEvent_CId = "DELETE FROM vevent WHERE vevent_id = @id";
    public const string QueryBatchDeleteEvent_MId = "DELETE FROM vevent WHERE vevent_id IN (@id)";
    public const string QueryBatchUpdateEventInProgress_MId = "UPDATE vevent SET in_progress = 1 WHERE vevent_id IN (@id)";
}
