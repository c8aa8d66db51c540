/*
 * Forwards ad operations to functions of the Java plug-in, naming each function as text, so those
 * strings must match the plug-in even if a C# method is renamed. A create method returns a
 * NativeHandle, and the caller passes it to the later calls for the same ad, such as precaching,
 * checking availability, showing and destroying. Nothing about an ad is stored here, so the handle
 * is the only link between these calls. Rewards are the exception: they are identified by the ID
 * of an impression and need no handle.
 */
namespace Quenza.Ads;

/// <content>The plug-in's functions for banners, interstitial, prestitial and rewarded ads.</content>
public static partial class NativeInterface
{
    /// <param name="x">The distance from the left edge of the screen, in pixels.</param>
    /// <param name="y">The distance from the top edge of the screen, in pixels.</param>
    /// <param name="adWidth">The width in dp. The height uses the same unit.</param>
    public static NativeHandle CreateBannerAd(string? slotName, int x, int y, int adWidth, int adHeight) =>
        slotName == null ? default : Create("createBannerView", Activity, slotName, x, y, adWidth, adHeight);

    /// <summary>
    /// Position and size travel together in one call, so a caller that only moves the banner has to
    /// pass its width and height again.
    /// </summary>
    public static void SetBannerAdPosition(NativeHandle ad, int x, int y, int bannerWidth, int bannerHeight)
    {
        var banner = ad.NativeObject;
        // The object is missing if the slot name was null, or if the handle came from
        // CreateWithNativeMessage, which keeps only a hash code. Such a handle may equal the
        // banner's handle in a lookup but cannot be used to move the banner.
        if (banner != null)
        {
            CallStatic("setBannerAdPosition", Activity, banner, x, y, bannerWidth, bannerHeight);
        }
    }

    public static void ShowBannerAd(NativeHandle ad)
    {
        var banner = ad.NativeObject;
        if (banner != null)
        {
            CallStatic("showBannerAd", Activity, banner);
        }
    }

    public static void HideBannerAd(NativeHandle ad) => CallWithAd(ad, "hide");

    public static void DestroyBannerAd(NativeHandle ad) => CallWithAd(ad, "destroyBannerAd");

    /// <summary>
    /// A null slot name yields the default handle, with a null NativeObject and hash code 0, like
    /// NativeHandle.Zero. No exception is thrown, so a caller that must know whether an ad was
    /// created has to check NativeObject.
    /// </summary>
    public static NativeHandle CreateInterstitialAd(string? slotName) =>
        slotName == null ? default : Create("createInterstitialAd", Activity, slotName);

    public static void PrecacheInterstitialAd(NativeHandle ad) => CallWithAd(ad, "precacheInterstitialAd");

    public static void DestroyInterstitialAd(NativeHandle ad) => CallWithAd(ad, "destroyInterstitialAd");

    public static bool InterstitialAdIsAvailable(NativeHandle ad) => GetForAd<bool>(ad, "isInterstitialAdAvailable");

    public static void ShowInterstitialAd(NativeHandle ad, string? surfaceName = null)
    {
        var interstitial = ad.NativeObject;
        if (interstitial != null)
        {
            // The ad is the first argument and no activity is passed, unlike in ShowBannerAd. A
            // null surface name does not stop the call; it is passed on as null.
            CallStatic("showInterstitialAd", interstitial, surfaceName);
        }
    }

    public static string? InterstitialAdOfferImageUrl(NativeHandle ad) => GetForAd<string>(ad, "getOfferImageURL");

    /// <summary>
    /// The icon arrives as JSON text, which AdJson turns into an object. The result can be null, so
    /// callers need a path without an icon.
    /// </summary>
    public static BrandedHudIcon? InterstitialAdBrandedHudIcon(NativeHandle ad) =>
        AdJson.ReadOrNull<BrandedHudIcon>(GetForAd<string>(ad, "getBrandedHudIcon"));

    public static NativeHandle CreatePrestitialAd(string? slotName) =>
        slotName == null ? default : Create("createPrestitialAd", Activity, slotName);

    public static void PrecachePrestitialAd(NativeHandle ad) => CallWithAd(ad, "precachePrestitialAd");

    /// <summary>
    /// No result comes back. A caller that has to know whether there is an ad to show must ask
    /// PrestitialAdIsAvailable.
    /// </summary>
    public static void ShowPrestitialAdIfAvailable(NativeHandle ad) => CallWithAd(ad, "showIfAvailable");

    public static void DestroyPrestitialAd(NativeHandle ad) => CallWithAd(ad, "destroyPrestitialAd");

    public static bool PrestitialAdIsAvailable(NativeHandle ad) => GetForAd<bool>(ad, "isPrestitialAdAvailable");

    public static NativeHandle CreateRewardedAd(string? slotName) =>
        slotName == null ? default : Create("createRewardedAd", Activity, slotName);

    public static void PrecacheRewardedAd(NativeHandle ad) => CallWithAd(ad, "precacheRewardedAd");

    public static void DestroyRewardedAd(NativeHandle ad) => CallWithAd(ad, "destroyRewardedAd");

    public static void DidNotOfferRewardedAd(NativeHandle ad) => CallWithAd(ad, "didNotOfferAd");

    public static bool RewardedAdIsAvailable(NativeHandle ad) => GetForAd<bool>(ad, "isRewardedAdAvailable");

    /// <summary>
    /// Shows a rewarded ad. Unlike all other plug-in functions, this one takes the ad first, followed by the Android activity.
    /// </summary>
    public static void ShowRewardedAd(NativeHandle ad, string? surfaceName = null)
    {
        var rewarded = ad.NativeObject;
        if (rewarded != null)
        {
            CallStatic("showRewardedAd", rewarded, Activity, surfaceName);
        }
    }

    /// <summary>
    /// Uses the same function name as InterstitialAdOfferImageUrl; only the object in the handle
    /// differs.
    /// </summary>
    public static string? RewardedAdOfferImageUrl(NativeHandle ad) => GetForAd<string>(ad, "getOfferImageURL");

    public static BrandedHudIcon? RewardedAdBrandedHudIcon(NativeHandle ad) =>
        AdJson.ReadOrNull<BrandedHudIcon>(GetForAd<string>(ad, "getBrandedHudIcon"));

    public static void DidPrompt(NativeHandle ad, string? surfaceName) => CallWithSurface(ad, "didPrompt", surfaceName);

    public static void DidPromptAccept(NativeHandle ad, string? surfaceName) => CallWithSurface(ad, "didPromptAccept", surfaceName);

    public static void DidSurface(NativeHandle ad, string? surfaceName) => CallWithSurface(ad, "didSurface", surfaceName);

    public static void DidSurfaceClick(NativeHandle ad, string? surfaceName) => CallWithSurface(ad, "didSurfaceClick", surfaceName);

    public static void ValidateCredit(string? impressionId)
    {
        if (impressionId != null)
        {
            CallStatic("validateCredit", Activity, impressionId);
        }
    }

    /// <summary>Notifies the plug-in that a reward claim has been granted or permanently rejected.</summary>
    public static void NotifyCreditGranted(string? impressionId) => CallStatic("notifyCreditProcessed", impressionId);

    /// <summary>
    /// Passes the ad and the surface name but no activity, so it does not suit functions that
    /// expect one. Without an ad object the report is dropped silently, while a null surface name
    /// is still passed on.
    /// </summary>
    private static void CallWithSurface(NativeHandle ad, string method, string? surfaceName)
    {
        var nativeObject = ad.NativeObject;
        if (nativeObject != null)
        {
            CallStatic(method, nativeObject, surfaceName);
        }
    }
}
