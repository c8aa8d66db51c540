using System.Text.Json;
using Backend;
using Vrelworks.Framework.Core.Infra;
using Vrelworks.Framework.Services.Analytics.Events.Buffers.Storage;

namespace Trials;

/// <summary>
/// Tests the events for the studio. Its servers store an event each time they receive it, so repeated events can be counted.
/// </summary>
internal sealed class AnalyticsTrial(bool isEmbedded) : KillTrial("analytics", isEmbedded)
{
    public static string[] ReadDatabase(string folder)
    {
        using var storage = new VBufferStorageSqlite(
            Path.Combine(folder, "vrel_analytics_buffer.db"), Secrets.Get("analytics-key"), Convert.FromHexString(Secrets.Get("analytics-iv")));
        return storage.Initialize() ? [.. storage.PrepareNextEventsForSending(100_000).Select(static row => $"{row.Value.p?.GetValueOrDefault("n")}")] : [];
    }

    protected override IEnumerable<string> ReadDisk(string folder) => ReadDatabase(folder).Where(static number => number.Length > 0);

    protected override (IReadOnlySet<string> Arrived, int Repeated) ReadServers(BackendState world)
    {
        var numbers = world.Records<JsonElement>("game-events").All()
            .Select(static told => told.GetProperty("p"))
            .Where(static told => told.ValueKind == JsonValueKind.Object && told.TryGetProperty("n", out _))
            .Select(static told => told.GetProperty("n").GetString()!)
            .ToList();
        var arrived = numbers.ToHashSet();
        return (arrived, numbers.Count - arrived.Count);
    }
}
