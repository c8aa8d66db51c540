/*
 * Manages banners by slot for the game and forwards their events to the manager's own events. The
 * public CreateBannerAd overloads only describe how to build a banner; the private overload checks
 * the slot and the session, then builds, stores and connects it. Other methods look the banner up
 * by slot and pass the call on. The dictionary is static and the events belong to an instance, so
 * a banner reports to the manager that created it.
 */
using System.Diagnostics.CodeAnalysis;

namespace Quenza.Ads;

/// <content>Banners.</content>
public sealed partial class QADEManager
{
    private const string BAN_LOG_TAG = "QADEManagerBannerAd";
    /// <summary>
    /// Null means that the plug-in has not been asked yet. A cached false is also an answer, so it
    /// is not requested again.
    /// </summary>
    private static bool? _isAdaptiveBannersEnabled;

    /// <summary>Whether banners may be as wide as the screen. The plug-in's first response is cached.</summary>
    public static bool IsAdaptiveBannersEnabled => _isAdaptiveBannersEnabled ??= NativeInterface.isAdaptiveBannersEnabled();

    public AdEvent<object?, AdEventArgs> OnBannerAdLoaded { get; } = new();

    public AdEvent<object?, AdEventArgs> OnBannerAdFailedMemoryThreshold { get; } = new();

    /// <summary>
    /// Listeners see the type EventArgs, but the object passed on is the banner's AdEventArgs.
    /// </summary>
    public AdEvent<object?, EventArgs> OnBannerAdDisplayed { get; } = new();

    public AdEvent<object?, EventArgs> OnBannerAdClicked { get; } = new();

    public AdEvent<object?, EventArgs> OnBannerAdFailedToDisplay { get; } = new();

    /// <summary>The banners, keyed by slot. They are kept if another manager replaces this one.</summary>
    private static Dictionary<string, BannerAd> BannerAds { get; } = new(StringComparer.Ordinal);

    public void CreateBannerAd(string adSlot, BannerPosition bannerPosition, bool useSafeAreaOnly) =>
        CreateBannerAd(adSlot, adSize: null, bannerPosition, useSafeAreaOnly);

    /// <summary>
    /// The banner is passed as a function, so a rejected call neither measures the screen nor
    /// creates a plug-in object.
    /// </summary>
    public void CreateBannerAd(string adSlot, AdSize? adSize, BannerPosition bannerPosition, bool useSafeAreaOnly)
    {
        AdLogger.Trace(Tag, "CreateBannerAd", adSize, bannerPosition, useSafeAreaOnly);
        CreateBannerAd(adSlot, () => NativeBannerAd.CreateAtPosition(adSlot, adSize, bannerPosition, useSafeAreaOnly));
    }

    public void CreateBannerAd(string adSlot, AdSize? adSize, int x, int y)
    {
        AdLogger.Trace(Tag, "CreateBannerAd", adSlot, adSize, x, y);
        CreateBannerAd(adSlot, () => new NativeBannerAd(adSlot, adSize, x, y));
    }

    /// <summary>
    /// Returns the existing banner unchanged, or a new one at the top. The result is still null if
    /// the creation was refused, for example because the session has not started.
    /// </summary>
    public BannerAd? CreateBannerAdIfNotExists(string? adSlot)
    {
        if (IsNullOrEmptyAdSlot(adSlot, $"{BAN_LOG_TAG} CreateBannerAdIfNotExists: null or empty Ad Slot."))
        {
            return null;
        }

        if (!IsBannerAdExists(adSlot))
        {
            CreateBannerAd(adSlot, BannerPosition.Top, useSafeAreaOnly: true);
        }

        return GetBannerAd(adSlot);
    }

    public bool IsBannerAdExists([NotNullWhen(true)] string? adSlot) =>
        !IsNullOrEmptyAdSlot(adSlot, $"{BAN_LOG_TAG} IsBannerAdExists: null or empty Ad Slot.") && BannerAds.ContainsKey(adSlot);

    /// <summary>
    /// An unknown slot gives null without a log entry, unlike GetBannerAdOrLogError.
    /// </summary>
    public BannerAd? GetBannerAd(string? adSlot) =>
        IsNullOrEmptyAdSlot(adSlot, "Banner Ad: null or empty Ad Slot.") ? null : BannerAds.GetValueOrDefault(adSlot);

    public void SetBannerPosition(string? adSlot, int x, int y, int bannerWidth, int bannerHeight) =>
        GetBannerAdOrLogError(adSlot)?.SetPosition(x, y, bannerWidth, bannerHeight);

    public void ShowBannerAd(string? adSlot)
    {
        var banner = GetBannerAdOrLogError(adSlot);
        if (banner != null)
        {
            banner.Show();
            AdLogger.Info($"Banner Ad for {adSlot} show called");
        }
    }

    public void HideBannerAd(string adSlot) => GetBannerAd(adSlot)?.Hide();

    public void DestroyBannerAd(string adSlot)
    {
        var banner = GetBannerAd(adSlot);
        if (banner != null)
        {
            // The slot is freed before the banner is disposed, so it can be used again even if
            // Dispose throws.
            BannerAds.Remove(adSlot);
            banner.Dispose();
        }
    }

    /// <summary>
    /// Null if there is no adsRunner.
    /// </summary>
    public AdImpressionDetails? GetLastBannerImpressionDetails() => adsRunner?.GetLastBannerImpressionDetails();

    /// <summary>
    /// Used where a missing banner should show up in the log. HideBannerAd and DestroyBannerAd use
    /// GetBannerAd instead and ignore an unknown slot.
    /// </summary>
    private BannerAd? GetBannerAdOrLogError(string? adSlot)
    {
        if (IsBannerAdExists(adSlot))
        {
            return BannerAds[adSlot];
        }

        AdLogger.Error($"Banner Ad for {adSlot} not available");
        return null;
    }

    /// <summary>
    /// A duplicate slot is an error and leaves the existing banner in place; call DestroyBannerAd
    /// first to replace it.
    /// </summary>
    private void CreateBannerAd(string adSlot, Func<NativeBannerAd> createBanner)
    {
        if (IsBannerAdExists(adSlot))
        {
            AdLogger.Error($"Banner Ad for {adSlot} already available");
            return;
        }

        // IsBannerAdExists has already logged a warning if the slot is missing.
        if (string.IsNullOrEmpty(adSlot) || !CheckSessionStarted())
        {
            return;
        }

        // If this throws, nothing has been stored and the slot stays free.
        var banner = createBanner();
        BannerAds.Add(adSlot, banner);
        // These handlers are never removed, but a disposed banner raises no events, so they have
        // no effect after DestroyBannerAd.
        banner.AdLoaded += OnBannerAdLoaded.Invoke;
        banner.AdDisplayed += OnBannerAdDisplayed.Invoke;
        banner.AdClicked += OnBannerAdClicked.Invoke;
        banner.AdFailedToDisplay += OnBannerAdFailedToDisplay.Invoke;
        banner.AdFailedMemoryThreshold += OnBannerAdFailedMemoryThreshold.Invoke;
        AdLogger.Info($"Banner Ad for {adSlot} created");
    }
}
