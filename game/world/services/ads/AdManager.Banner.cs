using Nexo;
using Vrelworks.Framework.Services.Advertising;

namespace Vrelworks.Orchado;

/// <summary>The banner over the farm, whose display makes room for it.</summary>
public partial class AdManager
{
    private const string LastHeight = "banner_height";
    private const int UsualHeight = 131;

    /// <summary>Developers try banners of their own, for which the farm makes no room.</summary>
    private bool _isBannerWanted;

    /// <summary>None until it is known whether there is a banner.</summary>
    private float? _bannerHeight;

    /// <summary>Raised when <see cref="BannerHeight"/> is another one.</summary>
    public event Action? OnBannerChanged;

    /// <summary>How much of the screen the banner takes at its upper edge.</summary>
    public float BannerHeight
    {
        get => _bannerHeight ?? 0;
        private set
        {
            if (_bannerHeight != value)
            {
                _bannerHeight = value;
                EngineConsole.Log($"[Banner] It takes {value:0} of the screen.");
                OnBannerChanged?.Invoke();
            }
        }
    }

    /// <summary>
    /// What is kept free for the banner from the first moment on: it comes after the first lessons, and later some seconds after the farm,
    /// which then need not move under the player's hand. Where none comes, nothing is kept free.
    /// </summary>
    public float RoomForBanner => HasRemoveAds ? 0 : _bannerHeight ?? Preferences.GetInt(LastHeight, UsualHeight);

    public void ShowBanner()
    {
        EngineConsole.Log("[Banner] Attempt to show.");
        if (HasRemoveAds)
        {
            return;
        }

        _isBannerWanted = true;
        SetBannerPosition(BannerPosition.TopCenter);
        WhenStarted(static ads =>
        {
            // The player may have bought the removal meanwhile.
            if (!HasRemoveAds)
            {
                ads.BannerAd!.Show();
            }
        });
        Util.DelayedCall(LongestSilence, () => BannerHeight = _bannerHeight ?? 0);
        var store = GameServices.GetStoreManager();
        store.OnStoreUpdate -= Handle_OnStoreUpdate;
        store.OnStoreUpdate += Handle_OnStoreUpdate;
    }

    public void HideBanner()
    {
        (_isBannerWanted, BannerHeight) = (false, 0);
        WhenStarted(static ads => ads.BannerAd!.Hide());
    }

    public void SetBannerPosition(BannerPosition position) => WhenStarted(ads => ads.BannerAd!.SetPosition(position));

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
        BannerHeight = _isBannerWanted && !HasRemoveAds ? Ads!.BannerAd!.Height : 0;
        Preferences.SetInt(LastHeight, (int)MathF.Round(BannerHeight));
    }
}
