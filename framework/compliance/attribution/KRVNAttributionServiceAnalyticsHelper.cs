/*
 * Builds the analytics events that follow a conversion value from initialization through an update
 * attempt to its success or failure. They share one event name and are told apart by the "method"
 * parameter and, for updates, by "status". The service they go to is static state: Init sets it,
 * and a StaticState reset clears it. While it is null, the tracking methods do nothing.
 */
using System.Globalization;
using Nexo;
using Vrelworks.Framework.Services.Analytics;

namespace Vrelworks.Framework.Services.Compliance;

/// <summary>
/// Sends analytics events about the conversion values that the game reports to SKAdNetwork, Apple's service for ad attribution.
/// </summary>
public static class KRVNAttributionServiceAnalyticsHelper
{
    private const string EventName = "attr_skan";
    private const string Method = "method";
    private const string UpdateMethod = "method_updatecv";
    private static IAnalyticsService? _analyticsService;

    /// <summary>
    /// Registers the reset once, before the class is first used, so that a service from before a
    /// reset is not kept afterwards.
    /// </summary>
    static KRVNAttributionServiceAnalyticsHelper() => StaticState.OnReset(static () => _analyticsService = null);

    /// <summary>Sets the analytics service. Events before this call are not sent.</summary>
    public static void Init(IAnalyticsService analyticsService) => _analyticsService = analyticsService;

    public static void TrackInit(int conversionValue, long secondsLeft, long startTime, long estimatedTime)
    {
        // If the service is null, the conditional call also skips its arguments, so no dictionary
        // is built.
        _analyticsService?.TrackEvent(EventName, new Dictionary<string, string?>
        {
            [Method] = "method_init",
            ["cv"] = ToInvariantString(conversionValue),
            ["attr_win_left"] = ToInvariantString(secondsLeft),
            ["attr_win_started"] = ToInvariantString(startTime),
            ["est_attr_time"] = ToInvariantString(estimatedTime),
        });
    }

    public static void TrackUpdateAttempt(int currentValue, int newValue)
    {
        // An attempt carries the old and the new value but no times: going from 3 to 5 sends
        // "crr_cv" as "3" and "new_cv" as "5".
        _analyticsService?.TrackEvent(EventName, new Dictionary<string, string?>
        {
            [Method] = UpdateMethod,
            ["status"] = "attempt",
            ["crr_cv"] = ToInvariantString(currentValue),
            ["new_cv"] = ToInvariantString(newValue),
        });
    }

    public static void TrackUpdateSuccess(int conversionValue, long secondsLeft, long estimatedTime)
    {
        _analyticsService?.TrackEvent(EventName, new Dictionary<string, string?>
        {
            [Method] = UpdateMethod,
            ["status"] = "success",
            ["cv"] = ToInvariantString(conversionValue),
            ["attr_win_left"] = ToInvariantString(secondsLeft),
            ["est_attr_time"] = ToInvariantString(estimatedTime),
        });
    }

    public static void TrackUpdateFail(string reason, int conversionValue, long secondsLeft, long estimatedTime)
    {
        // The reason is sent exactly as the caller passes it, while the numbers are converted to
        // text first.
        _analyticsService?.TrackEvent(EventName, new Dictionary<string, string?>
        {
            [Method] = UpdateMethod,
            ["status"] = "fail",
            ["reason"] = reason,
            ["cv"] = ToInvariantString(conversionValue),
            ["attr_win_left"] = ToInvariantString(secondsLeft),
            ["est_attr_time"] = ToInvariantString(estimatedTime),
        });
    }

    /// <summary>
    /// Takes a long so that int arguments widen and share this method. The invariant culture keeps
    /// the text the same whatever the device language, so -1 becomes "-1" everywhere.
    /// </summary>
    private static string ToInvariantString(long value) => value.ToString(CultureInfo.InvariantCulture);
}
