/*
 * Runs each scenario once with files and once with preferences, so both storages must show the
 * same behaviour. A test stores events, changes them through batches or removal, and then calls
 * StartStorage again to see what a new storage loads from the same data. The base class numbers
 * new events across restarts, so names such as e5 depend on how many events the test has stored
 * before.
 */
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
        var batchEvents = StoreNewEvents(storage, 5);
        var batchId = storage.BeginBatch();
        StoreNewEvents(storage, 2);
        // Only e0 to e2 are done. The events e3 and e4 were in the batch too, but are named
        // neither as done nor as left, and must still be loaded like the later e5 and e6.
        storage.EndBatch(batchId, done: batchEvents[..3], left: []);
        RunPendingWork();

        // Three of the seven events have been sent.
        for (var acceptedEventCount = 0; acceptedEventCount < 3; acceptedEventCount++)
        {
            (storage, var loadedEvents) = StartStorage(usesFiles);
            // Sorting keeps the check independent of the order in which the events are loaded.
            Assert.Equal(["e3", "e4", "e5", "e6"], loadedEvents.Select(static loadedEvent => loadedEvent.EventName).Order());
            Assert.Equal([3, 4, 5, 6], loadedEvents.Select(static loadedEvent => loadedEvent.BatchIndex).Order());

            // The service stores loaded events again when it accepts them, and may be killed before it has accepted all.
            loadedEvents.Take(acceptedEventCount).ToList().ForEach(storage.Store);
            RunPendingWork();
        }

        (storage, var remainingEvents) = StartStorage(usesFiles);
        storage.Remove(remainingEvents);
        RunPendingWork();
        Assert.Empty(StartStorage(usesFiles).LoadedEvents);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void EndingABatchRemovesAllEventsStoredBeforeItBegan(bool usesFiles)
    {
        var (storage, _) = StartStorage(usesFiles);
        storage.Store(new TrackEvent("first", "", "{}", highPriority: false));
        foreach (var eventName in new[] { "second", "third" })
        {
            // The first round removes "first", and the second removes "second", which was stored
            // after the first batch began. "third" is stored after the second batch began, so it
            // outlives the end of that batch.
            var batchId = storage.BeginBatch();
            storage.Store(new TrackEvent(eventName, "", "{}", highPriority: false));
            storage.EndBatch(batchId);
        }

        RunPendingWork();
        Assert.Equal(["third"], StartStorage(usesFiles).LoadedEvents.Select(static loadedEvent => loadedEvent.EventName));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void TheStorageLimitAppliesOnlyToNewEvents(bool usesFiles)
    {
        var (storage, _) = StartStorage(usesFiles);
        StoreNewEvents(storage, 4);

        // This is not enough for four events.
        Settings.MaxStorageUsage = 300;

        (storage, var loadedEvents) = StartStorage(usesFiles);
        // Loaded events are stored again under the lowered limit, and the next start must still
        // find all four.
        loadedEvents.ForEach(storage.Store);
        RunPendingWork();
        Assert.Equal(4, StartStorage(usesFiles).LoadedEvents.Count);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void BatchIdsRepeatAfterTheMaximumOfConcurrentBatches(bool usesFiles)
    {
        Settings.MaxConcurrentBatches = 2;
        var (storage, _) = StartStorage(usesFiles);
        // With a maximum of 2, the IDs run from 0 to 2 before they start again at 0, so there is
        // one more ID than the maximum.
        Assert.Equal([0, 1, 2, 0, 1], Enumerable.Range(0, 5).Select(_ => storage.BeginBatch()));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void ADisposedStorageIgnoresAndLogsCalls(bool usesFiles)
    {
        var (storage, _) = StartStorage(usesFiles);
        var storedEvents = StoreNewEvents(storage, 1);
        storage.Dispose();
        storage.Dispose();
        TakeLoggedMessages();

        StoreNewEvents(storage, 1);
        storage.Remove(storedEvents);
        Assert.Equal(0, storage.BeginBatch());
        // One message each for the calls to Store, Remove and BeginBatch after the disposal.
        Assert.Equal(3, LoggedMessages.Length);
        Assert.All(LoggedMessages, static message => Assert.Contains("initialized && !disposed", message));
        // The event stored before the disposal is still there, because the removal was ignored,
        // and the event stored afterwards was not added.
        Assert.Single(StartStorage(usesFiles).LoadedEvents);
    }
}
