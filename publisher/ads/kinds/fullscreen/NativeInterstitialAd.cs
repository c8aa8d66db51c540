/*
 * Connects one native interstitial ad to the events that the game sees. The constructor creates
 * the native object and registers the ad under its handle, by which RaiseEventForNativeJsonMessage
 * finds it again for each message. HandleMessage then raises the event that belongs to the message
 * type. AdLoaded and AdDisplayed messages depend on each other: the creative type stored by the
 * first decides whether the second opens the consent dialog.
 */
namespace Quenza.Ads;

/// <summary>The interstitial ad of one slot, backed by a plug-in object.</summary>
internal sealed class NativeInterstitialAd : AdBase, InterstitialAd
{
    private const string Tag = "NativeInterstitialAd: ";
    private static readonly WeakReferenceMap<NativeInterstitialAd> Ads = new();

    /// <summary>
    /// The base constructor runs first, so the native object exists before the ad is registered
    /// under its handle.
    /// </summary>
    public NativeInterstitialAd(string? slotName)
        : base(slotName, NativeInterface.CreateInterstitialAd(slotName)) => Ads.Set(Handle, this);

    public event EventHandler<AdEventArgs>? AdLoaded;

    public event EventHandler<AdEventArgs>? AdDisplayed;

    public event EventHandler<AdEventArgs>? AdClicked;

    public event EventHandler<AdEventArgs>? AdFailedToDisplay;

    public event EventHandler<AdEventArgs>? AdFailedMemoryThreshold;

    public event EventHandler<AdEventArgs>? AdDismissed;

    public event EventHandler<EventArgs>? AdSkipped;

    /// <summary>The creative type of the most recently loaded ad.</summary>
    public string? AdCreativeType { get; private set; }

    /// <summary>
    /// Asks the plug-in on each read, as do the two properties below, so the answer can change
    /// between two reads.
    /// </summary>
    public bool Available => NativeInterface.InterstitialAdIsAvailable(Handle);

    public BrandedHudIcon? BrandedHudIcon => NativeInterface.InterstitialAdBrandedHudIcon(Handle);

    public string? OfferImageUrl => NativeInterface.InterstitialAdOfferImageUrl(Handle);

    protected override string LeakWarning => Tag + "Dispose() has not been called. This NativeInterstitialAd object is leaking.";

    public static void RaiseEventForNativeJsonMessage(string text, FullScreenAdMessageType type)
    {
        var message = NativeAdMessage.CreateFromJson(text);
        var ad = Ads.FindByHashCode(message?.objectHashCode);
        // An unreadable message and an unregistered ad end in the same warning, and neither raises
        // an event.
        if (message == null || ad == null)
        {
            AdLogger.Warning(Tag + "RaiseEventForNativeJsonMessage: NativeInterstitialAd handle not found.");
            return;
        }

        ad.HandleMessage(message, type);
    }

    public void Precache() => NativeInterface.PrecacheInterstitialAd(Handle);

    public void Show(string? surfaceName) => NativeInterface.ShowInterstitialAd(Handle, surfaceName);

    protected override void ReleaseNativeObject()
    {
        NativeInterface.DestroyInterstitialAd(Handle);
        Ads.Remove(Handle);
    }

    private void HandleMessage(NativeAdMessage message, FullScreenAdMessageType type)
    {
        switch (type)
        {
            case FullScreenAdMessageType.AdLoaded:
                Raise(AdLoaded, new AdEventArgs(message.loadedAdDetails));
                // Kept for the AdDisplayed message that follows. AdLoaded handlers run before this
                // line and still see the type of the previous load, or null on the first one.
                AdCreativeType = message.adCreativeType;
                break;
            case FullScreenAdMessageType.AdDisplayed:
                Raise(AdDisplayed, new AdEventArgs(message.surfaceName));
                // Comes after AdDisplayed, so that the game sees the ad open before it closes. For
                // a consent placeholder, AdDismissed is raised when the dialog closes or fails,
                // with the surface name of this message. For other ads the callback is not run,
                // and AdDismissed waits for a message of its own.
                ConsentDialog.ShowIfConsentAd(
                    AdCreativeType,
                    warningPrefix: Tag + "Failed to call ShowFirstLayer. Error: ",
                    onClosed: () => Raise(AdDismissed, new AdEventArgs(message.surfaceName)));
                break;
            case FullScreenAdMessageType.AdClicked:
                Raise(AdClicked, new AdEventArgs(message.surfaceName));
                break;
            case FullScreenAdMessageType.AdDismissed:
                Raise(AdDismissed, new AdEventArgs(message.surfaceName));
                break;
            case FullScreenAdMessageType.AdSkipped:
                Raise(AdSkipped, EventArgs.Empty);
                break;
            case FullScreenAdMessageType.AdFailedToDisplay:
                Raise(AdFailedToDisplay, new AdEventArgs(message.surfaceName));
                break;
            case FullScreenAdMessageType.AdFailedToLoad:
                // This event is not declared in this class but inherited, so it has to be raised
                // through the base class.
                OnAdFailedToLoad();
                break;
            case FullScreenAdMessageType.AdFailedMemoryThreshold:
                Raise(AdFailedMemoryThreshold, new AdEventArgs(message.surfaceName, message.stage));
                break;
            default:
                AdLogger.Warning(Tag + "NativeInterstitialAd RaiseEventForNativeJsonMessage: Invalid NativeMessageType");
                break;
        }
    }
}
