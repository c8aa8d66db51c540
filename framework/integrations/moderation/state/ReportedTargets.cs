using Vrelworks.Framework.Core.Chrono;

namespace Vrelworks.Framework.Services.Swiftmote;

/// <summary>Remembers when whom or what the player has reported last, so that nobody is reported over and over.</summary>
internal sealed class ReportedTargets(StoredValues stored, string key)
{
    private readonly Dictionary<string, long> _times = stored.Read<Dictionary<string, long>>(key);

    /// <param name="seconds">How long one report holds.</param>
    public bool CanReport(string? id, long seconds) => !_times.TryGetValue(id ?? "", out var last) || DateTimeUtils.GetCurrentEpochSeconds() - last >= seconds;

    public void Mark(string id)
    {
        _times[id] = DateTimeUtils.GetCurrentEpochSeconds();
        Save();
    }

    public void Save() => stored.Write(key, _times);
}
