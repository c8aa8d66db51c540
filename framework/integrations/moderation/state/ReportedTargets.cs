using Vrelworks.Framework.Core.Chrono;

namespace Vrelworks.Framework.Services.Swiftmote;

/// <summary>Stores when the player last reported each user, group or message, to prevent repeated reports.</summary>
internal sealed class ReportedTargets(StoredValues stored, string key)
{
    private readonly Dictionary<string, long> _times = stored.Read<Dictionary<string, long>>(key);

    /// <param name="seconds">The minimum time between two reports about the same target.</param>
    public bool CanReport(string? id, long seconds) => !_times.TryGetValue(id ?? "", out var last) || DateTimeUtils.GetCurrentEpochSeconds() - last >= seconds;

    public void Mark(string id)
    {
        _times[id] = DateTimeUtils.GetCurrentEpochSeconds();
        Save();
    }

    public void Save() => stored.Write(key, _times);
}
