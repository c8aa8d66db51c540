/*
 * Connects the shared loading and showing logic to the prestitial methods of the adapter. It
 * builds directly on the cacheable base class, so it offers no offer image, and it has no event
 * for low memory. The base class checks the slot and controls the order of steps, while the
 * overrides here make the single adapter call.
 */
namespace Vrelworks.Framework.Services.Advertising;

public class AdTypeApiPrestitialAd(AdvertisingService service, IAdvertisingInternalPrestitialAd internalAdapter, IAdSlotManager adSlotManager)
    : AdTypeApiCacheableAbstract<IAdvertisingInternalPrestitialAd>(service, internalAdapter, adSlotManager), IAdTypeApiPrestitialAd
{
    /// <summary>
    /// Loading is started by Precache, which returns nothing; success arrives here and failure in
    /// OnFailedToLoad.
    /// </summary>
    public event EventHandler<PrestitialAdEventArgs>? OnLoaded
    {
        add => Adapter.OnPrestitialAdLoaded += value;
        remove => Adapter.OnPrestitialAdLoaded -= value;
    }

    public event EventHandler<PrestitialAdFailedToLoadEventArgs>? OnFailedToLoad
    {
        add => Adapter.OnPrestitialAdFailedToLoad += value;
        remove => Adapter.OnPrestitialAdFailedToLoad -= value;
    }

    public event EventHandler<PrestitialAdEventArgs>? OnDisplayed
    {
        add => Adapter.OnPrestitialAdDisplayed += value;
        remove => Adapter.OnPrestitialAdDisplayed -= value;
    }

    public event EventHandler<PrestitialAdEventArgs>? OnClicked
    {
        add => Adapter.OnPrestitialAdClicked += value;
        remove => Adapter.OnPrestitialAdClicked -= value;
    }

    public event EventHandler<PrestitialAdFailedToDisplayEventArgs>? OnFailedToDisplay
    {
        add => Adapter.OnPrestitialAdFailedToDisplay += value;
        remove => Adapter.OnPrestitialAdFailedToDisplay -= value;
    }

    public event EventHandler<PrestitialAdEventArgs>? OnDismissed
    {
        add => Adapter.OnPrestitialAdDismissed += value;
        remove => Adapter.OnPrestitialAdDismissed -= value;
    }

    public event EventHandler<PrestitialAdEventArgs>? OnSkipped
    {
        add => Adapter.OnPrestitialAdSkipped += value;
        remove => Adapter.OnPrestitialAdSkipped -= value;
    }

    public override AdType Type => AdType.PrestitialAd;

    /// <summary>
    /// Changes only the wording of the log message in the inherited Destroy, which then ends in
    /// 'with AdSlot API.' instead of 'with Standard API.'; the steps stay the same.
    /// </summary>
    protected override string DestroyApiName => "AdSlot";

    /// <summary>
    /// Performs no check of its own, because the inherited Destroy has already obtained the slot.
    /// </summary>
    public override void DestroyAdFromAdSlot(string adSlot) => Adapter.DestroyPrestitialAd(adSlot);

    /// <summary>
    /// The guard works on this API object, so it sees the ads of whichever slot is active here.
    /// </summary>
    public IGuardFailedToDisplay CreateGuardFailedToDisplayZone(Action<bool, PrestitialAdEventArgs?, PrestitialAdFailedToDisplayEventArgs?> onFinalize) =>
        new GuardFailedToDisplayPrestitialAd(this, onFinalize);

    /// <summary>Logs that an ad is being shown. Omits the surface name, because prestitial ads do not have one.</summary>
    protected override void LogShow(string adSlot, string? surfaceName) => Log.Debug("[{0}] Showing Ad '{1}' with Standard API.", Type, adSlot);

    /// <summary>
    /// Drops the surface name, as the adapter method takes only a slot. The inherited overload
    /// Show(surfaceName) can still be called on this class, but its argument has no effect.
    /// </summary>
    protected override void ShowInternal(string adSlot, string? surfaceName) => Adapter.ShowPrestitialAd(adSlot);

    protected override void PrecacheInternal(string adSlot) => Adapter.PrecachePrestitialAd(adSlot);

    /// <summary>
    /// Decides the branch in ShowIfAvailableOrPrecache: true leads to ShowInternal, false to
    /// PrecacheInternal.
    /// </summary>
    protected override bool IsAvailableInternal(string adSlot) => Adapter.IsPrestitialAdAvailable(adSlot);

    protected override bool ExistsInternal(string adSlot) => Adapter.PrestitialAdExists(adSlot);
}
