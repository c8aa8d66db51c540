namespace Quenza.Ads;

/// <summary>The prestitial ad of one slot.</summary>
internal sealed class NativePrestitialAd : AdBase, PrestitialAd
{
    private static readonly WeakReferenceMap<NativePrestitialAd> Ads = new();

    private string? _adCreativeType;

    public NativePrestitialAd(string? slotName)
        : base(slotName, NativeInterface.CreatePrestitialAd(slotName)) => Ads.Set(Handle, this);

    public event EventHandler<EventArgs>? AdLoaded;

    public event EventHandler<EventArgs>? AdDisplayed;

    public event EventHandler<EventArgs>? AdDismissed;

    public event EventHandler<EventArgs>? AdSkipped;

    public event EventHandler<EventArgs>? AdFailedToLoad;

    public event EventHandler<EventArgs>? AdClicked;

    public event EventHandler<EventArgs>? AdFailedToDisplay;

    public event EventHandler<AdEventArgs>? AdFailedMemoryThreshold;

    public bool Available => NativeInterface.PrestitialAdIsAvailable(Handle);

    protected override string LeakWarning => "Dispose() has not been called. This NativePrestitialAd object is leaking.";

    public static void RaiseEventForNativeJsonMessage(string text, FullScreenMessageType type)
    {
        if (NativeAdMessage.CreateFromJson(text) is not { } message)
        {
            return;
        }

        if (Ads.Get(NativeHandle.CreateWithNativeMessage(message.objectHashCode)) is { } ad)
        {
            ad.Raise(message, type);
        }
        else
        {
            AdLogger.Warning("RaiseEventForNativeJsonMessage() NativePrestitialAd handle not found.");
        }
    }

    public void Precache() => NativeInterface.PrecachePrestitialAd(Handle);

    public void Show() => NativeInterface.ShowPrestitialAdIfAvailable(Handle);

    protected override void Release()
    {
        NativeInterface.DestroyPrestitialAd(Handle);
        Ads.Remove(Handle);
    }

    private void Raise(NativeAdMessage message, FullScreenMessageType type)
    {
        if (type == FullScreenMessageType.AdFailedMemoryThreshold)
        {
            Raise(AdFailedMemoryThreshold, new AdEventArgs(null, message.stage));
            return;
        }

        Raise(
            type switch
            {
                FullScreenMessageType.AdLoaded => AdLoaded,
                FullScreenMessageType.AdDisplayed => AdDisplayed,
                FullScreenMessageType.AdClicked => AdClicked,
                FullScreenMessageType.AdDismissed => AdDismissed,
                FullScreenMessageType.AdSkipped => AdSkipped,
                FullScreenMessageType.AdFailedToDisplay => AdFailedToDisplay,
                FullScreenMessageType.AdFailedToLoad => AdFailedToLoad,
                _ => null,
            },
            EventArgs.Empty);
        if (type == FullScreenMessageType.AdLoaded)
        {
            _adCreativeType = message.adCreativeType;
        }
        else if (type == FullScreenMessageType.AdDisplayed)
        {
            ConsentScreen.ShowFor(
                _adCreativeType, "[NativePrestitialAd] Failed to call ShowFirstLayer. Error: ", () => Raise(AdDismissed, EventArgs.Empty));
        }
    }
}
