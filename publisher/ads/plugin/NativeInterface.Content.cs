namespace Quenza.Ads;

/// <content>Ads that take their place within the game.</content>
public static partial class NativeInterface
{
    /// <param name="maxAdWidth">Of the icon; -1 for no limit, as for the height.</param>
    public static NativeHandle CreateDAP(string? slotName, string? surfaceName, int maxAdWidth, int maxAdHeight) =>
        Create("createDAPView", Activity, slotName, surfaceName, maxAdWidth, maxAdHeight);

    public static void PrecacheDAP(NativeHandle ad) => CallAbout(ad, "precacheDAP");

    /// <param name="x">From the left edge of the screen, in its pixels.</param>
    /// <param name="y">From its upper edge.</param>
    public static void ShowDAPIcon(NativeHandle ad, int x, int y, int width, int height)
    {
        if (ad.NativeObject is { } placement)
        {
            CallStatic("showDAPIcon", Activity, placement, x, y, width, height);
        }
    }

    public static void HideDAPIcon(NativeHandle ad) => CallAbout(ad, "hideDAPIcon");

    public static void DestroyDAP(NativeHandle ad) => CallAbout(ad, "destroyDAP");

    public static NativeHandle CreateCustomContentLoader() => Create("createCustomContentLoader");

    public static void LoadCustomContent(NativeHandle loader, string? adSlotName)
    {
        if (loader.NativeObject is { } nativeObject)
        {
            CallStatic("loadCustomContent", Activity, nativeObject, adSlotName);
        }
    }

    public static void DestroyCustomContentLoader(NativeHandle loader) => CallAbout(loader, "destroyCustomContentLoader");

    /// <summary>Items are known by their ids alone, so they outlive their loader.</summary>
    public static void DestroyCustomContent(string? lineItemId) => CallStatic("destroyCustomContent", lineItemId);

    public static void TrackDisplayedCustomContent(string? lineItemId) => CallStatic("trackDisplayedCustomContent", lineItemId);

    public static void TrackFailedToDisplayCustomContent(string? lineItemId, string? errorMessage) =>
        CallStatic("trackFailedToDisplayCustomContent", lineItemId, errorMessage);

    public static void HandleAndTrackClickedCustomContent(string? lineItemId, string? url) =>
        CallStatic("trackAndHandleClickedCustomContent", lineItemId, url);

    public static void TrackClickedCustomContent(string? lineItemId, string? url) => CallStatic("trackClickedCustomContent", lineItemId, url);
}
