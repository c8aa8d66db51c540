/*
 * Connects one native prestitial ad to the events that the game sees. Messages arrive in
 * RaiseEventForNativeJsonMessage, which finds the ad by its handle's hash code and lets
 * HandleMessage raise the event. Events declared here go through raiseEvent, while the display,
 * click, display failure and memory threshold events are raised by methods of the base class.
 * OnAdDisplayed is overridden to add the consent dialog, using the creative type that the last
 * AdLoaded message stored.
 */
namespace Quenza.Ads;

/// <summary>The prestitial ad of one slot, backed by a plug-in object.</summary>
internal sealed class NativePrestitialAd : AdEventBase, PrestitialAd
{
    private static readonly WeakReferenceMap<NativePrestitialAd> Ads = new();

    public NativePrestitialAd(string? slotName)
        : base(slotName, NativeInterface.CreatePrestitialAd(slotName)) => Ads.Set(Handle, this);

    public event EventHandler<EventArgs>? AdLoaded;

    public event EventHandler<EventArgs>? AdDismissed;

    public event EventHandler<EventArgs>? AdSkipped;

    public event EventHandler<EventArgs>? AdFailedToLoad;

    /// <inheritdoc cref="NativeInterstitialAd.AdCreativeType"/>
    public string? AdCreativeType { get; private set; }

    public bool Available => NativeInterface.PrestitialAdIsAvailable(Handle);

    protected override string LeakWarning => "Dispose() has not been called. This NativePrestitialAd object is leaking.";

    public static void RaiseEventForNativeJsonMessage(string text, FullScreenAdMessageType type)
    {
        var message = NativeAdMessage.CreateFromJson(text);
        if (message == null)
        {
            // CreateFromJson has logged the error.
            return;
        }

        var ad = Ads.FindByHashCode(message.objectHashCode);
        // Checked apart from the null message, so that a parsing error, which is already logged,
        // does not cause a second and misleading warning about a handle.
        if (ad == null)
        {
            AdLogger.Warning("RaiseEventForNativeJsonMessage() NativePrestitialAd handle not found.");
            return;
        }

        ad.HandleMessage(message, type);
    }

    public void Precache() => NativeInterface.PrecachePrestitialAd(Handle);

    public void Show() => NativeInterface.ShowPrestitialAdIfAvailable(Handle);

    protected override void ReleaseNativeObject()
    {
        NativeInterface.DestroyPrestitialAd(Handle);
        Ads.Remove(Handle);
    }

    /// <summary>
    /// Raises the event for a displayed ad. If the ad is the placeholder that requests the consent dialog, shows this dialog.
    /// </summary>
    protected override void OnAdDisplayed()
    {
        // Must come before the dialog, so that AdDisplayed precedes the AdDismissed that its
        // callback raises. The callback reads AdDismissed only when the dialog closes, so handlers
        // added in the meantime are called too.
        base.OnAdDisplayed();
        ConsentDialog.ShowIfConsentAd(
            AdCreativeType, "[NativePrestitialAd] Failed to call ShowFirstLayer. Error: ", () => raiseEvent(AdDismissed));
    }

    private void HandleMessage(NativeAdMessage message, FullScreenAdMessageType type)
    {
        switch (type)
        {
            case FullScreenAdMessageType.AdLoaded:
                raiseEvent(AdLoaded);
                // Stays in place until the next AdLoaded message. A failed load does not clear it.
                AdCreativeType = message.adCreativeType;
                break;
            case FullScreenAdMessageType.AdDisplayed:
                OnAdDisplayed();
                break;
            case FullScreenAdMessageType.AdClicked:
                OnAdClicked();
                break;
            case FullScreenAdMessageType.AdDismissed:
                raiseEvent(AdDismissed);
                break;
            case FullScreenAdMessageType.AdSkipped:
                raiseEvent(AdSkipped);
                break;
            case FullScreenAdMessageType.AdFailedToDisplay:
                OnAdFailedToDisplay();
                break;
            case FullScreenAdMessageType.AdFailedToLoad:
                raiseEvent(AdFailedToLoad);
                break;
            case FullScreenAdMessageType.AdFailedMemoryThreshold:
                // Passes on the stage from the message. The other cases give handlers no data from
                // it.
                OnAdFailedMemoryThreshold(message.stage);
                break;
        }
    }
}
