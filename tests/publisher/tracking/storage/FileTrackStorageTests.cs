using Nexo;
using Nexo.Tests;
using Quenza.Core.Util;
using Quenza.Qdk.Durezazi.Duvaz;
using Xunit;

namespace Publisher.Tests.Tracking.Storage;

public class FileTrackStorageTests : TrackStorageTest
{
    [Fact]
    public void FilesOfEarlierReleasesAreReadAndOneBadLineCostsNoOther()
    {
        Write("TrackCallsOld.txt", "\"counter\":\"old\",count", """{"trackCall":"\"counter\":\"v1\""},count|v1""");
        Write(
            "TrackCalls0.txt",
            "\u0001,|v2",
            """{"eventName":"torn","eventVersion":"1","trackEvent":"\"a\":{"},|v2""",
            """{"eventNamespace":null,"eventName":"good","eventVersion":"1","trackEvent":"","bUuid":"u","bIndex":"7"},|v2""",
            """{"eventNamespace":null,"eventName":"twice","eventVersion":"1","trackEvent":"","bUuid":"u","bIndex":8},|v2""",
            """{"eventName":"cut of""");
        Write(
            "TrackCalls1.txt",
            """{"eventNamespace":null,"eventName":"twice","eventVersion":"1","trackEvent":"","bUuid":"u","bIndex":8},|v2""",
            """{"eventName":"later release"},|v3""");
        Write("other.txt", "\"counter\":\"other\",count");

        var (_, loaded) = Start();
        Assert.Equal(["count", "count", "good", "twice"], loaded.Select(e => e.EventName));

        // Events without a stamp have got one, and keep it.
        var (_, again) = Start();
        Assert.Equal(loaded.Select(e => (e.BatchUuid, e.BatchIndex)).Order(), again.Select(e => (e.BatchUuid, e.BatchIndex)).Order());
        Assert.Equal(4, again.DistinctBy(e => (e.BatchUuid, e.BatchIndex)).Count());
    }

    [Fact]
    public void ANewInstallationHasAnEmptyFileForAsLongAsItRuns()
    {
        var (storage, loaded) = Start();
        Assert.Empty(loaded);
        Assert.Equal(0, new FileInfo(Path.Combine(FilesFolder, "TrackCalls0.txt")).Length);
        storage.Dispose();
        Assert.False(Directory.Exists(FilesFolder));
    }

    [Fact]
    public void AFolderThatCannotBeMadeIsReportedAtOnce()
    {
        File.WriteAllText(FilesFolder, "in the way");
        var (storage, _) = Start();
        Assert.StartsWith("Error while opening stream for new batch: 0", Assert.Single(TakeLoggedMessages()));
        Store(storage, 1);
        Assert.Empty(TakeLoggedMessages());
    }

    [Fact]
    public void ManyEventsComeBackOverSeveralFrames()
    {
        var (storage, _) = Start();
        Store(storage, 12_000);
        storage.Dispose();
        Settings.MaxQueuedJobs = 10_000;

        (storage, var loaded) = Start();
        Assert.Equal(Enumerable.Range(0, 12_000), loaded.Select(e => e.BatchIndex));
        storage.Dispose();
        Assert.Equal(12_000, ReadFiles().Length);
    }

    [Fact]
    public void DoneEventsLeaveNeitherLinesNorFiles()
    {
        var (storage, _) = Start();
        var stored = Store(storage, 2_500);
        storage.Remove(stored[..1_200]);
        storage.Dispose();
        Assert.Equal(1_300, ReadFiles().Length);

        (storage, _) = Start();
        storage.Remove(stored[1_200..]);
        storage.Dispose();
        Assert.False(Directory.Exists(FilesFolder));
    }

    [Fact]
    public void OldEventsMoveOnceAndApartFromNewOnes()
    {
        var (storage, _) = Start();
        var stored = Store(storage, 1_500);
        storage.Remove(stored[..600]);
        Finish();
        Store(storage, 10);
        var files = Directory.GetFiles(FilesFolder);

        storage.Remove(stored[600..1_000]);
        Finish();
        Assert.Subset(files.ToHashSet(), Directory.GetFiles(FilesFolder).ToHashSet());
        storage.Dispose();
        Assert.Equal(510, ReadFiles().Length);
    }

    [Fact]
    public void WhatWasStoredLastIsWrittenBeforeTheStorageEnds()
    {
        var (storage, _) = Start();
        for (var i = 0; i < 1_000; i++)
        {
            var last = new TrackEvent("last", "", "{}", false);
            last.BatchUuidAndIndex("uuid", i);
            storage.Store(last);
        }

        storage.Dispose();
        Assert.Equal(1_000, ReadFiles().Length);
    }

    [Fact]
    public void WhoEndsBeforeTheEventsHaveComeBackKeepsThem()
    {
        Store(Start().Storage, 5);
        var main = new ManualThreadDispatcher(false);
        var storage = new FileTrackStorage(main, new JsonTrackCallFactory(), Folder, Settings);
        var announced = 0;
        storage.OnTrackEventsLoaded += (_, _) => announced++;
        storage.Init();
        storage.Dispose();
        main.ProcessQueue();

        // Their owner hears of them all the same: he has to report what he does not take any more.
        Assert.Equal((5, 5), (announced, ReadFiles().Length));
    }

    /// <summary>A file holds a thousand events; one that is done has the others of its file moved on.</summary>
    [Theory]
    [InlineData(0)]
    [InlineData(1)]
    public void WhatABatchHasBroughtToTheDiskOutlastsItsPower(int done)
    {
        var disk = new VolatileDisk();
        Disk = disk;
        var (storage, _) = Start();
        var stored = Store(storage, 1_200);
        storage.BeginBatch();
        storage.Remove(stored[..done]);
        Finish();
        disk.CutPower();
        (storage, var loaded) = Start();
        Assert.Equal(1_200 - done, loaded.Count);

        // Whoever takes events over stores them again.
        loaded.ForEach(storage.Store);
        Finish();
        disk.CutPower();
        Assert.Equal(1_200 - done, Start().Loaded.Count);
    }

    /// <summary>As after hours in which the servers have refused each batch.</summary>
    [Fact]
    public void ManySmallFilesGoWithOneWaitForTheDisk()
    {
        var disk = new VolatileDisk();
        Disk = disk;
        var (storage, _) = Start();
        var stored = new List<TrackEvent>();
        for (var i = 0; i < 30; i++)
        {
            stored.AddRange(Store(storage, 1));
            storage.BeginBatch();
        }

        Finish();
        Assert.Equal(31, Directory.GetFiles(FilesFolder).Length);
        var before = disk.Flushes;
        storage.Remove(stored);
        Finish();
        Assert.Single(Directory.GetFiles(FilesFolder));
        Assert.Equal(1, disk.Flushes - before);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void AProgramThatReadsTheFilesCostsNoEvent(bool forLong)
    {
        var (storage, _) = Start();
        Store(storage, 5);
        storage.Dispose();
        var file = Assert.Single(Directory.GetFiles(FilesFolder));
        var scanner = Hold(file);
        LockedFile.Wait = _ => scanner.Dispose();
        (storage, var loaded) = Start();
        Assert.Equal(5, loaded.Count);

        Store(storage, 1);
        using (scanner = Hold(file))
        {
            LockedFile.Wait = forLong ? static _ => { } : _ => scanner.Dispose();
            storage.Remove([(TrackEvent)loaded[0]]);
            Finish();
        }

        // What could not be tidied up comes again, and the servers know it.
        Store(storage, 1);
        Assert.Equal(forLong ? 7 : 6, Start().Loaded.Count);
    }

    [Fact]
    public void AFullDiskKeepsWhatItHasAndTakesMoreWhenThereIsRoom()
    {
        using var disk = new SmallDisk();
        Folder = disk.Folder;
        var (storage, _) = Start();
        var refused = new List<string?>();
        storage.OnInsufficientJobStorage += (_, e) => refused.Add(e.JobCall?.EventName);
        Store(storage, 20);
        disk.Fill();

        Store(storage, 100);
        var kept = ReadFiles();
        Assert.InRange(kept.Length, 20, 119);
        Assert.All(kept, line => Assert.EndsWith(",|v2", line));
        Assert.Equal([$"e{kept.Length}"], refused);

        disk.FreeSpace();
        Store(storage, 1);
        Assert.Equal(kept.Length, ReadFiles().Length);
        storage.BeginBatch();
        Store(storage, 1);
        storage.Dispose();
        Assert.Equal(kept.Length + 1, ReadFiles().Length);
    }

    [Fact]
    public void WhatFoundNoRoomIsStoredOnceItsBatchHasFailed()
    {
        var (storage, _) = Start();
        var stored = Store(storage, 1);
        Settings.MaxStorageUsage = 1;
        stored = [.. stored, .. Store(storage, 3)];
        Assert.Equal(3, TakeLoggedMessages().Length);

        Settings.MaxStorageUsage = 0;
        storage.EndBatch(storage.BeginBatch(), [], stored);
        storage.Remove(stored[3..]);
        Store(storage, 1);
        Assert.Equal(["e0", "e1", "e2", "e4"], Start().Loaded.Select(e => e.EventName));
    }

    private static FileStream Hold(string file) => new(file, FileMode.Open, FileAccess.Read, FileShare.None);

    private void Write(string name, params string[] lines)
    {
        Directory.CreateDirectory(FilesFolder);
        File.WriteAllText(Path.Combine(FilesFolder, name), string.Join('\n', lines));
    }
}
