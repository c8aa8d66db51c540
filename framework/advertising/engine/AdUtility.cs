using Vrelworks.Framework.Services.Analytics;

namespace Vrelworks.Framework.Services.Advertising;

/// <summary>Sends analytics events about advertisements.</summary>
public class AdUtility(IAnalyticsService provider)
{
    private const string EventName = "ad_request";

    private IReadOnlyDictionary<string, string> _analyticsParameters = new Dictionary<string, string>();

    /// <param name="adInfo">The kind of advertisement, a constant of <see cref="AdsConsts.Analytics"/>.</param>
    public void TrackAdImpression(string adInfo) => TrackAdEvent("impression", adInfo, networkType: null);

    /// <inheritdoc cref="TrackAdImpression"/>
    public void TrackAdClick(string adInfo) => TrackAdEvent("click", adInfo, networkType: null);

    /// <inheritdoc cref="TrackAdImpression"/>
    public void TrackAdFailedToDisplay(string adInfo) => TrackAdEvent("failedToPlay", adInfo, networkType: null);

    /// <param name="networkData">Ignored.</param>
    public void TrackAdEvent(string type, string adUnitID, string? networkType, string? networkData = null)
    {
        var payload = new Dictionary<string, string?>
        {
            ["type"] = type,
            ["ad_unit_id"] = adUnitID,
            ["network_type"] = networkType ?? "",
        };

        foreach (var (name, value) in _analyticsParameters)
        {
            payload.Add(name, value);
        }

        provider.TrackEvent(EventName, payload);
    }

    /// <summary>Sets parameters that are added to every later event.</summary>
    public void SetExtraAnalyticParameters(IReadOnlyDictionary<string, string> parameters) => _analyticsParameters = parameters;
}
