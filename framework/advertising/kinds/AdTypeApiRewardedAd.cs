/*
 * Connects the shared loading, showing and offer image logic to the rewarded methods of the
 * adapter, and adds reward validation events and offer notifications. Showing runs from the base
 * class, which checks the slot, to ShowInternal and the adapter. What happens next is reported by
 * events only, so code that grants a reward has to listen to them and not to the return value of a
 * show call.
 */
namespace Vrelworks.Framework.Services.Advertising;

public class AdTypeApiRewardedAd(AdvertisingService service, IAdvertisingInternalRewardedAd internalAdapter, IAdSlotManager adSlotManager)
    : AdTypeApiOfferImageAbstract<IAdvertisingInternalRewardedAd>(service, internalAdapter, adSlotManager), IAdTypeApiRewardedAd
{
    /// <summary>
    /// Reports the validation result separately from OnDismissed. Nothing here puts the two in
    /// order, so a handler should not assume that one has run before the other.
    /// </summary>
    public event EventHandler<RewardedAdCreditSuccessEventArgs>? OnCreditValidationSuccess
    {
        add => Adapter.OnCreditValidationSuccess += value;
        remove => Adapter.OnCreditValidationSuccess -= value;
    }

    /// <summary>
    /// The counterpart of OnCreditValidationSuccess; a listener that waits for a validation result
    /// needs both.
    /// </summary>
    public event EventHandler<RewardedAdCreditFailureEventArgs>? OnCreditValidationFailure
    {
        add => Adapter.OnCreditValidationFailure += value;
        remove => Adapter.OnCreditValidationFailure -= value;
    }

    public event EventHandler<RewardedAdEventArgs>? OnLoaded
    {
        add => Adapter.OnRewardedAdLoaded += value;
        remove => Adapter.OnRewardedAdLoaded -= value;
    }

    public event EventHandler<RewardedAdFailedToLoadEventArgs>? OnFailedToLoad
    {
        add => Adapter.OnRewardedAdFailedToLoad += value;
        remove => Adapter.OnRewardedAdFailedToLoad -= value;
    }

    public event EventHandler<RewardedAdEventArgs>? OnDisplayed
    {
        add => Adapter.OnRewardedAdDisplayed += value;
        remove => Adapter.OnRewardedAdDisplayed -= value;
    }

    public event EventHandler<RewardedAdEventArgs>? OnClicked
    {
        add => Adapter.OnRewardedAdClicked += value;
        remove => Adapter.OnRewardedAdClicked -= value;
    }

    /// <summary>
    /// Low memory has its own event, OnFailedMemoryThreshold, so listening here alone does not
    /// cover that case.
    /// </summary>
    public event EventHandler<RewardedAdFailedToDisplayEventArgs>? OnFailedToDisplay
    {
        add => Adapter.OnRewardedAdFailedToDisplay += value;
        remove => Adapter.OnRewardedAdFailedToDisplay -= value;
    }

    public event EventHandler<RewardedAdEventArgs>? OnDismissed
    {
        add => Adapter.OnRewardedAdDismissed += value;
        remove => Adapter.OnRewardedAdDismissed -= value;
    }

    public event EventHandler<RewardedAdFailedMemoryThresholdEventArgs>? OnFailedMemoryThreshold
    {
        add => Adapter.OnRewardedAdFailedMemoryThreshold += value;
        remove => Adapter.OnRewardedAdFailedMemoryThreshold -= value;
    }

    public override AdType Type => AdType.RewardedAd;

    /// <summary>
    /// Goes through the slot check but neither destroys scheduled slots nor asks whether an ad is
    /// loaded. When the check refuses, the notification is lost without a result or a log message
    /// from this method.
    /// </summary>
    public void Notify(RewardedAdNotificationType flags, string? surfaceName)
    {
        if (CanApiExecutableFromAdType(out var slot))
        {
            Log.Debug("[{0}] Notifying '{1}' Flags='{2}' SurfaceName='{3}' with Standard API.", Type, slot, flags, surfaceName);
            Adapter.Notify(slot, flags, surfaceName);
        }
    }

    /// <summary>
    /// The slot comes from the caller and may differ from the active one.
    /// </summary>
    public override void DestroyAdFromAdSlot(string adSlot) => Adapter.DestroyRewardedAd(adSlot);

    /// <summary>
    /// Supplies the URL for all three offer image methods of the base class; null means that the
    /// adapter has no URL to give.
    /// </summary>
    protected override string? GetOfferImageUrlFromAdSlot(string adSlot) => Adapter.GetRewardedAdOfferImageUrl(adSlot);

    /// <summary>
    /// Every call returns a separate guard with its own callback, although all of them use this API
    /// object.
    /// </summary>
    public IGuardFailedToDisplay CreateGuardFailedToDisplayZone(Action<bool, RewardedAdEventArgs?, RewardedAdFailedToDisplayEventArgs?> onFinalize) =>
        new GuardFailedToDisplayRewardedAd(this, onFinalize);

    /// <summary>
    /// Reached only after the base class has logged the request and obtained a slot; it does not
    /// test availability again.
    /// </summary>
    protected override void ShowInternal(string adSlot, string? surfaceName) => Adapter.ShowRewardedAd(adSlot, surfaceName);

    protected override void PrecacheInternal(string adSlot) => Adapter.PrecacheRewardedAd(adSlot);

    protected override bool IsAvailableInternal(string adSlot) => Adapter.IsRewardedAdAvailable(adSlot);

    protected override bool ExistsInternal(string adSlot) => Adapter.RewardedAdExists(adSlot);
}
