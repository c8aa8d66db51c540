using Disk = System.IO.File;

namespace Vrelworks.Framework.Services.Analytics.Events.Buffers.Storage;

public enum VBufferSqliteMigrationState
{
    NotInitialized = 0,
    AlreadyMigrated = 1,
    Success = 2,
    Failure = 3,
}

/// <content>Migrates events that older versions stored in a file.</content>
public sealed partial class VBufferStorageSqlite
{
    private string? _legacyBufferFilePath;

    public VBufferSqliteMigrationState MigrationState { get; set; }

    public void SetLegacyBufferFilePath(string path) => _legacyBufferFilePath = path;

    /// <summary>
    /// Migrates the event file of an older version once per installation. A failed migration is retried at the next start.
    /// </summary>
    public void RunMigrationIfNecessary()
    {
        if (!IsReady())
        {
            _logger.Error("Cannot run migration because Sqlite is not ready.");
            return;
        }

        if (!Disk.Exists(_legacyBufferFilePath))
        {
            _logger.Debug("Legacy Buffer migration requested but the buffer file is not exists.");
            return;
        }

        var lastAttemptTimestamp = Meta.GetMigrationDatelineUtc();
        if (Meta.IsMigrationSuccess())
        {
            _logger.Debug("Migration was completed previously at the timestamp: " + lastAttemptTimestamp);
            MigrationState = VBufferSqliteMigrationState.AlreadyMigrated;
            return;
        }

        var hasFailedBefore = lastAttemptTimestamp > 0;
        if (hasFailedBefore)
        {
            _logger.Debug("Last migration attempt failed at timestamp: {0}. We are going to try again.", lastAttemptTimestamp);
        }

        _logger.Debug("Beginning for migration...");

        // An unreadable line may have stopped the previous attempt, so a new attempt skips such lines.
        using var migrator = new VBufferStorageMigrator(
            _legacyBufferFilePath!, this, VFileShrinkBehavior.After100LinesCaptured, skipUnreadableLines: hasFailedBefore);
        var isSuccess = migrator.TryMigrate(out var eventCount);
        if (isSuccess)
        {
            _logger.Debug("Migration completed with event count: {0}", eventCount);
        }
        else
        {
            _logger.Error("Migration has failed.");
        }

        Meta.SetMigrationSuccess(isSuccess);
        MigrationState = isSuccess ? VBufferSqliteMigrationState.Success : VBufferSqliteMigrationState.Failure;
        Meta.SetMigrationDatelineUtc(AnalyticsUtils.GetTime());
        Meta.SetMigratedEventCount(eventCount);
    }
}
