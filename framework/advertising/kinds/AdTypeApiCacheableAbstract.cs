/*
 * Fixes the sequence of showing, loading and destroying an ad, and leaves the adapter calls to
 * abstract methods that subclasses supply. Public methods obtain a slot from
 * CanApiExecutableFromAdType and hand it to the matching Internal method, which can therefore rely
 * on having a slot that passed the check.
 */
namespace Vrelworks.Framework.Services.Advertising;

/// <summary>Base class of the APIs for full-screen ads, which must be loaded before they are shown.</summary>
public abstract class AdTypeApiCacheableAbstract<TAdapter>(AdvertisingService service, TAdapter internalAdapter, IAdSlotManager adSlotManager)
    : AdTypeApiAbstract<TAdapter>(service, internalAdapter, adSlotManager), IAdTypeApiCacheable
    where TAdapter : class
{
    /// <summary>The name of this API for the log message that is written when an ad is destroyed.</summary>
    protected virtual string DestroyApiName => "Standard";

    public void Show() => Show(surfaceName: null);

    /// <param name="surfaceName">The place in the game where the ad is shown.</param>
    public void Show(string? surfaceName)
    {
        // Stands outside the check, so the clean-up also happens when the show request is refused.
        DestroyScheduledAdSlots();
        if (CanApiExecutableFromAdType(out var slot))
        {
            LogShow(slot, surfaceName);
            ShowInternal(slot, surfaceName);
        }
    }

    public void Precache()
    {
        DestroyScheduledAdSlots();
        if (CanApiExecutableFromAdType(out var slot))
        {
            Log.Debug("[{0}] Precaching Ad '{1}' with Standard API.", Type, slot);
            PrecacheInternal(slot);
        }
    }

    /// <summary>
    /// False has two meanings: the check refused, or the adapter has no ad ready in the slot.
    /// </summary>
    public bool IsAvailable() => CanApiExecutableFromAdType(out var slot) && IsAvailableInternal(slot);

    public bool Exists() => CanApiExecutableFromAdType(out var slot) && ExistsInternal(slot);

    public void Destroy()
    {
        if (CanApiExecutableFromAdType(out var slot))
        {
            Log.Debug("[{0}] Destroying Ad '{1}' with {2} API.", Type, slot, DestroyApiName);
            // Unscheduling comes first, so that the final DestroyScheduledAdSlots call does not
            // meet a slot that was just destroyed.
            UnscheduleToDestroyAdSlot(slot);
            DestroyAdFromAdSlot(slot);
            DestroyScheduledAdSlots();
        }
    }

    public bool ShowIfAvailableOrPrecache() => ShowIfAvailableOrPrecache(surfaceName: null);

    /// <summary>
    /// True means that Show was called, not that the ad appeared, since Show returns nothing. With
    /// no ad ready, the first call starts loading and returns false; a later call can show the ad.
    /// </summary>
    public bool ShowIfAvailableOrPrecache(string? surfaceName)
    {
        // Without this early exit, a refused call would make IsAvailable return false and go on to
        // Precache, which destroys scheduled slots before its own check.
        if (!CanApiExecutableFromAdType(out _))
        {
            return false;
        }

        if (IsAvailable())
        {
            Show(surfaceName);
            return true;
        }

        Precache();
        return false;
    }

    protected virtual void LogShow(string adSlot, string? surfaceName) =>
        Log.Debug("[{0}] Showing Ad '{1}' SurfaceName='{2}' with Standard API.", Type, adSlot, surfaceName);

    protected abstract void ShowInternal(string adSlot, string? surfaceName);

    protected abstract void PrecacheInternal(string adSlot);

    protected abstract bool IsAvailableInternal(string adSlot);

    protected abstract bool ExistsInternal(string adSlot);
}
