using System.Globalization;
using Vrelworks.Framework.Core.Chrono;
using Vrelworks.Framework.Core.PlatformUtils.Threading;
using Category = Vrelworks.Framework.Services.Analytics.AnalyticsServiceConsts.EventPersistencyCategory;

namespace Vrelworks.Framework.Services.Analytics;

/// <content>
/// Tracks events that other adapters request. Some are sent only once per installation. A revocation date in the settings allows such an
/// event to be sent again.
/// </content>
public partial class VrelAnalyticsAdapter
{
    private const string AttributionSentDBKey = "AttributionSent";
    private const string EventSentDBKeyFormat = "EventSent_{0}";

    /// <summary>The dates in UTC from which a one-time event may be sent once more, keyed by event name.</summary>
    private IDictionary<string, DateTime> _revokeEventPersistencyDict = new Dictionary<string, DateTime>();

    private static string GetSentKey(string eventName) =>
        eventName == Category.Attribution ? AttributionSentDBKey : EventSentDBKeyFormat.Replace("{0}", eventName, StringComparison.Ordinal);

    private static string GetRevocationDateKey(string eventName) => GetSentKey(eventName) + "_RevokeDate";

    private void OnImplementationEventReceived(AnalyticsImplementationEvent? implementationEvent)
    {
        if (ThreadDispatcher.GlobalInstance is { } dispatcher && !dispatcher.IsOnOwnerThread())
        {
            _logger.Debug("Tracking attribution called outside of Main thread. Executing on Main thread.");
            dispatcher.RunOnOwnerThreadAsync(() => OnImplementationEventReceived(implementationEvent));
            return;
        }

        switch (implementationEvent)
        {
            case TrackingProviderAttributionEvent attribution:
                // Despite its name, the property contains the ID that the attribution provider has assigned to the installation.
                TrackAttributionOnce(attributionId: attribution.AdvertisingId);
                break;
            case TrackEventRequest request:
                TrackRequestedEvent(request);
                break;
        }
    }

    private void TrackAttributionOnce(string attributionId)
    {
        if (WasSent(Category.Attribution))
        {
            _logger.Debug("Adjust attribution sent previously. Skipping resending.");
            return;
        }

        VA.TrackAttribution(attributionId);
        MarkAsSent(Category.Attribution);
    }

    private void TrackRequestedEvent(TrackEventRequest request)
    {
        if (request.OnlyOnce && WasSent(request.EventName))
        {
            _logger.Debug("Event {0} sent previously. Skipping resending due to this event is required only one time.", request.EventName);
            return;
        }

        VA.TrackEvent(request.EventName, request.Parameters);
        if (request.OnlyOnce)
        {
            MarkAsSent(request.EventName);
        }
    }

    private bool WasSent(string eventName) => _db.GetBool(GetSentKey(eventName), false) && !ShouldRevokePersistency(eventName);

    private void MarkAsSent(string eventName)
    {
        _db.SetBool(GetSentKey(eventName), true, flush: false);
        SaveRevokePersistency(eventName);
    }

    /// <summary>
    /// Returns whether a one-time event that was already sent may be sent again. The settings can allow this once, from a certain date on.
    /// </summary>
    private bool ShouldRevokePersistency(string eventName)
    {
        try
        {
            if (!TryGetPastRevocationDate(eventName, out var revocationDate))
            {
                return false;
            }

            var lastUsedRevocationTimestamp = _db.GetLong(GetRevocationDateKey(eventName), 0);
            if (lastUsedRevocationTimestamp >= revocationDate.ToEpochSeconds())
            {
                return false;
            }

            var lastUsedRevocationDate = lastUsedRevocationTimestamp < 1
                ? "N/A"
                : DateTimeOffset.FromUnixTimeSeconds(lastUsedRevocationTimestamp).ToString("u", CultureInfo.InvariantCulture);
            _logger.Debug(
                "Revoking event persistence for '{0}' event with time '{1}', previous revoking date: '{2}'",
                eventName,
                revocationDate.ToString("u", CultureInfo.InvariantCulture),
                lastUsedRevocationDate);
            return true;
        }
        catch (Exception e)
        {
            _logger.Error("Something went wrong during the checking the eligibility of revoking event persistency.", e);
            return false;
        }
    }

    /// <summary>
    /// Stores the date from which the settings allow this event to be sent again. The event is then not sent again until the settings
    /// contain a later date.
    /// </summary>
    private void SaveRevokePersistency(string eventName)
    {
        if (!TryGetPastRevocationDate(eventName, out var revocationDate))
        {
            return;
        }

        _logger.Debug(
            "Saving revoke persistence check point for '{0}' event with time '{1}'",
            eventName,
            revocationDate.ToString("u", CultureInfo.InvariantCulture));
        _db.SetLong(GetRevocationDateKey(eventName), revocationDate.ToEpochSeconds(), flush: false);
        _db.PersistData();
    }

    /// <summary>
    /// Finds the date from which a one-time event may be sent again. Returns false if there is none or the date is in the future.
    /// </summary>
    private bool TryGetPastRevocationDate(string eventName, out DateTime revocationDate) =>
        _revokeEventPersistencyDict.TryGetValue(eventName, out revocationDate)
        && Events.AnalyticsUtils.GetTime() >= revocationDate.ToEpochSeconds();
}
