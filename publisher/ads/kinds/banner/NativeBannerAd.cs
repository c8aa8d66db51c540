/*
 * Places a banner on the screen, has the plug-in create it, and turns the plug-in's messages into
 * C# events. CreateAtPosition calculates pixel coordinates from fresh screen measurements, whereas
 * the public constructor takes them as given. Both end in the private constructor, which creates
 * the plug-in object and then registers the banner in ExistingBanners. An incoming message is
 * parsed, matched to a registered banner by its hash code, and raised as an event by
 * HandleMessage. Disposing a banner destroys its plug-in object and ends the registration.
 */
namespace Quenza.Ads;

/// <summary>A banner that covers part of the game. The plug-in loads and draws the ad.</summary>
public interface BannerAd : IDisposable
{
    /// <summary>
    /// Code that holds only a BannerAd cannot subscribe to AdFailedToLoad, because that event is
    /// declared in AdBase and not in this interface.
    /// </summary>
    event EventHandler<AdEventArgs>? AdLoaded;

    event EventHandler<AdEventArgs>? AdDisplayed;

    event EventHandler<AdEventArgs>? AdClicked;

    event EventHandler<AdEventArgs>? AdFailedToDisplay;

    event EventHandler<AdEventArgs>? AdFailedMemoryThreshold;

    string? SlotName { get; }

    void Show();

    void Hide();

    void SetPosition(int x, int y, int bannerWidth, int bannerHeight);
}

/// <summary>The banner of one slot, backed by a plug-in object.</summary>
internal sealed class NativeBannerAd : AdBase, BannerAd
{
    private const string LOG_TAG = "NativeBannerAd";
    private static readonly WeakReferenceMap<NativeBannerAd> ExistingBanners = new();

    /// <param name="x">The distance from the left edge of the screen, in pixels.</param>
    /// <param name="y">The distance from the top edge of the screen, in pixels.</param>
    public NativeBannerAd(string? slotName, AdSize? adSize, int x, int y)
        : this(slotName, x, y, adSize ?? BannerUtils.GetDefaultAdSize())
    {
    }

    /// <summary>
    /// Takes a size that is already resolved, because the plug-in object is created in the call to
    /// the base constructor, before this body runs.
    /// </summary>
    private NativeBannerAd(string? slotName, int x, int y, AdSize size)
        : base(slotName, Create(slotName, size, x, y))
    {
        BannerWidth = size.Width;
        BannerHeight = size.Height;
        // Until this entry exists, RaiseEventForNativeJsonMessage cannot find the banner and drops
        // its messages with a warning.
        ExistingBanners.Set(Handle, this);
    }

    public event EventHandler<AdEventArgs>? AdLoaded;

    public event EventHandler<AdEventArgs>? AdDisplayed;

    public event EventHandler<AdEventArgs>? AdClicked;

    public event EventHandler<AdEventArgs>? AdFailedToDisplay;

    public event EventHandler<AdEventArgs>? AdFailedMemoryThreshold;

    /// <summary>
    /// The values are explicit, so reordering the members does not change the numbers.
    /// </summary>
    public enum NativeMessageType
    {
        AdLoaded = 0,
        AdDisplayed = 1,
        AdClicked = 2,
        AdFailedToDisplay = 3,
        AdFailedToLoad = 4,
        AdFailedMemoryThreshold = 5,
    }

    /// <summary>The requested width, in dp.</summary>
    public int BannerWidth { get; }

    /// <summary>The requested height, in dp.</summary>
    public int BannerHeight { get; }

    protected override string LeakWarning => $"{LOG_TAG}: Dispose() has not been called. This NativeBannerAd object is leaking.";

    /// <summary>Creates a banner at the centre of a screen edge, or in the centre of the screen.</summary>
    public static NativeBannerAd CreateAtPosition(string slotName, AdSize? adSize, BannerPosition position, bool useSafeAreaOnly)
    {
        // Updates the measurements that the other methods of BannerUtils return. A point is the same as a pixel.
        BannerUtils.GetScreenInfo(useSafeAreaOnly);
        var size = adSize ?? BannerUtils.GetDefaultAdSize();
        // The size is in dp but the position is in pixels, so it is converted for the calculation
        // only. If the conversion returns null, the banner counts as 0 × 0 here.
        var sizeInPixels = BannerUtils.GetBannerWidthAndHeightInPixels(size.Width, size.Height) ?? new AdSize();
        // The limit keeps x from becoming negative when the banner is wider than the screen.
        var width = Math.Min(BannerUtils.ScreenWidthInPoints(), sizeInPixels.Width);
        var height = sizeInPixels.Height;

        // On a screen 1080 pixels wide, a banner of 960 pixels gets x = 540 - 480 = 60.
        var x = (BannerUtils.ScreenWidthInPoints() / 2) - (width / 2);
        // Only Middle and Top have their own case; other positions use the bottom edge. With a
        // screen height of 1920, a banner height of 150 and a bottom offset of 80, y is 960 - 75 =
        // 885 for Middle and 1920 - 150 - 80 = 1690 for the bottom.
        var y = position switch
        {
            BannerPosition.Middle => (BannerUtils.ScreenHeightInPoints() / 2) - (height / 2),
            BannerPosition.Top => BannerUtils.SafeAreaTopOffset(),
            _ => BannerUtils.ScreenHeightInPoints() - height - BannerUtils.SafeAreaBottomOffset(),
        };
        AdLogger.Info($"GetAdPosition Banner X {x} Y {y} Width {width} Height {height}");
        return new NativeBannerAd(slotName, size, x, y);
    }

    public static void RaiseEventForNativeJsonMessage(string text, NativeMessageType type)
    {
        var message = NativeAdMessage.CreateFromJson(text);
        // A null message gives a null hash code, so the check below covers both a missing message
        // and an unknown banner.
        var banner = ExistingBanners.FindByHashCode(message?.objectHashCode);
        if (message == null || banner == null)
        {
            AdLogger.Warning($"{LOG_TAG}: RaiseEventForNativeJsonMessage() NativeBannerAd handle not found.");
            return;
        }

        banner.HandleMessage(message, type);
    }

    /// <summary>
    /// Moves only the plug-in's banner. BannerWidth and BannerHeight keep the size requested at
    /// creation.
    /// </summary>
    public void SetPosition(int x, int y, int bannerWidth, int bannerHeight)
    {
        AdLogger.Info($"{LOG_TAG}: Set Banner Position x {x} y {y} bannerWidth {bannerWidth} bannerHeight {bannerHeight}");
        NativeInterface.SetBannerAdPosition(Handle, x, y, bannerWidth, bannerHeight);
    }

    public void Show() => NativeInterface.ShowBannerAd(Handle);

    public void Hide() => NativeInterface.HideBannerAd(Handle);

    /// <summary>
    /// Called by Dispose, not by the finaliser. The entry is removed last, so the banner can still
    /// be found while the plug-in destroys its object.
    /// </summary>
    protected override void ReleaseNativeObject()
    {
        NativeInterface.DestroyBannerAd(Handle);
        ExistingBanners.Remove(Handle);
    }

    /// <summary>
    /// Static because it supplies an argument to the base constructor, where the instance cannot be
    /// used yet.
    /// </summary>
    private static NativeHandle Create(string? slotName, AdSize size, int x, int y)
    {
        AdLogger.Info($"{LOG_TAG}: Create Banner x {x} y {y} ad width {size.Width} ad height {size.Height}");
        return NativeInterface.CreateBannerAd(slotName, x, y, size.Width, size.Height);
    }

    private void HandleMessage(NativeAdMessage message, NativeMessageType type)
    {
        switch (type)
        {
            case NativeMessageType.AdLoaded:
                Raise(AdLoaded, new AdEventArgs(message.loadedAdDetails));
                break;
            case NativeMessageType.AdDisplayed:
                Raise(AdDisplayed, new AdEventArgs(message.surfaceName));
                break;
            case NativeMessageType.AdClicked:
                Raise(AdClicked, new AdEventArgs(message.surfaceName));
                break;
            case NativeMessageType.AdFailedToDisplay:
                Raise(AdFailedToDisplay, new AdEventArgs(message.surfaceName));
                break;
            // This event carries no data from the message, so it goes through the base class,
            // which raises it with empty arguments.
            case NativeMessageType.AdFailedToLoad:
                OnAdFailedToLoad();
                break;
            case NativeMessageType.AdFailedMemoryThreshold:
                Raise(AdFailedMemoryThreshold, new AdEventArgs(message.surfaceName, message.stage));
                break;
            default:
                AdLogger.Warning($"{LOG_TAG}: RaiseEventForNativeJsonMessage: Invalid NativeMessageType");
                break;
        }
    }
}
