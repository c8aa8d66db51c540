using Vrelworks.Framework.Core.Chrono;

namespace Vrelworks.Framework.Services.Swiftmote;

/// <summary>Stores when the player last reported each user, group or message, to prevent repeated reports.</summary>
internal sealed class ReportHistory(JsonRecordStorage storage, string key)
{
    private readonly Dictionary<string, long> _lastReportTimes = storage.Read<Dictionary<string, long>>(key);

    /// <param name="seconds">The minimum time between two reports about the same target.</param>
    public bool CanReport(string? id, long seconds)
    {
        var hasReported = _lastReportTimes.TryGetValue(id ?? "", out var lastReportTime);
        return !hasReported || DateTimeUtils.GetCurrentEpochSeconds() - lastReportTime >= seconds;
    }

    public void MarkAsReported(string id)
    {
        _lastReportTimes[id] = DateTimeUtils.GetCurrentEpochSeconds();
        Save();
    }

    public void Save() => storage.Write(key, _lastReportTimes);
}
