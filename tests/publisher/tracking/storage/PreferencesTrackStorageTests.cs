using Quenza.Qdk.Durezazi.Duvaz;
using Xunit;

namespace Publisher.Tests.Tracking.Storage;

public class PreferencesTrackStorageTests : TrackStorageTestBase
{
    [Theory]
    [InlineData(0, "e0 e1 e2")]
    [InlineData(-1, "e1 e2")]
    public void TheOldestEventsAreRemovedIfTheStorageIsFull(int extraSpace, string expectedEvents)
    {
        var example = new TrackEvent("e0", "", """{"a":1}""", highPriority: false);
        example.BatchUuidAndIndex("uuid", index: 0);
        var line = new TrackJobSerializer(new JsonTrackCallFactory()).Serialize(example)!;

        // The storage has space for three events with two separators.
        Settings.MaxStorageUsage = (3 * line.Length) + 2 + extraSpace;
        StoreNewEvents(StartStorage(usesFiles: false).Storage, 3);
        Assert.Equal(expectedEvents, string.Join(' ', StartStorage(usesFiles: false).Loaded.Select(e => e.EventName)));
    }
}
