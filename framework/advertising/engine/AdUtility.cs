using Vrelworks.Framework.Services.Analytics;

namespace Vrelworks.Framework.Services.Advertising;

/// <summary>Reports what players do with advertisements.</summary>
public class AdUtility(IAnalyticsService provider)
{
    private const string EventName = "ad_request";

    private IReadOnlyDictionary<string, string> _analyticsParameters = new Dictionary<string, string>();

    /// <param name="adInfo">The kind, as <see cref="AdsConsts.Analytics"/> names it.</param>
    public void TrackAdImpression(string adInfo) => TrackAdEvent("impression", adInfo, null);

    /// <inheritdoc cref="TrackAdImpression"/>
    public void TrackAdClick(string adInfo) => TrackAdEvent("click", adInfo, null);

    /// <inheritdoc cref="TrackAdImpression"/>
    public void TrackAdFailedToDisplay(string adInfo) => TrackAdEvent("failedToPlay", adInfo, null);

    /// <param name="networkData">Without effect.</param>
    public void TrackAdEvent(string type, string adUnitID, string? networkType, string? networkData = null)
    {
        var payload = new Dictionary<string, string?> { ["type"] = type, ["ad_unit_id"] = adUnitID, ["network_type"] = networkType ?? "" };
        foreach (var (name, value) in _analyticsParameters)
        {
            payload.Add(name, value);
        }

        provider.TrackEvent(EventName, payload);
    }

    /// <summary>Sets what each later event tells besides.</summary>
    public void SetExtraAnalyticParameters(IReadOnlyDictionary<string, string> parameters) => _analyticsParameters = parameters;
}
