using Quenza.Qdk.Durezazi.Duvaz;
using Xunit;

namespace Publisher.Tests.Tracking.Storage;

public class PreferencesTrackStorageTests : TrackStorageTest
{
    [Theory]
    [InlineData(0, "e0 e1 e2")]
    [InlineData(-1, "e1 e2")]
    public void TheOldestEventsMakeRoomForNewOnesAndTheirLineFeeds(int room, string kept)
    {
        var example = new TrackEvent("e0", "", """{"a":1}""", false);
        example.BatchUuidAndIndex("uuid", 0);
        var line = new TrackJobSerializer(new JsonTrackCallFactory()).Serialize(example)!;
        Settings.MaxStorageUsage = (3 * line.Length) + 2 + room;
        Store(Start(false).Storage, 3);
        Assert.Equal(kept, string.Join(' ', Start(false).Loaded.Select(e => e.EventName)));
    }
}
