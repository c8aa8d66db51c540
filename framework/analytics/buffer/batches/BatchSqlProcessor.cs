using Microsoft.Data.Sqlite;
using Vrelworks.Framework.Logging;

namespace Vrelworks.Framework.Services.Analytics.Events.Buffers.Storage;

/// <inheritdoc cref="IBatchSqlProcessor"/>
public abstract class BatchSqlProcessor(VBufferStorageSqlite bufferStorage, string sql) : IBatchSqlProcessor, IDisposable
{
    public long TotalAffected { get; private protected set; }

    protected VBufferStorageSqlite BufferStorage => bufferStorage;

    protected string Sql => sql;

    protected SqliteCommand? Command { get; set; }

    protected Logger Logger { get; } = Logger.Factory.Create<BatchSqlProcessor>();

    public void BeginTransaction()
    {
        if (Command != null)
        {
            bufferStorage.BeginTransaction();
        }
    }

    public void RollbackTransaction()
    {
        if (Command != null)
        {
            bufferStorage.RollbackTransaction();
        }
    }

    public void CommitTransaction()
    {
        if (Command != null)
        {
            bufferStorage.CommitTransaction();
        }
    }

    public abstract int Execute();

    public void Dispose()
    {
        Command?.Dispose();
        Command = null;
        GC.SuppressFinalize(this);
    }
}
