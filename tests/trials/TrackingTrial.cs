using System.Text.Json;
using Backend;

namespace Trials;

/// <summary>Tests the delivery of events to the publisher. Its servers store each event once and count repeated deliveries.</summary>
internal sealed class TrackingTrial(bool isEmbedded) : KillTrial("tracking", isEmbedded)
{
    protected override IEnumerable<string> ReadStoredEvents(string folder) => JobFileReader.ReadEventIds(folder);

    protected override (IReadOnlySet<string> ReceivedIds, int RepeatedCount) ReadReceivedEvents(BackendState backend)
    {
        var receivedIds = backend.Records<JsonElement>("events").AllById().Keys.ToHashSet();
        var repeatedCount = backend.Records<int>("repeated events").All().Sum();
        return (receivedIds, repeatedCount);
    }
}
