using Quenza.Qdk.Durezazi.Duvaz;
using Xunit;

namespace Publisher.Tests.Tracking.Storage;

/// <summary>Tests the behaviour that the file storage and the preferences storage have in common.</summary>
public class TrackStorageTests : TrackStorageTest
{
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void AnEventComesBackAtEachStartUntilItIsDone(bool inFiles)
    {
        var (storage, _) = Start(inFiles);
        var stored = Store(storage, 5);
        var batch = storage.BeginBatch();
        Store(storage, 2);
        storage.EndBatch(batch, stored[..3], []);
        Finish();

        for (var i = 0; i < 3; i++)
        {
            (storage, var loaded) = Start(inFiles);
            Assert.Equal(["e3", "e4", "e5", "e6"], loaded.Select(e => e.EventName).Order());
            Assert.Equal([3, 4, 5, 6], loaded.Select(e => e.BatchIndex).Order());

            // The service stores loaded events again when it accepts them, and may be killed before it has accepted all.
            loaded.Take(i).ToList().ForEach(storage.Store);
            Finish();
        }

        (storage, var left) = Start(inFiles);
        storage.Remove(left);
        Finish();
        Assert.Empty(Start(inFiles).Loaded);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void ABatchThatEndsAsAWholeTakesWithItWhatWasStoredUntilItLeft(bool inFiles)
    {
        var (storage, _) = Start(inFiles);
        storage.Store(new TrackEvent("first", "", "{}", false));
        foreach (var next in new[] { "second", "third" })
        {
            var batch = storage.BeginBatch();
            storage.Store(new TrackEvent(next, "", "{}", false));
            storage.EndBatch(batch);
        }

        Finish();
        Assert.Equal(["third"], Start(inFiles).Loaded.Select(e => e.EventName));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void OnlyNewEventsAreSubjectToTheLimitOfTheStorage(bool inFiles)
    {
        var (storage, _) = Start(inFiles);
        Store(storage, 4);
        Settings.MaxStorageUsage = 300;

        (storage, var loaded) = Start(inFiles);
        loaded.ForEach(storage.Store);
        Finish();
        Assert.Equal(4, Start(inFiles).Loaded.Count);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void OneBatchMoreThanMayBeOnItsWayHasANumberOfItsOwn(bool inFiles)
    {
        Settings.MaxConcurrentBatches = 2;
        var (storage, _) = Start(inFiles);
        Assert.Equal([0, 1, 2, 0, 1], Enumerable.Range(0, 5).Select(_ => storage.BeginBatch()));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void AStorageThatHasEndedOrNotBegunTakesNothing(bool inFiles)
    {
        var (storage, _) = Start(inFiles);
        var stored = Store(storage, 1);
        storage.Dispose();
        storage.Dispose();
        TakeLoggedMessages();

        Store(storage, 1);
        storage.Remove(stored);
        Assert.Equal(0, storage.BeginBatch());
        Assert.Equal(3, LoggedMessages.Length);
        Assert.Single(Start(inFiles).Loaded);
    }
}
