using Nexo;
using Nexo.Tests;
using Quenza.Core.Util;
using Quenza.Qdk.Durezazi.Duvaz;
using Xunit;

namespace Publisher.Tests.Tracking.Storage;

public class FileTrackStorageTests : TrackStorageTestBase
{
    [Fact]
    public void OldFormatsAreReadAndInvalidLinesAreSkipped()
    {
        WriteFile("TrackCallsOld.txt", "\"counter\":\"old\",count", """{"trackCall":"\"counter\":\"v1\""},count|v1""");
        WriteFile(
            "TrackCalls0.txt",
            "\u0001,|v2",
            """{"eventName":"torn","eventVersion":"1","trackEvent":"\"a\":{"},|v2""",
            """{"eventNamespace":null,"eventName":"good","eventVersion":"1","trackEvent":"","bUuid":"u","bIndex":"7"},|v2""",
            """{"eventNamespace":null,"eventName":"twice","eventVersion":"1","trackEvent":"","bUuid":"u","bIndex":8},|v2""",
            """{"eventName":"cut of""");
        WriteFile(
            "TrackCalls1.txt",
            """{"eventNamespace":null,"eventName":"twice","eventVersion":"1","trackEvent":"","bUuid":"u","bIndex":8},|v2""",
            """{"eventName":"later release"},|v3""");
        WriteFile("other.txt", "\"counter\":\"other\",count");

        var (_, loaded) = StartStorage();
        Assert.Equal(["count", "count", "good", "twice"], loaded.Select(e => e.EventName));

        // Events without a batch ID and index received them on loading, and must keep them.
        var (_, reloaded) = StartStorage();
        Assert.Equal(loaded.Select(e => (e.BatchUuid, e.BatchIndex)).Order(), reloaded.Select(e => (e.BatchUuid, e.BatchIndex)).Order());
        Assert.Equal(4, reloaded.DistinctBy(e => (e.BatchUuid, e.BatchIndex)).Count());
    }

    [Fact]
    public void ANewInstallationHasAnEmptyFileUntilItEnds()
    {
        var (storage, loaded) = StartStorage();
        Assert.Empty(loaded);
        Assert.Equal(0, new FileInfo(Path.Combine(FilesFolder, "TrackCalls0.txt")).Length);
        storage.Dispose();
        Assert.False(Directory.Exists(FilesFolder));
    }

    [Fact]
    public void AFolderThatCannotBeCreatedIsLoggedOnce()
    {
        File.WriteAllText(FilesFolder, "in the way");
        var (storage, _) = StartStorage();
        Assert.StartsWith("Error while opening stream for new batch: 0", Assert.Single(TakeLoggedMessages()));
        StoreNewEvents(storage, 1);
        Assert.Empty(TakeLoggedMessages());
    }

    [Fact]
    public void ManyEventsAreLoadedOverSeveralFrames()
    {
        var (storage, _) = StartStorage();
        StoreNewEvents(storage, 12_000);
        storage.Dispose();
        Settings.MaxQueuedJobs = 10_000;

        (storage, var loaded) = StartStorage();
        Assert.Equal(Enumerable.Range(0, 12_000), loaded.Select(e => e.BatchIndex));
        storage.Dispose();
        Assert.Equal(12_000, ReadFiles().Length);
    }

    [Fact]
    public void RemovedEventsLeaveNoLinesOrFiles()
    {
        var (storage, _) = StartStorage();
        var stored = StoreNewEvents(storage, 2_500);
        storage.Remove(stored[..1_200]);
        storage.Dispose();
        Assert.Equal(1_300, ReadFiles().Length);

        (storage, _) = StartStorage();
        storage.Remove(stored[1_200..]);
        storage.Dispose();
        Assert.False(Directory.Exists(FilesFolder));
    }

    [Fact]
    public void OldEventsAreMovedOnceToASeparateFile()
    {
        var (storage, _) = StartStorage();
        var stored = StoreNewEvents(storage, 1_500);
        storage.Remove(stored[..600]);
        RunPendingWork();
        StoreNewEvents(storage, 10);
        var files = Directory.GetFiles(FilesFolder);

        storage.Remove(stored[600..1_000]);
        RunPendingWork();
        Assert.Subset(files.ToHashSet(), Directory.GetFiles(FilesFolder).ToHashSet());
        storage.Dispose();
        Assert.Equal(1_510 - 1_000, ReadFiles().Length);
    }

    [Fact]
    public void DisposingWritesAllStoredEvents()
    {
        var (storage, _) = StartStorage();
        for (var i = 0; i < 1_000; i++)
        {
            var last = new TrackEvent("last", "", "{}", highPriority: false);
            last.BatchUuidAndIndex("uuid", i);
            storage.Store(last);
        }

        storage.Dispose();
        Assert.Equal(1_000, ReadFiles().Length);
    }

    [Fact]
    public void DisposingBeforeEventsAreLoadedKeepsThem()
    {
        var (firstStorage, _) = StartStorage();
        StoreNewEvents(firstStorage, 5);
        var main = new ManualThreadDispatcher(invokeOnThisThread: false);
        var storage = new FileTrackStorage(main, new JsonTrackCallFactory(), Folder, Settings);
        var raisedEvents = 0;
        storage.OnTrackEventsLoaded += (_, _) => raisedEvents++;
        storage.Init();
        storage.Dispose();
        main.ProcessQueue();

        // The events are still raised, because the owner must report those that it can no longer accept.
        Assert.Equal(5, raisedEvents);
        Assert.Equal(5, ReadFiles().Length);
    }

    /// <summary>
    /// A file holds 1,000 events. Removing one of them moves the others to a new file, which must also survive the power failure.
    /// </summary>
    [Theory]
    [InlineData(0)]
    [InlineData(1)]
    public void EventsOfABatchSurviveAPowerFailure(int removedEvents)
    {
        var disk = new VolatileDisk();
        FileSystem = disk;
        var (storage, _) = StartStorage();
        var stored = StoreNewEvents(storage, 1_200);
        storage.BeginBatch();
        storage.Remove(stored[..removedEvents]);
        RunPendingWork();
        disk.CutPower();
        (storage, var loaded) = StartStorage();
        Assert.Equal(1_200 - removedEvents, loaded.Count);

        // The service stores loaded events again when it accepts them.
        loaded.ForEach(storage.Store);
        RunPendingWork();
        disk.CutPower();
        Assert.Equal(1_200 - removedEvents, StartStorage().Loaded.Count);
    }

    /// <summary>Simulates the state after hours in which the servers have rejected every batch.</summary>
    [Fact]
    public void ManySmallFilesAreRemovedWithASingleFlush()
    {
        var disk = new VolatileDisk();
        FileSystem = disk;
        var (storage, _) = StartStorage();
        var stored = new List<TrackEvent>();
        for (var i = 0; i < 30; i++)
        {
            stored.AddRange(StoreNewEvents(storage, 1));
            storage.BeginBatch();
        }

        RunPendingWork();
        Assert.Equal(31, Directory.GetFiles(FilesFolder).Length);
        var initialFlushCount = disk.FlushCount;
        storage.Remove(stored);
        RunPendingWork();
        Assert.Single(Directory.GetFiles(FilesFolder));
        Assert.Equal(1, disk.FlushCount - initialFlushCount);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void FilesLockedByAnotherProgramLoseNoEvents(bool isPermanent)
    {
        var (storage, _) = StartStorage();
        StoreNewEvents(storage, 5);
        storage.Dispose();
        var file = Assert.Single(Directory.GetFiles(FilesFolder));
        var otherProgram = LockFile(file);
        LockedFile.Wait = _ => otherProgram.Dispose();
        (storage, var loaded) = StartStorage();
        Assert.Equal(5, loaded.Count);

        StoreNewEvents(storage, 1);
        using (otherProgram = LockFile(file))
        {
            LockedFile.Wait = isPermanent ? static _ => { } : _ => otherProgram.Dispose();
            storage.Remove([(TrackEvent)loaded[0]]);
            RunPendingWork();
        }

        // Events that could not be removed from the file are loaded again. The servers recognise and ignore them.
        StoreNewEvents(storage, 1);
        Assert.Equal(isPermanent ? 7 : 6, StartStorage().Loaded.Count);
    }

    [Fact]
    public void AFullDiskKeepsItsEventsAndAcceptsMoreWhenThereIsSpace()
    {
        using var disk = new SmallDisk();
        Folder = disk.Folder;
        var (storage, _) = StartStorage();
        var rejectedEvents = new List<string?>();
        storage.OnInsufficientJobStorage += (_, e) => rejectedEvents.Add(e.JobCall?.EventName);
        StoreNewEvents(storage, 20);
        disk.Fill();

        StoreNewEvents(storage, 100);
        var storedLines = ReadFiles();
        Assert.InRange(storedLines.Length, 20, 119);
        Assert.All(storedLines, line => Assert.EndsWith(",|v2", line));
        Assert.Equal([$"e{storedLines.Length}"], rejectedEvents);

        disk.FreeSpace();
        StoreNewEvents(storage, 1);
        Assert.Equal(storedLines.Length, ReadFiles().Length);
        storage.BeginBatch();
        StoreNewEvents(storage, 1);
        storage.Dispose();
        Assert.Equal(storedLines.Length + 1, ReadFiles().Length);
    }

    [Fact]
    public void EventsThatExceededTheLimitAreStoredAfterTheirBatchHasFailed()
    {
        var (storage, _) = StartStorage();
        var stored = StoreNewEvents(storage, 1);
        Settings.MaxStorageUsage = 1;
        stored = [.. stored, .. StoreNewEvents(storage, 3)];
        Assert.Equal(3, TakeLoggedMessages().Length);

        Settings.MaxStorageUsage = 0;
        storage.EndBatch(storage.BeginBatch(), [], stored);
        storage.Remove(stored[3..]);
        StoreNewEvents(storage, 1);
        Assert.Equal(["e0", "e1", "e2", "e4"], StartStorage().Loaded.Select(e => e.EventName));
    }

    private static FileStream LockFile(string file) => new(file, FileMode.Open, FileAccess.Read, FileShare.None);

    private void WriteFile(string name, params string[] lines)
    {
        Directory.CreateDirectory(FilesFolder);
        File.WriteAllText(Path.Combine(FilesFolder, name), string.Join('\n', lines));
    }
}
