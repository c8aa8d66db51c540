/*
 * Loads and destroys custom content through an ad adapter, one slot at a time. There is no Show
 * method, because the game does the drawing, and so the interface extends only the slot management
 * and not the common ad operations. Load and Destroy act on the slot that
 * CanApiExecutableFromAdType returns, and do nothing if it refuses.
 */
namespace Vrelworks.Framework.Services.Advertising;

/// <summary>Loads advertisements that the game draws itself. They remain available while all other kinds are disabled.</summary>
public interface ICustomContentApi : IAdSlotManageable
{
    /// <summary>
    /// Load returns nothing, so a caller should subscribe to this event and OnLoaded before calling
    /// it.
    /// </summary>
    event EventHandler<CustomContentFailedToLoadEventArgs>? OnFailedToLoad;

    event EventHandler<CustomContentLoadEventArgs>? OnLoaded;

    event EventHandler<CustomContentFailedHandleClickEventArgs>? OnFailedHandleClick;

    event EventHandler<CustomContentHandleClickEventArgs>? OnHandleClick;

    void Load();

    void Destroy();

    bool Exists();
}

public class CustomContentApi(AdvertisingService service, IAdvertisingInternalCustomContent internalAdapter, IAdSlotManager adSlotManager)
    : AdTypeApiAbstract<IAdvertisingInternalCustomContent>(service, internalAdapter, adSlotManager), ICustomContentApi
{
    public event EventHandler<CustomContentFailedToLoadEventArgs>? OnFailedToLoad
    {
        add => Adapter.OnCustomContentFailedToLoad += value;
        remove => Adapter.OnCustomContentFailedToLoad -= value;
    }

    public event EventHandler<CustomContentLoadEventArgs>? OnLoaded
    {
        add => Adapter.OnCustomContentLoaded += value;
        remove => Adapter.OnCustomContentLoaded -= value;
    }

    public event EventHandler<CustomContentFailedHandleClickEventArgs>? OnFailedHandleClick
    {
        add => Adapter.OnCustomContentFailedHandleClick += value;
        remove => Adapter.OnCustomContentFailedHandleClick -= value;
    }

    public event EventHandler<CustomContentHandleClickEventArgs>? OnHandleClick
    {
        add => Adapter.OnCustomContentHandleClick += value;
        remove => Adapter.OnCustomContentHandleClick -= value;
    }

    public override AdType Type => AdType.CustomContent;

    /// <summary>
    /// Makes the same adapter call as Destroy, but for a given slot and without check or log
    /// message.
    /// </summary>
    public override void DestroyAdFromAdSlot(string adSlot) => Adapter.DestroyCustomContent(adSlot);

    /// <summary>
    /// Loading is the adapter's precache operation. Unlike Precache of the full-screen kinds, it
    /// leaves scheduled slots alone.
    /// </summary>
    public void Load()
    {
        if (CanApiExecutableFromAdType(out var slot))
        {
            Log.Debug("[{0}] Loading Ad '{1}' with Standard API.", Type, slot);
            Adapter.PrecacheCustomContent(slot);
        }
    }

    /// <summary>
    /// Does not touch the schedule of slots to destroy, whereas Destroy for banners and full-screen
    /// ads removes its slot from it.
    /// </summary>
    public void Destroy()
    {
        if (CanApiExecutableFromAdType(out var slot))
        {
            Log.Debug("[{0}] Destroying Ad '{1}' with Standard API.", Type, slot);
            Adapter.DestroyCustomContent(slot);
        }
    }

    /// <summary>
    /// The adapter is asked only if the check grants a slot, so false can also mean that the check
    /// refused.
    /// </summary>
    public bool Exists() => CanApiExecutableFromAdType(out var slot) && Adapter.CustomContentExists(slot);
}
