/*
 * Lets the game handle custom content by slot name and passes the events of the loaders on to
 * events of the manager. ConstructCustomContent must run first, because it sets the registry and
 * the factory that connects a new loader. Creation goes through GetOrCreateAd, while lookup and
 * destruction use the registry directly.
 */
namespace Quenza.Ads;

/// <content>Custom content: advertisements that the game draws itself.</content>
public sealed partial class QADEManager
{
    private const string EmptySlotWarning = "CustomContentLoader: null or empty Ad Slot.";

    public AdEvent<object?, CustomContentLoader.ContentLoadedEventArgs> OnCustomContentFailedToLoad { get; } = new();

    public AdEvent<object?, CustomContentLoader.ContentLoadedEventArgs> OnCustomContentLoaded { get; } = new();

    public AdEvent<object?, CustomContentLoader.ClickEventArgs> OnCustomContentFailedHandleClick { get; } = new();

    public AdEvent<object?, CustomContentLoader.ClickEventArgs> OnCustomContentHandledClick { get; } = new();

    /// <summary>
    /// Static, so all managers share it, but the factory connects loaders to the manager that ran
    /// ConstructCustomContent.
    /// </summary>
    private static AdRegistry<CustomContentLoader>? CustomContentLoaders { get; set; }

    public void CreateCustomContentLoader(string? adSlot) => GetOrCreateAd(CustomContentLoaders, adSlot, EmptySlotWarning);

    public CustomContentLoader? CreateCustomContentIfNotExists(string? adSlot) =>
        GetOrCreateAd(CustomContentLoaders, adSlot, EmptySlotWarning);

    public void LoadCustomContentLoader(string? adSlot) => CreateCustomContentIfNotExists(adSlot)?.loadCustomContent(adSlot);

    public bool IsCustomContentExists(string? adSlot) => GetCustomContentLoader(adSlot) != null;

    /// <summary>
    /// Returns null without a warning for an empty slot or before the registry is set.
    /// </summary>
    public CustomContentLoader? GetCustomContentLoader(string? adSlot) =>
        string.IsNullOrEmpty(adSlot) ? null : CustomContentLoaders?.Find(adSlot);

    /// <summary>Destroys the loader of a slot. Content that has been loaded remains usable.</summary>
    public void DestroyCustomContentLoader(string? adSlot)
    {
        if (IsCustomContentExists(adSlot))
        {
            // The check above is true only if the registry is set and the slot is not empty, which
            // justifies both null-forgiving operators.
            CustomContentLoaders!.Destroy(adSlot!);
        }
    }

    private void ConstructCustomContent() => CustomContentLoaders = new AdRegistry<CustomContentLoader>(_ =>
    {
        // The factory ignores the slot, because a loader first receives it in loadCustomContent.
        var loader = new NativeCustomContentLoader();
        loader.ContentFailedToLoad += OnCustomContentFailedToLoad.Invoke;
        loader.ContentLoaded += OnCustomContentLoaded.Invoke;
        loader.FailedHandleClick += OnCustomContentFailedHandleClick.Invoke;
        loader.HandledClick += OnCustomContentHandledClick.Invoke;
        return loader;
    });
}
