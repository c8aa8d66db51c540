namespace Quenza.Ads;

/// <content>The plug-in's functions for dynamic ad placements and custom content.</content>
public static partial class NativeInterface
{
    /// <param name="maxAdWidth">The maximum width of the icon, or -1 for no limit. The same applies to the height.</param>
    public static NativeHandle CreateDAP(string? slotName, string? surfaceName, int maxAdWidth, int maxAdHeight) =>
        Create("createDAPView", Activity, slotName, surfaceName, maxAdWidth, maxAdHeight);

    public static void PrecacheDAP(NativeHandle ad) => CallWithAd(ad, "precacheDAP");

    /// <param name="x">The distance from the left edge of the screen, in device pixels.</param>
    /// <param name="y">The distance from the top edge of the screen, in device pixels.</param>
    public static void ShowDAPIcon(NativeHandle ad, int x, int y, int width, int height)
    {
        var placement = ad.NativeObject;
        if (placement != null)
        {
            CallStatic("showDAPIcon", Activity, placement, x, y, width, height);
        }
    }

    public static void HideDAPIcon(NativeHandle ad) => CallWithAd(ad, "hideDAPIcon");

    public static void DestroyDAP(NativeHandle ad) => CallWithAd(ad, "destroyDAP");

    public static NativeHandle CreateCustomContentLoader() => Create("createCustomContentLoader");

    public static void LoadCustomContent(NativeHandle loader, string? adSlotName)
    {
        var nativeObject = loader.NativeObject;
        if (nativeObject != null)
        {
            CallStatic("loadCustomContent", Activity, nativeObject, adSlotName);
        }
    }

    public static void DestroyCustomContentLoader(NativeHandle loader) => CallWithAd(loader, "destroyCustomContentLoader");

    /// <summary>
    /// Destroys the custom content with the given ID. Content must be destroyed separately from the loader that loaded it.
    /// </summary>
    public static void DestroyCustomContent(string? lineItemId) => CallStatic("destroyCustomContent", lineItemId);

    public static void TrackDisplayedCustomContent(string? lineItemId) => CallStatic("trackDisplayedCustomContent", lineItemId);

    public static void TrackFailedToDisplayCustomContent(string? lineItemId, string? errorMessage) =>
        CallStatic("trackFailedToDisplayCustomContent", lineItemId, errorMessage);

    public static void HandleAndTrackClickedCustomContent(string? lineItemId, string? url) =>
        CallStatic("trackAndHandleClickedCustomContent", lineItemId, url);

    public static void TrackClickedCustomContent(string? lineItemId, string? url) =>
        CallStatic("trackClickedCustomContent", lineItemId, url);
}
