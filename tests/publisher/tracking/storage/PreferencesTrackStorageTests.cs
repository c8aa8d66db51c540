/*
 * Checks which events the preferences storage drops at its size limit, by storing three events
 * under a limit computed from one serialized event and reading back what a restarted storage
 * loads.
 */
using Quenza.Qdk.Durezazi.Duvaz;
using Xunit;

namespace Publisher.Tests.Tracking.Storage;

public class PreferencesTrackStorageTests : TrackStorageTestBase
{
    [Theory]
    [InlineData(0, new[] { "e0", "e1", "e2" })]
    [InlineData(-1, new[] { "e1", "e2" })]
    public void TheOldestEventsAreRemovedIfTheStorageIsFull(int extraSpace, string[] expectedEventNames)
    {
        var exampleEvent = new TrackEvent("e0", "", """{"a":1}""", highPriority: false);
        exampleEvent.BatchUuidAndIndex("uuid", index: 0);
        // The names e0 to e2 and the indices 0 to 2 have equal lengths, so one serialized event
        // gives the size of each of the three.
        var line = new TrackJobSerializer(new JsonTrackCallFactory()).Serialize(exampleEvent)!;

        // Without the extra space, three events and the two separators between them fit exactly.
        Settings.MaxStorageUsage = (3 * line.Length) + 2 + extraSpace;
        StoreNewEvents(StartStorage(usesFiles: false).Storage, 3);
        var loadedEvents = StartStorage(usesFiles: false).LoadedEvents;
        Assert.Equal(expectedEventNames, loadedEvents.Select(static loadedEvent => loadedEvent.EventName));
    }
}
