/*
 * Answers queries about the phone, the player's privacy settings, the last ad impressions and an
 * earlier crash. Facts picks the answer by method name and returns plain values directly, but
 * serializes grouped ones to JSON text. DeviceInfo builds the largest group from the phone profile
 * and the platform services, which are read again on each call.
 */
using System.Text.Json;
using Nexo;
using Outside.Phone;

namespace Outside.Advertising;

/// <content>What the plug-in knows of phone and player.</content>
internal sealed partial class AdPlugin
{
    private static PhoneSettings Phone => PlatformServices.Phone;

    /// <summary>
    /// Null means that no arm matched, which includes a pixel conversion whose last two arguments
    /// are not integers. The member names of the anonymous objects become the JSON keys, so
    /// renaming one changes the answer. Consent counts as given only if its text contains "true" in
    /// lower case; null gives false.
    /// </summary>
    private JavaValue? Facts(string method, ReadOnlySpan<object?> arguments) => method switch
    {
        "version" => Version,
        "getDeviceInfo" => JsonSerializer.Serialize(DeviceInfo()),
        "getNativeScreenHeight" => Phone.Profile.Height,
        "getNativeScreenWidth" => Phone.Profile.Width,
        "convertAdWidthAndHeightInDpToPixels" when arguments is [_, int width, int height] =>
            JsonSerializer.Serialize(new { Width = Phone.Profile.PixelsOf(width), Height = Phone.Profile.PixelsOf(height) }),
        "getPrivacyPolicy" => JsonSerializer.Serialize(new
        {
            gdprConsent = Ads.Consent?.Contains("true", StringComparison.Ordinal) == true,
            isSubjectToGDPR = Ads.IsSubjectToGdpr,
            ccpaConsent = true,
            timestamp = Clock.Source.GetUtcNow().ToUnixTimeMilliseconds(),
        }),
        "getAdsNetworkInfo" => JsonSerializer.Serialize(new
        {
            Mediator = "applovin", InitializationDuration = "0", Networks = "neighbours:ready", PallixAssignments = "", AqEnabled = false,
        }),
        "getLastBannerImpressionDetails" => LastImpression(isBanner: true),
        "getLastFullScreenImpressionDetails" => LastImpression(isBanner: false),
        "didLastSessionCrash" => CrashedAt() > 0,
        "timeSinceLastCrashMs" => CrashedAt() is > 0 and var crash ? Clock.Source.GetUtcNow().ToUnixTimeMilliseconds() - crash : 0L,
        "getAnonymousQid" or "getPlayerId" => "",
        "isQuenzaInGameEnabled" => Ads.Manners.HasInGameAds,
        "isAdaptiveBannersEnabled" => true,
        "showMediationDebugger" or "hasCalledSetUserConsentFalse" => false,
        _ => null,
    };

    /// <summary>
    /// The dots are part of flat keys and do not create nested objects. The list of locales must
    /// not be empty, because its first entry is read.
    /// </summary>
    private static Dictionary<string, object> DeviceInfo()
    {
        // Values are typed as object so that texts and the empty game list fit together. Any
        // connection other than None is reported as "wifi".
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
        // With limited tracking the key is left out altogether, which agrees with the "denied"
        // entry above.
        if (!PlatformServices.AdvertisingId.IsTrackingLimited)
        {
            info["device.idfa"] = PlatformServices.AdvertisingId.Value;
        }

        return info;
    }
}
