using System.Text.Json;
using Backend;
using Vrelworks.Framework.Core.Infra;
using Vrelworks.Framework.Services.Analytics.Events.Buffers.Storage;

namespace Trials;

/// <summary>
/// Tests the delivery of events to the studio. Its servers store an event each time they receive it, so repeated events can be counted.
/// </summary>
internal sealed class AnalyticsTrial(bool isEmbedded) : KillTrial("analytics", isEmbedded)
{
    /// <summary>
    /// Returns the numbers of all events that a game has stored, with an empty string for each event that was not logged for the test.
    /// </summary>
    public static string[] ReadStoredNumbers(string folder)
    {
        const int MaxEvents = 100_000;
        using var storage = new VBufferStorageSqlite(
            Path.Combine(folder, "vrel_analytics_buffer.db"),
            Secrets.Get("analytics-key"),
            Convert.FromHexString(Secrets.Get("analytics-iv")));
        if (!storage.Initialize())
        {
            return [];
        }

        var events = storage.PrepareNextEventsForSending(MaxEvents);
        return [.. events.Select(static row => row.Value.p?.GetValueOrDefault("n")?.ToString() ?? "")];
    }

    protected override IEnumerable<string> ReadStoredEvents(string folder) =>
        ReadStoredNumbers(folder).Where(static number => number.Length > 0);

    protected override (IReadOnlySet<string> ReceivedIds, int RepeatedCount) ReadReceivedEvents(BackendState backend)
    {
        // Only the events that the game logs for the test have the parameter "n", which contains their number.
        var numbers = backend.Records<JsonElement>("game-events").All()
            .Select(static gameEvent => gameEvent.GetProperty("p"))
            .Where(static parameters => parameters.ValueKind == JsonValueKind.Object && parameters.TryGetProperty("n", out _))
            .Select(static parameters => parameters.GetProperty("n").GetString()!)
            .ToList();
        var differentNumbers = numbers.ToHashSet();
        return (differentNumbers, numbers.Count - differentNumbers.Count);
    }
}
