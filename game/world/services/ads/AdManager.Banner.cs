using Nexo;
using Vrelworks.Framework.Services.Advertising;

namespace Vrelworks.Orchado;

/// <content>Shows the banner above the farm. The game's display moves down to make space for it.</content>
public partial class AdManager
{
    private const string LastHeightKey = "banner_height";
    private const int DefaultHeight = 131;

    /// <summary>
    /// Whether the game itself has requested the banner. If a developer has opened it instead, the game does not make space for it.
    /// </summary>
    private bool _hasRequestedBanner;

    /// <summary>The height of the banner in pixels, or null until it is known whether there is a banner.</summary>
    private float? _bannerHeight;

    /// <summary>Raised when <see cref="BannerHeight"/> has changed.</summary>
    public event Action? OnBannerChanged;

    /// <summary>The height of the banner advertisement at the top of the screen, in pixels, or 0 if there is none.</summary>
    public float BannerHeight
    {
        get => _bannerHeight ?? 0;
        private set
        {
            if (_bannerHeight == value)
            {
                return;
            }

            _bannerHeight = value;
            EngineConsole.Log($"[Banner] The height is now {value:0}.");
            OnBannerChanged?.Invoke();
        }
    }

    /// <summary>
    /// The height that is reserved for the banner advertisement, in pixels. Until the banner's height is known, its last known height is
    /// reserved, so that the farm does not move when the banner appears.
    /// </summary>
    public float ReservedBannerHeight => HasRemoveAds ? 0 : _bannerHeight ?? Preferences.GetInt(LastHeightKey, DefaultHeight);

    public void ShowBanner()
    {
        EngineConsole.Log("[Banner] Attempt to show.");
        if (HasRemoveAds)
        {
            return;
        }

        _hasRequestedBanner = true;
        SetBannerPosition(BannerPosition.TopCenter);
        RunWhenStarted(static ads =>
        {
            // The player may have bought the removal of advertisements since.
            if (!HasRemoveAds)
            {
                ads.BannerAd!.Show();
            }
        });

        // If there is still no banner after a while, its space becomes free.
        Util.DelayedCall(ResponseTimeout, () => BannerHeight = _bannerHeight ?? 0);

        var store = GameServices.GetStoreManager();
        // The handler is removed first, so that it is registered only once if this method is called again.
        store.OnStoreUpdate -= Handle_OnStoreUpdate;
        store.OnStoreUpdate += Handle_OnStoreUpdate;
    }

    public void HideBanner()
    {
        _hasRequestedBanner = false;
        BannerHeight = 0;
        RunWhenStarted(static ads => ads.BannerAd!.Hide());
    }

    public void SetBannerPosition(BannerPosition position) => RunWhenStarted(ads => ads.BannerAd!.SetPosition(position));

    public void Handle_OnStoreUpdate(object? sender, EventArgs args)
    {
        if (HasRemoveAds)
        {
            HideBanner();
        }
    }

    private void HandleBannerMissing(object? sender, AdFailedEventArgsBase args) => BannerHeight = 0;

    private void HandleBannerShown(object? sender, BannerAdEventArgs args)
    {
        var isShownByGame = _hasRequestedBanner && !HasRemoveAds;
        BannerHeight = isShownByGame ? Ads!.BannerAd!.Height : 0;
        Preferences.SetInt(LastHeightKey, (int)MathF.Round(BannerHeight));
    }
}
