using Outside;
using Outside.Advertising;
using Vrelworks.Framework.Core.Services.Base;

namespace Vrelworks.Framework.Services.Advertising;

public class AdvertisingService : AbstractService, IAdvertisingService
{
    private readonly IAdNetwork _network = Surroundings.AdNetwork;
    private bool _isSettled;

    public AdvertisingService()
    {
        BannerAd = new AdTypeApiBannerAd(_network);
        InterstitialAd = new AdTypeApiInterstitialAd(_network);
        RewardedAd = new AdTypeApiRewardedAd(_network);
    }

    public event EventHandler<SdkInitializedEventArgs>? OnSdkInitialized;

    public bool IsInitialized { get; private set; }

    public IAdTypeApiBannerAd BannerAd { get; }

    public IAdTypeApiInterstitialAd InterstitialAd { get; }

    public IAdTypeApiRewardedAd RewardedAd { get; }

    public void Awake()
    {
    }

    public void Start() => _network.Start(canShowAds =>
    {
        _isSettled = true;
        IsInitialized = canShowAds;
        OnSdkInitialized?.Invoke(this, new SdkInitializedEventArgs(canShowAds));
    });

    public void Destroy()
    {
    }

    public IGuardInitialization CreateGuardInitializationZone(Action<bool>? onContinue)
    {
        var guard = new GuardInitialization(this, onContinue);
        if (_isSettled)
        {
            onContinue?.Invoke(IsInitialized);
        }
        else
        {
            OnSdkInitialized += guard.Continue;
        }

        return guard;
    }

    private sealed class GuardInitialization(AdvertisingService service, Action<bool>? onContinue) : IGuardInitialization
    {
        public bool IsInitialized => service.IsInitialized;

        public void Continue(object? sender, SdkInitializedEventArgs args)
        {
            service.OnSdkInitialized -= Continue;
            onContinue?.Invoke(args.Success);
        }
    }
}
