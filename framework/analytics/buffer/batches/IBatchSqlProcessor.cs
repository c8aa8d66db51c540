using Microsoft.Data.Sqlite;

namespace Vrelworks.Framework.Services.Analytics.Events.Buffers.Storage;

/// <summary>One statement for many rows.</summary>
public interface IBatchSqlProcessor
{
    long TotalAffected { get; }

    void BeginTransaction();

    void RollbackTransaction();

    void CommitTransaction();

    /// <returns>The changed rows; -1 when nothing could be done.</returns>
    int Execute();
}

public interface IBatchInsert : IBatchSqlProcessor;

public interface IBatchInsertEvent
{
    void SetEvent(Event ev, long dateTimeUtc);

    void SetEvent(string? serializedAndEncryptedEvent, long dateTimeUtc);
}

public interface IBatchQuery
{
    /// <summary>Calls back with each row.</summary>
    int Execute(Action<SqliteDataReader> onRow);
}

public interface IBatchQueryEvent
{
    void AddId(long id);
}
