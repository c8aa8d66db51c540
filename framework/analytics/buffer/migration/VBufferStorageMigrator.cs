using System.Diagnostics;
using Vrelworks.Framework.Logging;

namespace Vrelworks.Framework.Services.Analytics.Events.Buffers.Storage;

public enum VFileShrinkBehavior
{
    None = 0,
    AfterEachLineCaptured = 1,
    After100LinesCaptured = 2,
}

/// <summary>
/// Moves events from an older version's file into the database. A crash loses no events, but up to 100 events may be stored twice.
/// </summary>
/// <remarks>Starts with the last line. The file is truncated only after its events have been committed.</remarks>
public sealed class VBufferStorageMigrator : IDisposable
{
    private readonly Logger _logger = Logger.Factory.Create<VBufferStorageMigrator>();
    private readonly VBufferStorageSqlite _bufferStorage;
    private readonly VFileMigrationUtils _fileMigrationUtils;
    private readonly VFileShrinkBehavior _fileShrinkBehavior;
    private readonly bool _skipsUnreadableLines;

    /// <summary>
    /// The position of the first migrated line in the file, or -1 if no line has been migrated. The migration runs backwards, so all lines
    /// after this position have been migrated too.
    /// </summary>
    private long _migratedFromPosition = -1;

    /// <param name="fileName">The file of the older version.</param>
    /// <param name="bufferStorage">The database that receives the events.</param>
    /// <param name="fileShrinkBehavior">How often the file is truncated during the migration.</param>
    /// <param name="skipUnreadableLines">Whether to skip unreadable lines. Otherwise, an unreadable line ends the migration.</param>
    public VBufferStorageMigrator(
        string fileName, VBufferStorageSqlite bufferStorage, VFileShrinkBehavior fileShrinkBehavior, bool skipUnreadableLines = false)
    {
        _fileMigrationUtils = new VFileMigrationUtils(fileName);
        _bufferStorage = bufferStorage;
        _fileShrinkBehavior = fileShrinkBehavior;
        _skipsUnreadableLines = skipUnreadableLines;
        _logger.Debug("Legacy Buffer Shrink Behavior: {0}", fileShrinkBehavior);
    }

    public bool Exists => _fileMigrationUtils.Exists;

    private int CommitInterval => _fileShrinkBehavior switch
    {
        VFileShrinkBehavior.AfterEachLineCaptured => 1,
        VFileShrinkBehavior.After100LinesCaptured => 100,
        _ => int.MaxValue,
    };

    /// <summary>
    /// Moves all events from an older version's file into the database. Returns whether all lines were processed and committed, or false if
    /// there is no such file.
    /// </summary>
    /// <param name="eventCount">The number of moved events, even if the migration fails.</param>
    public bool TryMigrate(out int eventCount)
    {
        eventCount = 0;
        if (!Exists)
        {
            _logger.Debug("Legacy Buffer is not exists. Migration is not needed.");
            return false;
        }

        var stopwatch = Stopwatch.StartNew();
        using var insertCommand = _bufferStorage.PrepareEventBatchInsert();
        _bufferStorage.BeginTransaction();
        var hasReadAllLines = _fileMigrationUtils.ReadAllLinesReverseSync(line => MigrateLine(line, insertCommand));
        var isCommitted = _bufferStorage.CommitTransaction();
        eventCount = _fileMigrationUtils.TotalValidEventProcessed;
        if (isCommitted)
        {
            // The file is read from its end, so the lines before the current position have not been moved yet.
            ShrinkLegacyBuffer(hasReadAllLines ? 0 : _migratedFromPosition);
        }

        var isSuccess = hasReadAllLines && isCommitted;
        if (isSuccess)
        {
            _logger.Debug(
                "Migration completed and took: {0}s with total '{1}' lines and valid events: '{2}'.",
                stopwatch.Elapsed.TotalSeconds,
                _fileMigrationUtils.TotalLineProcessed,
                eventCount);
        }
        else
        {
            _logger.Error(
                "Migration has failed and took: {0}s after total '{1}' lines.",
                stopwatch.Elapsed.TotalSeconds,
                _fileMigrationUtils.TotalLineProcessed);
        }

        return isSuccess;
    }

    public void Dispose() => _fileMigrationUtils.Dispose();

    /// <summary>
    /// Moves the event in a line into the database. At regular intervals, commits the transaction and removes the moved lines from the end
    /// of the file.
    /// </summary>
    private VFileMigrationUtils.CaptureState MigrateLine(string line, BatchInsertEvent insertCommand)
    {
        var encryptedEvent = line.Trim();
        if (encryptedEvent.Length == 0)
        {
            return VFileMigrationUtils.CaptureState.Skip;
        }

        if (!_bufferStorage.TryDeserializeEvent(encryptedEvent, out var storedEvent))
        {
            return _skipsUnreadableLines ? VFileMigrationUtils.CaptureState.Skip : VFileMigrationUtils.CaptureState.Decline;
        }

        // Old versions also wrote lines that contain no event.
        if (storedEvent == null)
        {
            return VFileMigrationUtils.CaptureState.Skip;
        }

        insertCommand.SetEvent(encryptedEvent, AnalyticsUtils.GetTime());
        if (insertCommand.Execute() < 1)
        {
            return VFileMigrationUtils.CaptureState.Decline;
        }

        _migratedFromPosition = _fileMigrationUtils.Position;
        if (_fileMigrationUtils.TotalLineProcessed % CommitInterval == 0)
        {
            if (!_bufferStorage.CommitTransaction())
            {
                return VFileMigrationUtils.CaptureState.Decline;
            }

            ShrinkLegacyBuffer(_migratedFromPosition);
            _bufferStorage.BeginTransaction();
        }

        return VFileMigrationUtils.CaptureState.Accept;
    }

    private void ShrinkLegacyBuffer(long length)
    {
        if (length >= 0)
        {
            _fileMigrationUtils.Shrink(length);
        }
    }
}
