using Microsoft.Data.Sqlite;

namespace Vrelworks.Framework.Services.Analytics.Events.Buffers.Storage;

/// <summary>Runs one SQL statement for many rows.</summary>
public interface IBatchSqlProcessor
{
    long TotalAffected { get; }

    void BeginTransaction();

    void RollbackTransaction();

    void CommitTransaction();

    /// <summary>Runs the statement. Returns the number of changed rows, or -1 on failure.</summary>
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
    /// <summary>Runs the query and calls <paramref name="onRow"/> for each row.</summary>
    /// <returns>The number of changed rows, or -1 for a SELECT statement and on failure.</returns>
    int Execute(Action<SqliteDataReader> onRow);
}

public interface IBatchQueryEvent
{
    void AddId(long id);
}
