/*
 * Answers calls that arrive as a method name with arguments, and reports ad events back through
 * SendMessage. InvokeAdMethod tries the full-screen and reward methods and leaves the rest to
 * InvokeBannerMethod, whose null means that no case matched. A reward is stored by StoreReward,
 * announced by ReportReward and judged by ValidateReward. It stays stored until the program calls
 * notifyCreditProcessed, so it can be announced again before that.
 */
using System.Globalization;
using System.Text.Json;
using Nexo;
using Outside.Phone;

namespace Outside.Advertising;

/// <content>Full-screen ads, banners and the rewards for watching ads.</content>
internal sealed partial class AdPlugin
{
    /// <summary>
    /// In US dollars, as ReportImpression labels it: 1,000 impressions bring 1.50.
    /// </summary>
    private const double RevenuePerImpression = 0.0015;
    /// <summary>
    /// These two fields hold the details of the latest impression as JSON, or null before the first
    /// one of their kind.
    /// </summary>
    private string? _lastBannerImpression;
    private string? _lastFullScreenImpression;

    /// <summary>
    /// Runs the given method if it belongs to full-screen ads, banners or rewards, and returns its result. Returns null for any other
    /// method.
    /// </summary>
    private JavaValue? InvokeAdMethod(string method, ReadOnlySpan<object?> arguments)
    {
        // A case needs both the name and the arguments to fit. A known name with the wrong
        // arguments falls through to the banner methods and ends as null, like an unknown name.
        // Methods without a result return JavaValue.None instead, so that they count as handled.
        switch (method)
        {
            case "isRewardedAdAvailable" or "isInterstitialAdAvailable" or "isPrestitialAdAvailable" when arguments is [FullScreenAd ad]:
                return ad.IsLoaded;
            case "createRewardedAd" when arguments is [_, string slot]:
                return new RewardedFullScreenAd(this, slot);
            case "createInterstitialAd" when arguments is [_, string slot]:
                return new FullScreenAd(this, "Interstitial", slot);
            case "createPrestitialAd" when arguments is [_, string slot]:
                return new FullScreenAd(this, "Prestitial", slot);
            case "precacheRewardedAd" or "precacheInterstitialAd" or "precachePrestitialAd" when arguments is [FullScreenAd ad]:
                ad.Load();
                break;
            // The second argument must be a Java object and not null, or the case does not match.
            // The surface may be anything: if it is not a string, Show receives null.
            case "showRewardedAd" when arguments is [FullScreenAd ad, JavaObject, var surface]:
                ad.Show(surface as string);
                break;
            case "showInterstitialAd" when arguments is [FullScreenAd ad, var surface]:
                ad.Show(surface as string);
                break;
            // An ad that is not loaded is skipped here without an error, and the call still counts
            // as handled. The two cases above leave that check to Show or the caller.
            case "showIfAvailable" when arguments is [FullScreenAd ad]:
                if (ad.IsLoaded)
                {
                    ad.Show(surface: null);
                }

                break;
            case "destroyRewardedAd" or "destroyInterstitialAd" or "destroyPrestitialAd" when arguments is [FullScreenAd ad]:
                ad.Release();
                break;
            case "getOfferImageURL" when arguments is [FullScreenAd]:
                return ServerUrl + "offer.png";
            case "getBrandedHudIcon" when arguments is [FullScreenAd ad]:
                return ad.IsLoaded ? DescribeHudIcon() : null;
            // Further arguments are optional, and only the first of them is logged. For example,
            // didSurface with the slot "daily" and the detail "barn" is recorded as "didSurface
            // daily barn".
            case "didPrompt" or "didPromptAccept" or "didSurface" or "didSurfaceClick" or "didNotOfferAd"
                when arguments is [FullScreenAd ad, ..]:
                var detail = arguments.Length > 1 ? arguments[1] : "";
                Ads.AddEvent($"{method} {ad.Slot} {detail}");
                break;
            // Only starts the validation. The result arrives later as a message, and the reward
            // remains stored whatever the result is.
            case "validateCredit" when arguments is [_, string impression]:
                ValidateReward(impression);
                break;
            // Ends the life of a reward: ReportReward no longer finds it after this.
            case "notifyCreditProcessed" when arguments is [string impression]:
                _pendingRewards.Remove(impression);
                break;
            default:
                return InvokeBannerMethod(method, arguments);
        }

        return JavaValue.None;
    }

    /// <summary>
    /// The property names of the anonymous object become the JSON keys, so renaming one changes
    /// what the program receives.
    /// </summary>
    private static string DescribeHudIcon() =>
        JsonSerializer.Serialize(new { url = ServerUrl + "offer.png", title = "From a neighbour", subtext = "", height = 96, width = 96 });

    /// <summary>
    /// Runs the given method if it creates, moves, shows or removes banners, and returns its result. Returns null for any other method.
    /// </summary>
    private JavaValue? InvokeBannerMethod(string method, ReadOnlySpan<object?> arguments)
    {
        // Some methods receive the Android activity first, which is not needed here.
        switch (method)
        {
            // The patterns match only boxed int values. A coordinate passed as a float or long
            // makes the call count as unknown.
            case "createBannerView" when arguments is [_, string slot, int x, int y, int width, int height]:
                return new BannerAd(this, slot, x, y, width, height);
            // The last two numbers must be present for the case to match, but only the position is
            // passed on.
            case "setBannerAdPosition" when arguments is [_, BannerAd banner, int x, int y, int, int]:
                banner.SetPosition(x, y);
                break;
            case "showBannerAd" when arguments is [_, BannerAd banner]:
                banner.Show();
                break;
            case "hide" when arguments is [BannerAd banner]:
                banner.Hide();
                break;
            case "destroyBannerAd" when arguments is [BannerAd banner]:
                banner.Destroy();
                break;
            default:
                return null;
        }

        return JavaValue.None;
    }

    /// <summary>Stores an earned reward until the program has processed it, so that the reward survives a crash.</summary>
    public void StoreReward(string impressionId, string slot, string? surface) => _pendingRewards.Add(impressionId, slot, surface);

    /// <summary>Reports an earned reward to the program. Does nothing if the program has already processed the reward.</summary>
    public void ReportReward(string impressionId)
    {
        // StoreReward must have run for this ID before, because the message is built from the
        // stored entry and not from the arguments.
        if (_pendingRewards.All.FirstOrDefault(reward => reward.impressionId == impressionId) is { } reward)
        {
            SendMessage("OnCreditAvailable", reward);
        }
    }

    /// <summary>Reports to the program that an ad has been displayed.</summary>
    public void ReportImpression(string impressionId, string slot, string? surface, bool isBanner, string creativeId)
    {
        // The details become a JSON text of their own, which is later placed as a string in the
        // message. The receiver therefore has to parse that string separately.
        var details = JsonSerializer.Serialize(new
        {
            impressionId = impressionId,
            slotName = slot,
            slotType = isBanner ? BannerSlotType : FullScreenSlotType,
            creativeType = "house",
            lineItemId = "1",
            creativeId = creativeId,
            providerId = "neighbours",
            network = "neighbours",
            attemptDate = Clock.Source.GetUtcNow().ToString("O", CultureInfo.InvariantCulture),
            adGroupId = "",
            adUnitId = slot,
            surfaceName = surface ?? "",
        });
        // Banners and full-screen ads are kept apart, so that a new banner impression does not
        // overwrite the details of the last full-screen ad.
        if (isBanner)
        {
            _lastBannerImpression = details;
        }
        else
        {
            _lastFullScreenImpression = details;
        }

        var revenue = JsonSerializer.Serialize(
            new { revenue = RevenuePerImpression, currencyType = "USD", precision = "estimated", countryCode = Device.Country });
        SendMessage("OnDidTrackImpressionData", new { impressionDetails = details, revenueDetails = revenue });
    }

    /// <summary>Confirms or rejects a reward, as chosen in the developer settings, and sends the result to the program.</summary>
    private static void ValidateReward(string impressionId) => RunLater(seconds: 0, () =>
    {
        // Read when the delayed callback runs, not when validation is requested, so a setting
        // changed in between still counts. An empty or missing code means that the reward is
        // confirmed.
        var errorCode = Ads.Settings.CreditError;
        if (!string.IsNullOrEmpty(errorCode))
        {
            SendMessage("OnValidationFailure", new { impressionId = impressionId, errorCode, errorMsg = "The reward was rejected." });
            return;
        }

        // The reward is valid for one hour from the current clock time, sent as Unix milliseconds
        // in text form, which is 3,600,000 more than now.
        var expiry = Clock.Source.GetUtcNow().AddHours(1);
        SendMessage("OnValidationSuccess", new
        {
            impressionId = impressionId,
            reward = new
            {
                type = "VIDEO",
                value = "1",
                validity = $"{expiry.ToUnixTimeMilliseconds()}",
                validitySignature = "practice",
            },
        });
    });
}
