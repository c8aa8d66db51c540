using Nexo;
using Outside.Consent;

namespace Quenza.Ads;

/// <summary>Reports the player's consent decisions and the consent platform's startup time to the publisher.</summary>
public class ConsentManagementReporter
{
    private static long? _initializationStart;

    static ConsentManagementReporter() => StaticState.OnReset(static () =>
    {
        _initializationStart = null;
        UsercentricsSdkVersion = null;
    });

    public static string? UsercentricsSdkVersion { get; set; }

    /// <summary>Reports the player's decision to the publisher, and stores the current time as the time of the last decision.</summary>
    /// <param name="userInteraction">
    /// How the player responded, or null if they closed the dialog without a decision. If null, nothing is reported or stored.
    /// </param>
    public void ReportConsentStatus(string controllerId, ConsentInteraction? userInteraction, TCFData? tcfData)
    {
        if (userInteraction == null)
        {
            AdLogger.Info("ConsentManagementReporter: Not reporting cmp_ad_consent because no interaction was made with the consent dialog");
            return;
        }

        var now = Clock.Source.GetUtcNow();
        var eventData = new Dictionary<string, object?>
        {
            ["controllerId"] = controllerId,
            ["userInteraction"] = $"{userInteraction}",
            ["tcString"] = tcfData?.TCString,
        };
        ReportConsentEvent(now.ToUnixTimeMilliseconds(), eventData);
        ConsentManager.Instance.Storage.Flush(AdsRunnerBase.CmpParameters.PlayerId, now);
    }

    /// <param name="timestamp">The Unix time, in milliseconds.</param>
    public void ReportConsentEvent(long timestamp, IDictionary<string, object?> eventData) =>
        NativeInterface.ReportEvent("cmp_ad_consent", timestamp, eventData, shouldFlush: true);

    public void StartInitializationTimer() => _initializationStart = Clock.Source.GetTimestamp();

    public void StopInitializationTimerAndReport()
    {
        if (_initializationStart is not { } startTimestamp)
        {
            return;
        }

        _initializationStart = null;
        if (ConsentManager.Instance.CmpEnabled)
        {
            var elapsed = Clock.Source.GetElapsedTime(startTimestamp);
            ReportUsercentricsInitialized((int)elapsed.TotalMilliseconds);
        }
    }

    /// <param name="initTime">How long the consent platform took to start, in milliseconds.</param>
    public void ReportUsercentricsInitialized(int initTime) => NativeInterface.ReportEventNow(
        "cmp_ad_consent_init",
        new Dictionary<string, object?>
        {
            ["usercentricsSdkVersion"] = UsercentricsSdkVersion,
            ["shouldCollectConsent"] = ConsentManager.Instance.ShouldCollectConsent,
            ["usercentricsInitializationTime"] = initTime,
        },
        shouldFlush: true);
}
