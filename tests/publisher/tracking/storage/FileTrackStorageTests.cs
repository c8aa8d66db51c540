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

        // Only the events "good" and "twice" are undamaged.
        WriteFile(
            "TrackCalls0.txt",
            "\u0001,|v2",
            """{"eventName":"torn","eventVersion":"1","trackEvent":"\"a\":{"},|v2""",
            """{"eventNamespace":null,"eventName":"good","eventVersion":"1","trackEvent":"","bUuid":"u","bIndex":"7"},|v2""",
            """{"eventNamespace":null,"eventName":"twice","eventVersion":"1","trackEvent":"","bUuid":"u","bIndex":8},|v2""",
            """{"eventName":"cut of""");

        // The event "twice" is also in the first file, but is loaded only once.
        WriteFile(
            "TrackCalls1.txt",
            """{"eventNamespace":null,"eventName":"twice","eventVersion":"1","trackEvent":"","bUuid":"u","bIndex":8},|v2""",
            """{"eventName":"later release"},|v3""");

        // Files with other names are ignored.
        WriteFile("other.txt", "\"counter\":\"other\",count");

        var (_, loadedEvents) = StartStorage();
        Assert.Equal(["count", "count", "good", "twice"], loadedEvents.Select(static loadedEvent => loadedEvent.EventName));
    }

    [Fact]
    public void EventsWithoutBatchIdsReceiveThemWhenTheyAreLoadedForTheFirstTime()
    {
        WriteFile("TrackCalls0.txt", "\"counter\":\"old\",count", """{"trackCall":"\"counter\":\"v1\""},count|v1""");

        var (_, loadedEvents) = StartStorage();
        var (_, reloadedEvents) = StartStorage();
        Assert.Equal(GetIds(loadedEvents), GetIds(reloadedEvents));
        Assert.Equal(2, GetIds(loadedEvents).Distinct().Count());

        static IEnumerable<(string? BatchId, int Index)> GetIds(List<TrackEventBase> events) =>
            events.Select(static trackEvent => (trackEvent.BatchUuid, trackEvent.BatchIndex)).Order();
    }

    [Fact]
    public void ANewStorageCreatesAnEmptyFileAndRemovesItAtTheEnd()
    {
        var (storage, loadedEvents) = StartStorage();
        Assert.Empty(loadedEvents);
        Assert.Equal(0, new FileInfo(Path.Combine(FilesFolder, "TrackCalls0.txt")).Length);
        storage.Dispose();
        Assert.False(Directory.Exists(FilesFolder));
    }

    [Fact]
    public void AFolderThatCannotBeCreatedIsLoggedOnce()
    {
        // A file with the same name prevents the storage from creating its folder.
        File.WriteAllText(FilesFolder, "");
        var (storage, _) = StartStorage();
        Assert.StartsWith("Error while opening stream for new batch: 0", Assert.Single(TakeLoggedMessages()));
        StoreNewEvents(storage, 1);
        Assert.Empty(TakeLoggedMessages());
    }

    [Fact]
    public void MoreEventsThanFitInTheQueueAreLoadedAndKept()
    {
        var (storage, _) = StartStorage();
        StoreNewEvents(storage, 12_000);
        storage.Dispose();
        Settings.MaxQueuedJobs = 10_000;

        (storage, var loadedEvents) = StartStorage();
        Assert.Equal(Enumerable.Range(0, 12_000), loadedEvents.Select(static loadedEvent => loadedEvent.BatchIndex));
        storage.Dispose();
        Assert.Equal(12_000, ReadStoredLines().Length);
    }

    [Fact]
    public void RemovedEventsLeaveNoLinesOrFiles()
    {
        var (storage, _) = StartStorage();
        var storedEvents = StoreNewEvents(storage, 2_500);
        storage.Remove(storedEvents[..1_200]);
        storage.Dispose();
        Assert.Equal(1_300, ReadStoredLines().Length);

        (storage, _) = StartStorage();
        storage.Remove(storedEvents[1_200..]);
        storage.Dispose();
        Assert.False(Directory.Exists(FilesFolder));
    }

    [Fact]
    public void OldEventsAreMovedOnceToASeparateFile()
    {
        // The first file contains 1,000 events. Removing 600 of them moves the other 400 to a file of their own.
        var (storage, _) = StartStorage();
        var storedEvents = StoreNewEvents(storage, 1_500);
        storage.Remove(storedEvents[..600]);
        RunPendingWork();
        StoreNewEvents(storage, 10);
        var filesAfterMove = Directory.GetFiles(FilesFolder);

        // When these 400 events are removed as well, their file is deleted, and no new file is needed.
        storage.Remove(storedEvents[600..1_000]);
        RunPendingWork();
        Assert.ProperSubset(filesAfterMove.ToHashSet(), Directory.GetFiles(FilesFolder).ToHashSet());
        storage.Dispose();
        Assert.Equal(1_510 - 1_000, ReadStoredLines().Length);
    }

    [Fact]
    public void DisposingWritesAllStoredEvents()
    {
        var (storage, _) = StartStorage();
        for (var i = 0; i < 1_000; i++)
        {
            var trackEvent = new TrackEvent("last", "", "{}", highPriority: false);
            trackEvent.BatchUuidAndIndex("uuid", i);
            storage.Store(trackEvent);
        }

        storage.Dispose();
        Assert.Equal(1_000, ReadStoredLines().Length);
    }

    [Fact]
    public void DisposingBeforeEventsAreLoadedKeepsThem()
    {
        var (firstStorage, _) = StartStorage();
        StoreNewEvents(firstStorage, 5);

        // This dispatcher does not pass the loaded events to the storage before it is disposed.
        var mainDispatcher = new ManualThreadDispatcher(invokeOnThisThread: false);
        var storage = new FileTrackStorage(mainDispatcher, new JsonTrackCallFactory(), Folder, Settings);
        var loadedEventCount = 0;
        storage.OnTrackEventsLoaded += (_, _) => loadedEventCount++;
        storage.Init();
        storage.Dispose();
        mainDispatcher.ProcessQueue();

        // The events are still raised, so that the tracking service can report that it no longer accepts them.
        Assert.Equal(5, loadedEventCount);
        Assert.Equal(5, ReadStoredLines().Length);
    }

    /// <summary>
    /// A file holds 1,000 events. Removing one of them moves the others to a new file, which must also survive the power failure.
    /// </summary>
    [Theory]
    [InlineData(0)]
    [InlineData(1)]
    public void EventsOfABatchSurviveAPowerFailure(int removedEventCount)
    {
        var disk = new VolatileDisk();
        FileSystem = disk;
        var (storage, _) = StartStorage();
        var storedEvents = StoreNewEvents(storage, 1_200);
        storage.BeginBatch();
        storage.Remove(storedEvents[..removedEventCount]);
        RunPendingWork();
        disk.CutPower();
        (storage, var loadedEvents) = StartStorage();
        Assert.Equal(1_200 - removedEventCount, loadedEvents.Count);

        // The service stores loaded events again when it accepts them.
        loadedEvents.ForEach(storage.Store);
        RunPendingWork();
        disk.CutPower();
        Assert.Equal(1_200 - removedEventCount, StartStorage().LoadedEvents.Count);
    }

    /// <summary>Simulates the state after the servers have rejected every batch for hours.</summary>
    [Fact]
    public void ManySmallFilesAreRemovedWithASingleFlush()
    {
        var disk = new VolatileDisk();
        FileSystem = disk;
        var (storage, _) = StartStorage();
        var storedEvents = new List<TrackEvent>();
        for (var i = 0; i < 30; i++)
        {
            storedEvents.AddRange(StoreNewEvents(storage, 1));
            storage.BeginBatch();
        }

        // Each batch has a file, and another file is open for new events.
        RunPendingWork();
        Assert.Equal(31, Directory.GetFiles(FilesFolder).Length);

        var initialFlushCount = disk.FlushCount;
        storage.Remove(storedEvents);
        RunPendingWork();
        Assert.Single(Directory.GetFiles(FilesFolder));
        Assert.Equal(1, disk.FlushCount - initialFlushCount);
    }

    [Fact]
    public void AFileLockedByAnotherProgramIsLoadedWhenItIsReleased()
    {
        var (storage, _) = StartStorage();
        StoreNewEvents(storage, 5);
        storage.Dispose();

        // The other program closes the file while the storage waits for it.
        var otherProgram = LockFile(Assert.Single(Directory.GetFiles(FilesFolder)));
        LockedFile.Wait = _ => otherProgram.Dispose();
        Assert.Equal(5, StartStorage().LoadedEvents.Count);
    }

    /// <summary>Seven events are stored in total, and one of them is removed.</summary>
    [Theory]
    [InlineData(false, 7 - 1)]
    [InlineData(true, 7)]
    public void AnEventIsLoadedAgainIfItsFileWasLockedWhenItWasRemoved(bool staysLocked, int expectedEventCount)
    {
        var (storage, _) = StartStorage();
        StoreNewEvents(storage, 5);
        storage.Dispose();
        var file = Assert.Single(Directory.GetFiles(FilesFolder));
        (storage, var loadedEvents) = StartStorage();
        StoreNewEvents(storage, 1);

        using (var otherProgram = LockFile(file))
        {
            // Unless the file stays locked, the other program closes it while the storage waits.
            LockedFile.Wait = staysLocked ? static _ => { } : _ => otherProgram.Dispose();
            storage.Remove([(TrackEvent)loadedEvents[0]]);
            RunPendingWork();
        }

        // The servers recognise and ignore an event that they receive again.
        StoreNewEvents(storage, 1);
        Assert.Equal(expectedEventCount, StartStorage().LoadedEvents.Count);
    }

    [Fact]
    public void AFullDiskKeepsItsEventsAndAcceptsMoreWhenThereIsSpace()
    {
        using var disk = new SmallDisk();
        Folder = disk.Folder;
        var (storage, _) = StartStorage();
        var rejectedEvents = new List<string?>();
        storage.OnInsufficientJobStorage += (_, args) => rejectedEvents.Add(args.JobCall?.EventName);
        StoreNewEvents(storage, 20);
        disk.Fill();

        // The last block of the file still has space for some events. Only the first rejected event is reported.
        StoreNewEvents(storage, 100);
        var storedLines = ReadStoredLines();
        Assert.InRange(storedLines.Length, 20, 119);
        Assert.All(storedLines, static line => Assert.EndsWith(",|v2", line));
        Assert.Equal([$"e{storedLines.Length}"], rejectedEvents);

        // The storage does not try to write again before the next batch.
        disk.FreeSpace();
        StoreNewEvents(storage, 1);
        Assert.Equal(storedLines.Length, ReadStoredLines().Length);
        storage.BeginBatch();
        StoreNewEvents(storage, 1);
        storage.Dispose();
        Assert.Equal(storedLines.Length + 1, ReadStoredLines().Length);
    }

    [Fact]
    public void EventsThatExceededTheLimitAreStoredAfterTheirBatchHasFailed()
    {
        var (storage, _) = StartStorage();
        var storedEvents = StoreNewEvents(storage, 1);

        // The stored event already uses more than one byte, so the next events are rejected.
        Settings.MaxStorageUsage = 1;
        var excessEvents = StoreNewEvents(storage, 3);
        Assert.Equal(3, TakeLoggedMessages().Length);

        const long NoLimit = 0;
        Settings.MaxStorageUsage = NoLimit;
        storage.EndBatch(storage.BeginBatch(), done: [], left: [.. storedEvents, .. excessEvents]);
        storage.Remove([excessEvents[^1]]);
        StoreNewEvents(storage, 1);

        // The event "e3" was removed.
        var loadedEvents = StartStorage().LoadedEvents;
        Assert.Equal(["e0", "e1", "e2", "e4"], loadedEvents.Select(static loadedEvent => loadedEvent.EventName));
    }

    private static FileStream LockFile(string file) => new(file, FileMode.Open, FileAccess.Read, FileShare.None);

    private void WriteFile(string name, params string[] lines)
    {
        Directory.CreateDirectory(FilesFolder);
        File.WriteAllText(Path.Combine(FilesFolder, name), string.Join('\n', lines));
    }
}
