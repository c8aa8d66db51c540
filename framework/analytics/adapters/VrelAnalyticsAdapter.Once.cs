/*
 * Handles the events received from the analytics service and decides whether they go on to VA. The
 * work first moves to the owner thread; then a stored flag is checked, the event is sent and the
 * flag is set. Revocation compares three times in epoch seconds: the current time, the date in the
 * dictionary and the date last stored as used. MarkAsSent stores that date along with the flag, so
 * one date permits one more sending.
 */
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

    /// <summary>The dates from which events that were already sent may be sent again, in UTC, by event name.</summary>
    private IDictionary<string, DateTime> _revokeEventPersistencyDict = new Dictionary<string, DateTime>();

    /// <summary>
    /// A one-time event named "LevelUp" gets the key "EventSent_LevelUp", while attribution has a
    /// fixed key. Changing either form would lose the flags already stored on devices, and events
    /// would be sent again.
    /// </summary>
    private static string GetSentKey(string eventName) => eventName == Category.Attribution ? AttributionSentDBKey : EventSentDBKeyFormat.Replace("{0}", eventName, StringComparison.Ordinal);

    private static string GetRevocationDateKey(string eventName) => GetSentKey(eventName) + "_RevokeDate";

    private void OnImplementationEventReceived(AnalyticsImplementationEvent? ev)
    {
        // Keeps the check, the sending and the marking on one thread, so two requests cannot both
        // find the flag unset. Without a dispatcher the work runs on the calling thread.
        if (ThreadDispatcher.GlobalInstance is { } dispatcher && !dispatcher.IsOnOwnerThread())
        {
            _logger.Debug("Tracking attribution called outside of Main thread. Executing on Main thread.");
            dispatcher.RunOnOwnerThreadAsync(() => OnImplementationEventReceived(ev));
            return;
        }

        switch (ev)
        {
            // Cases are tested from top to bottom, so the unguarded case below gets only
            // attributions that may be sent. Null and other event types match no case and are
            // ignored.
            case TrackingProviderAttributionEvent attribution when WasSent(Category.Attribution):
                _logger.Debug("Adjust attribution sent previously. Skipping resending.");
                break;
            case TrackingProviderAttributionEvent attribution:
                VA.TrackAttribution(attribution.AdvertisingId);
                // Marking comes after sending, so an exception from VA leaves the flag unset and a
                // later attempt possible.
                MarkAsSent(Category.Attribution);
                break;
            // The flag is looked up only for one-time requests; repeatable events skip the
            // database.
            case TrackEventRequest { OnlyOnce: true } request when WasSent(request.EventName):
                _logger.Debug(
                    "Event {0} sent previously. Skipping resending due to this event is required only one time.", request.EventName);
                break;
            case TrackEventRequest request:
                VA.TrackEvent(request.EventName, request.Parameters);
                if (request.OnlyOnce)
                {
                    MarkAsSent(request.EventName);
                }

                break;
        }
    }

    private bool WasSent(string eventName) => _db.GetBool(GetSentKey(eventName), false) && !ShouldRevokePersistency(eventName);

    private void MarkAsSent(string eventName)
    {
        _db.SetBool(GetSentKey(eventName), true, false);
        SaveRevokePersistency(eventName);
    }

    private bool ShouldRevokePersistency(string name)
    {
        try
        {
            if (!_revokeEventPersistencyDict.TryGetValue(name, out var date) || Events.AnalyticsUtils.GetTime() < date.ToEpochSeconds())
            {
                return false;
            }

            var honoured = _db.GetLong(GetRevocationDateKey(name), 0);
            // With a date of 1000, a stored value of 0 and a current time of 1500, the event may
            // be sent again. MarkAsSent then stores 1000, and 1000 >= 1000 blocks it until the
            // settings hold a later date that has been reached.
            if (honoured >= date.ToEpochSeconds())
            {
                return false;
            }

            _logger.Debug(
                "Revoking event persistence for '{0}' event with time '{1}', previous revoking date: '{2}'",
                name,
                date.ToString("u", CultureInfo.InvariantCulture),
                honoured < 1 ? "N/A" : DateTimeOffset.FromUnixTimeSeconds(honoured).ToString("u", CultureInfo.InvariantCulture));
            return true;
        }
        catch (Exception e)
        {
            _logger.Error("Something went wrong during the checking the eligibility of revoking event persistency.", e);
            // After an error the event still counts as sent, which favours a lost resend over a
            // duplicate.
            return false;
        }
    }

    /// <summary>Stores the revocation date of an event as used. Skips dates in the future, because they have no effect yet.</summary>
    private void SaveRevokePersistency(string name)
    {
        if (!_revokeEventPersistencyDict.TryGetValue(name, out var date) || Events.AnalyticsUtils.GetTime() < date.ToEpochSeconds())
        {
            return;
        }

        _logger.Debug(
            "Saving revoke persistence check point for '{0}' event with time '{1}'", name, date.ToString("u", CultureInfo.InvariantCulture));
        _db.SetLong(GetRevocationDateKey(name), date.ToEpochSeconds(), false);
        _db.PersistData();
    }
}
