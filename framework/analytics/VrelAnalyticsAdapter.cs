/*
 * Passes tracked events straight to VA, after the constructor has registered the extra payload
 * entries from the settings.
 */
using Settings = Vrelworks.Framework.Core.Context.Context;

namespace Vrelworks.Framework.Services.Analytics;

/// <summary>Hands events to the studio's event SDK.</summary>
public class VrelAnalyticsAdapter : IAnalyticsAdapter
{
    public VrelAnalyticsAdapter()
    {
        var extras = Settings.GetInstance().GetData("AnalyticsService", "PayloadExtras") as IDictionary<string, Func<string>>;
        foreach (var (key, valueMethod) in extras ?? new Dictionary<string, Func<string>>())
        {
            // Registers the function itself, not its result, so this constructor does not call it.
            VA.Config.AddToPayload(key, valueMethod);
        }
    }

    public void TrackEvent(string name, IDictionary<string, string?>? payload) => VA.TrackEvent(name, payload);
}
