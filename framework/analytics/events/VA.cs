using Nexo;
using Vrelworks.Framework.Logging;

namespace Vrelworks.Framework.Services.Analytics;

/// <summary>The studio's own event SDK. On this platform no server collects the events; whoever listens gets them.</summary>
public static class VA
{
    private static readonly Logger Logger = Logger.Factory.Create(typeof(VA));

    static VA() => ProcessState.OnReset(static () => (Config, Recorded) = (new VAConfig(), null));

    /// <summary>Told the name and all values of each event.</summary>
    public static event Action<string, IReadOnlyDictionary<string, string?>>? Recorded;

    public static VAConfig Config { get; private set; } = new();

    /// <summary>Records an event with what the settings add to every one.</summary>
    public static void TrackEvent(string eventType, IDictionary<string, string?>? parameters)
    {
        if (Recorded == null)
        {
            return;
        }

        var values = new Dictionary<string, string?>(parameters ?? new Dictionary<string, string?>());
        foreach (var (key, valueMethod) in Config.PayloadAdditions)
        {
            if (!values.TryAdd(key, valueMethod()))
            {
                Logger.Warn($"The event '{eventType}' has a value of its own for '{key}'.");
            }
        }

        Guard.Run(() => Recorded(eventType, values));
    }
}
