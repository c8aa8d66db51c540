using System.Text.Json;
using Backend;

namespace Trials;

/// <summary>The events that go to the publisher; its servers keep each once, however often it comes.</summary>
internal sealed class TrackingTrial(bool isEmbedded) : KillTrial("tracking", isEmbedded)
{
    protected override IEnumerable<string> ReadDisk(string folder) => JobFolder.Read(folder);

    protected override (IReadOnlySet<string> Arrived, int Repeated) ReadServers(BackendState world) => (
        world.Records<JsonElement>("events").AllById().Keys.ToHashSet(), world.Records<int>("repeated events").All().Sum());
}
