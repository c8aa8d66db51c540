using Microsoft.Data.Sqlite;

namespace Vrelworks.Framework.Services.Analytics.Events.Buffers.Storage;

/// <summary>Inserts rows one at a time with the same prepared statement.</summary>
public abstract class BatchInsert : BatchSqlProcessor, IBatchInsert
{
    protected BatchInsert(VBufferStorageSqlite bufferStorage, string sql)
        : base(bufferStorage, sql) => Command = bufferStorage.BuildQuery(sql, null);

    /// <summary>Whether the values of a new row have been set but not inserted yet.</summary>
    protected bool HasNewRow { get; set; }

    /// <summary>
    /// Inserts the row whose values have been set, and returns the number of inserted rows. Returns -1 if no new values were set or the row
    /// could not be inserted.
    /// </summary>
    public override int Execute()
    {
        if (Command == null || !HasNewRow)
        {
            return -1;
        }

        HasNewRow = false;
        try
        {
            Command.Transaction = BufferStorage.Transaction;
            var changedRowCount = Command.ExecuteNonQuery();
            TotalAffected += Math.Max(0, changedRowCount);
            return changedRowCount;
        }
        catch (SqliteException)
        {
            // The caller decides whether to log the failure and try again.
            return -1;
        }
    }
}

public sealed class BatchInsertEvent(VBufferStorageSqlite bufferStorage)
    : BatchInsert(bufferStorage, VBufferStorageSqliteConsts.QueryInsertEvent_CData_CDatelineUtc), IBatchInsertEvent
{
    private SqliteParameter? _dataParameter;
    private SqliteParameter? _datelineParameter;

    public void SetEvent(Event ev, long dateTimeUtc) => SetEvent(BufferStorage.SerializeEvent(ev), dateTimeUtc);

    /// <summary>Sets the event that is inserted next. Does nothing if the event is null.</summary>
    /// <param name="dateTimeUtc">When the event is stored, in seconds since 1970.</param>
    public void SetEvent(string? serializedAndEncryptedEvent, long dateTimeUtc)
    {
        if (serializedAndEncryptedEvent == null || Command == null)
        {
            return;
        }

        _dataParameter ??= Command.Parameters.Add("@data", SqliteType.Text);
        _datelineParameter ??= Command.Parameters.Add("@dateline_utc", SqliteType.Integer);
        _dataParameter.Value = serializedAndEncryptedEvent;
        _datelineParameter.Value = dateTimeUtc;
        HasNewRow = true;
    }
}

public static class BatchEventFactory
{
    public static BatchInsertEvent CreateBatchInsertEvent(VBufferStorageSqlite storage) => new(storage);

    /// <summary>Creates a statement that runs for a list of event IDs.</summary>
    /// <param name="sql">An SQL statement that contains the event IDs as "@id".</param>
    public static BatchQueryEvent CreateBatchQueryEvent(VBufferStorageSqlite storage, string sql) => new(storage, sql);
}
