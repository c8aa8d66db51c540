using System.Collections;
using Nexo;

namespace Quenza.Ads;

/// <summary>Sends a request to each tracking URL, one after another.</summary>
public class TrackingUrlList(List<string>? trackingUrls)
{
    private const int TIMEOUT = 10;

    public List<string>? TrackingUrls => trackingUrls;

    public void PingUrls() => QADEManager.Instance?.StartCoroutine(RequestUrls());

    /// <summary>Requests the URLs one after another, each with a timeout of 10 seconds, and logs the results.</summary>
    private IEnumerator RequestUrls()
    {
        AdLogger.Trace("TrackingUrlList", "RequestUrls", TrackingUrls);
        if (TrackingUrls == null)
        {
            AdLogger.Warning("TrackingUrlList Tracking URLs is null");
            yield break;
        }

        foreach (var url in TrackingUrls)
        {
            using var request = new WebRequest("GET", url) { Timeout = TIMEOUT };
            request.Send();
            yield return request;
            if (request.Result == WebResult.Success)
            {
                AdLogger.Info($"TrackingUrlList Pinged tracking url: {url}, response: {request.Text}");
            }
            else
            {
                AdLogger.Warning($"TrackingUrlList Tracking URL request failed: {request.Error}");
            }
        }
    }
}
