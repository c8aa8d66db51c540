using System.Globalization;
using Nexo;
using Vrelworks.Framework.Services.Analytics;

namespace Vrelworks.Framework.Services.Compliance;

/// <summary>Sends analytics events about the signals that are sent to the ad-network attribution.</summary>
public static class KRVNAttributionServiceAnalyticsHelper
{
    private const string EventName = "attr_skan";
    private const string Method = "method";
    private const string UpdateMethod = "method_updatecv";
    private static IAnalyticsService? _analyticsService;

    static KRVNAttributionServiceAnalyticsHelper() => ProcessState.OnReset(static () => _analyticsService = null);

    /// <summary>Sets the analytics service. Events before this call are not sent.</summary>
    public static void Init(IAnalyticsService analyticsService) => _analyticsService = analyticsService;

    public static void TrackInit(int value, long timeLeft, long startTime, long estimatedTime)
    {
        _analyticsService?.TrackEvent(EventName, new Dictionary<string, string?>
        {
            [Method] = "method_init",
            ["cv"] = Text(value),
            ["attr_win_left"] = Text(timeLeft),
            ["attr_win_started"] = Text(startTime),
            ["est_attr_time"] = Text(estimatedTime),
        });
    }

    public static void TrackUpdateAttempt(int value, int newValue)
    {
        _analyticsService?.TrackEvent(EventName, new Dictionary<string, string?>
        {
            [Method] = UpdateMethod,
            ["status"] = "attempt",
            ["crr_cv"] = Text(value),
            ["new_cv"] = Text(newValue),
        });
    }

    public static void TrackUpdateSuccess(int value, long timeLeft, long estimatedTime)
    {
        _analyticsService?.TrackEvent(EventName, new Dictionary<string, string?>
        {
            [Method] = UpdateMethod,
            ["status"] = "success",
            ["cv"] = Text(value),
            ["attr_win_left"] = Text(timeLeft),
            ["est_attr_time"] = Text(estimatedTime),
        });
    }

    public static void TrackUpdateFail(string reason, int value, long timeLeft, long estimatedTime)
    {
        _analyticsService?.TrackEvent(EventName, new Dictionary<string, string?>
        {
            [Method] = UpdateMethod,
            ["status"] = "fail",
            ["reason"] = reason,
            ["cv"] = Text(value),
            ["attr_win_left"] = Text(timeLeft),
            ["est_attr_time"] = Text(estimatedTime),
        });
    }

    private static string Text(long value) => value.ToString(CultureInfo.InvariantCulture);
}
