using Quenza.Qdk.Durezazi.Duvaz;
using Xunit;

namespace Publisher.Tests.Tracking.Storage;

/// <summary>Tests the behaviour that the file storage and the preferences storage have in common.</summary>
public class TrackStorageTests : TrackStorageTestBase
{
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void StoredEventsAreLoadedAtEachStartUntilTheyAreRemoved(bool usesFiles)
    {
        var (storage, _) = StartStorage(usesFiles);
        var stored = StoreNewEvents(storage, 5);
        var batch = storage.BeginBatch();
        StoreNewEvents(storage, 2);
        storage.EndBatch(batch, stored[..3], []);
        RunPendingWork();

        for (var i = 0; i < 3; i++)
        {
            (storage, var loaded) = StartStorage(usesFiles);
            Assert.Equal(["e3", "e4", "e5", "e6"], loaded.Select(e => e.EventName).Order());
            Assert.Equal([3, 4, 5, 6], loaded.Select(e => e.BatchIndex).Order());

            // The service stores loaded events again when it accepts them, and may be killed before it has accepted all.
            loaded.Take(i).ToList().ForEach(storage.Store);
            RunPendingWork();
        }

        (storage, var remainingEvents) = StartStorage(usesFiles);
        storage.Remove(remainingEvents);
        RunPendingWork();
        Assert.Empty(StartStorage(usesFiles).Loaded);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void EndingABatchRemovesAllEventsStoredBeforeIt(bool usesFiles)
    {
        var (storage, _) = StartStorage(usesFiles);
        storage.Store(new TrackEvent("first", "", "{}", highPriority: false));
        foreach (var next in new[] { "second", "third" })
        {
            var batch = storage.BeginBatch();
            storage.Store(new TrackEvent(next, "", "{}", highPriority: false));
            storage.EndBatch(batch);
        }

        RunPendingWork();
        Assert.Equal(["third"], StartStorage(usesFiles).Loaded.Select(e => e.EventName));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void TheStorageLimitAppliesOnlyToNewEvents(bool usesFiles)
    {
        var (storage, _) = StartStorage(usesFiles);
        StoreNewEvents(storage, 4);
        Settings.MaxStorageUsage = 300;

        (storage, var loaded) = StartStorage(usesFiles);
        loaded.ForEach(storage.Store);
        RunPendingWork();
        Assert.Equal(4, StartStorage(usesFiles).Loaded.Count);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void BatchIdsRepeatAfterTheMaximumOfConcurrentBatches(bool usesFiles)
    {
        Settings.MaxConcurrentBatches = 2;
        var (storage, _) = StartStorage(usesFiles);
        Assert.Equal([0, 1, 2, 0, 1], Enumerable.Range(0, 5).Select(_ => storage.BeginBatch()));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void ADisposedStorageIgnoresEvents(bool usesFiles)
    {
        var (storage, _) = StartStorage(usesFiles);
        var stored = StoreNewEvents(storage, 1);
        storage.Dispose();
        storage.Dispose();
        TakeLoggedMessages();

        StoreNewEvents(storage, 1);
        storage.Remove(stored);
        Assert.Equal(0, storage.BeginBatch());
        Assert.Equal(3, LoggedMessages.Length);
        Assert.Single(StartStorage(usesFiles).Loaded);
    }
}
