/*
 * Gives the game its banner operations by forwarding them to an ad adapter. Show, Hide, Destroy,
 * SetPosition and Exists first ask CanApiExecutableFromAdType for a slot; if it refuses, they do
 * nothing or return false, and otherwise they pass that slot to the adapter. The events keep no
 * subscriber list here, because their accessors attach handlers directly to the adapter's events.
 */
using Quenza.Ads;

namespace Vrelworks.Framework.Services.Advertising;

public class AdTypeApiBannerAd(AdvertisingService service, IAdvertisingInternalBannerAd internalAdapter, IAdSlotManager adSlotManager)
    : AdTypeApiAbstract<IAdvertisingInternalBannerAd>(service, internalAdapter, adSlotManager), IAdTypeApiBannerAd
{
    public event EventHandler<BannerAdEventArgs>? OnDisplayed
    {
        add => Adapter.OnBannerAdDisplayed += value;
        remove => Adapter.OnBannerAdDisplayed -= value;
    }

    public event EventHandler<BannerAdEventArgs>? OnClicked
    {
        add => Adapter.OnBannerAdClicked += value;
        remove => Adapter.OnBannerAdClicked -= value;
    }

    public event EventHandler<BannerAdFailedToDisplayEventArgs>? OnFailedToDisplay
    {
        add => Adapter.OnBannerAdFailedToDisplay += value;
        remove => Adapter.OnBannerAdFailedToDisplay -= value;
    }

    public event EventHandler<BannerAdFailedMemoryThresholdEventArgs>? OnFailedMemoryThreshold
    {
        add => Adapter.OnBannerAdFailedMemoryThreshold += value;
        remove => Adapter.OnBannerAdFailedMemoryThreshold -= value;
    }

    public override AdType Type => AdType.BannerAd;

    /// <summary>
    /// Converted from the default ad size, without asking for a slot or the adapter, so it does not
    /// depend on a banner being on screen.
    /// </summary>
    public int Height => BannerUtils.DpToPixels(BannerUtils.GetDefaultAdSize().Height);

    /// <summary>
    /// Uses the slot it is given without the check, so a caller can destroy a slot that is not the
    /// active one.
    /// </summary>
    public override void DestroyAdFromAdSlot(string adSlot) => Adapter.DestroyBannerAd(adSlot);

    /// <summary>
    /// A refused call is dropped and the position is not kept for later, so the caller must set it
    /// again.
    /// </summary>
    public void SetPosition(BannerPosition position)
    {
        if (CanApiExecutableFromAdType(out var slot))
        {
            Log.Debug("[{0}] Setting '{1}' position to '{2}' with Standard API.", Type, slot, position);
            Adapter.SetPosition(slot, position, useSafeAreaOnly: true);
        }
    }

    public void Show()
    {
        // Runs before the check, so scheduled slots are dealt with even if showing is then
        // refused.
        DestroyScheduledAdSlots();
        if (CanApiExecutableFromAdType(out var slot))
        {
            Log.Debug("[{0}] Showing Ad '{1}' with Standard API.", Type, slot);
            Adapter.ShowBannerAd(slot);
        }
    }

    public void Hide()
    {
        DestroyScheduledAdSlots();
        if (CanApiExecutableFromAdType(out var slot))
        {
            Log.Debug("[{0}] Hiding Ad '{1}' with Standard API.", Type, slot);
            Adapter.HideBannerAd(slot);
        }
    }

    public void Destroy()
    {
        if (CanApiExecutableFromAdType(out var slot))
        {
            Log.Debug("[{0}] Destroying Ad '{1}' with Standard API.", Type, slot);
            // Must come before DestroyScheduledAdSlots below, so that this slot is not still on
            // the schedule and destroyed twice.
            UnscheduleToDestroyAdSlot(slot);
            Adapter.DestroyBannerAd(slot);
            DestroyScheduledAdSlots();
        }
    }

    public bool Exists() => CanApiExecutableFromAdType(out var slot) && Adapter.BannerAdExists(slot);
}
