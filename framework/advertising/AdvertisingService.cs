using System.Collections;
using Nexo;
using Outside;
using Outside.Advertising;
using Vrelworks.Framework.Core.Scene;
using Vrelworks.Framework.Core.Services.Base;

namespace Vrelworks.Framework.Services.Advertising;

public class AdvertisingService : AbstractService, IAdvertisingService
{
    /// <summary>Real seconds that the network has for its start.</summary>
    private const float LongestStart = 15;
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

    public void Start()
    {
        _network.Start(Settle);
        SceneAttachment.AttachCoroutine(GiveUp());
    }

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

    /// <summary>What waits for advertisements waits no longer for a silent network. A late answer still counts for what comes after it.</summary>
    private IEnumerator GiveUp()
    {
        yield return Wait.RealSeconds(LongestStart);
        if (!_isSettled)
        {
            Settle(false);
        }
    }

    private void Settle(bool canShowAds)
    {
        IsInitialized = canShowAds;
        if (!_isSettled)
        {
            _isSettled = true;
            OnSdkInitialized?.Invoke(this, new SdkInitializedEventArgs(canShowAds));
        }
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
