/*
 * Answers the calls that only ask for information: phone, privacy settings, last ads and the
 * previous crash. Invoke tries InvokeInformationMethod after the ad, placement and session
 * methods, and a null from it passes the call on to the base class. Grouped answers are JSON text
 * built by CreateDeviceInfo or from anonymous objects, whose member names become the keys. Both
 * crash queries rely on GetCrashTime, which keeps the stored time in a field, so they can be
 * called repeatedly and in either order.
 */
using System.Text.Json;
using Nexo;
using Outside.Phone;

namespace Outside.Advertising;

/// <content>Information about the phone, the player's privacy settings and the last ads.</content>
internal sealed partial class AdPlugin
{
    /// <summary>
    /// Looked up on each access instead of being stored, so answers follow the phone that is
    /// current at the time of the call.
    /// </summary>
    private static SimulatedPhone Phone => PlatformServices.Phone;

    /// <summary>
    /// Runs the given method if it returns information about the phone, the player or the ads. Otherwise returns null.
    /// </summary>
    private JavaValue? InvokeInformationMethod(string method, ReadOnlySpan<object?> arguments) => method switch
    {
        "version" => Version,
        "getDeviceInfo" => JsonSerializer.Serialize(CreateDeviceInfo()),
        "getNativeScreenHeight" => Phone.Profile.Height,
        "getNativeScreenWidth" => Phone.Profile.Width,
        "convertAdWidthAndHeightInDpToPixels" when arguments is [_, int width, int height] =>
            JsonSerializer.Serialize(new { Width = Phone.Profile.ToPixels(width), Height = Phone.Profile.ToPixels(height) }),
        "getPrivacyPolicy" => JsonSerializer.Serialize(new
        {
            gdprConsent = Ads.Consent?.Contains("true", StringComparison.Ordinal) == true,
            isSubjectToGDPR = Ads.IsSubjectToGdpr,
            ccpaConsent = true,
            timestamp = Clock.Source.GetUtcNow().ToUnixTimeMilliseconds(),
        }),
        "getAdsNetworkInfo" => JsonSerializer.Serialize(new
        {
            Mediator = "applovin",
            InitializationDuration = "0",
            Networks = "neighbours:ready",
            PallixAssignments = "",
            AqEnabled = false,
        }),
        "getLastBannerImpressionDetails" => _lastBannerImpression,
        "getLastFullScreenImpressionDetails" => _lastFullScreenImpression,
        "didLastSessionCrash" => GetCrashTime() > 0,
        "timeSinceLastCrashMs" => GetMillisecondsSinceCrash(),
        "getAnonymousQid" or "getPlayerId" => "",
        "isQuenzaInGameEnabled" => Ads.Settings.HasInGameAds,
        "isAdaptiveBannersEnabled" => true,
        "showMediationDebugger" or "hasCalledSetUserConsentFalse" => false,
        _ => null,
    };

    /// <summary>
    /// Subtracts the crash time from the current time, so the result grows between calls. A crash
    /// at 1,000,000 queried at 1,060,000 gives 60,000.
    /// </summary>
    private long GetMillisecondsSinceCrash()
    {
        var crashTime = GetCrashTime();
        // Zero stands for no crash. Without this check, the subtraction would return the whole
        // time since 1970.
        return crashTime > 0 ? Clock.Source.GetUtcNow().ToUnixTimeMilliseconds() - crashTime : 0;
    }

    /// <summary>
    /// Creates a new dictionary for each call, so the caller may change it. The first locale is
    /// read without a check, so there must be at least one.
    /// </summary>
    private static Dictionary<string, object> CreateDeviceInfo()
    {
        var info = new Dictionary<string, object>
        {
            ["device.limitedAdTracking"] = PlatformServices.AdvertisingId.IsTrackingLimited ? "denied" : "authorized",
            ["device.osVersion"] = "13",
            ["device.carrier"] = "",
            ["device.manufacturer"] = Phone.Profile.Manufacturer,
            ["device.model"] = Phone.Profile.Model,
            ["device.layoutSize"] = Phone.Profile.IsTablet ? "xlarge" : "normal",
            ["device.locale"] = Phone.Locales[0],
            ["geo.countryCode"] = Device.Country,
            ["user.gamelist"] = Array.Empty<string>(),
            ["device.connection"] = Reachability.Current == NetworkKind.None ? "none" : "wifi",
            ["device.os"] = "Android",
            ["device.androidId"] = Phone.AndroidId,
            ["device.userAgent"] = "Orchado",
            ["device.connectionSubTypeId"] = "",
        };
        // The advertising identifier is added only if tracking is allowed. The same property sets
        // "device.limitedAdTracking", so keep both in step: "denied" goes with a missing key,
        // "authorized" with a present one.
        if (!PlatformServices.AdvertisingId.IsTrackingLimited)
        {
            info["device.idfa"] = PlatformServices.AdvertisingId.Value;
        }

        return info;
    }
}
