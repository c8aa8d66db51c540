/*
 * Represents one slot's rewarded ad: calls go to the plug-in with the ad's handle, and the
 * plug-in's messages come back as events. The constructor registers the ad in the static Ads map,
 * and ReleaseNativeObject removes it. RaiseEvent chooses between two text formats by message type;
 * either way, the hash code in the message selects the ad, and one of the two HandleMessage
 * overloads builds the event arguments. A message that matches no registered ad is logged and
 * dropped.
 */
namespace Quenza.Ads;

/// <summary>The rewarded ad of one slot, backed by a plug-in object.</summary>
internal sealed class NativeRewardedAd : AdBase, RewardedAd
{
    private const string Tag = "NativeRewardedAd";
    /// <summary>
    /// Lets the static message handlers get from a hash code to the ad that should raise the event.
    /// </summary>
    private static readonly WeakReferenceMap<NativeRewardedAd> Ads = new();

    /// <summary>
    /// The base constructor runs first and stores the handle of the new plug-in object, which then
    /// serves as the key for this ad.
    /// </summary>
    public NativeRewardedAd(string? slotName)
        : base(slotName, NativeInterface.CreateRewardedAd(slotName)) => Ads.Set(Handle, this);

    public event EventHandler<RewardedAdEventArgs>? AdLoaded;

    /// <summary>Raised when the ad could not be loaded. Replaces the event of the base class, whose arguments contain less data.</summary>
    public new event EventHandler<RewardedAdEventArgs>? AdFailedToLoad;

    public event EventHandler<RewardedAdEventArgs>? AdDisplayed;

    public event EventHandler<RewardedAdEventArgs>? AdClicked;

    public event EventHandler<RewardedAdEventArgs>? AdFailedToDisplay;

    public event EventHandler<RewardedAdEventArgs>? AdFailedMemoryThreshold;

    public event EventHandler<RewardedAdEventArgs>? AdDismissedWithResult;

    public enum NativeMessageType
    {
        AdLoaded = 0,
        AdDisplayed = 1,
        AdClicked = 2,
        AdDismissed = 3,
        AdFailedToDisplay = 4,
        AdFailedToLoad = 5,
        AdFailedMemoryThreshold = 6,
    }

    /// <summary>
    /// Asks the plug-in at every read and caches nothing here, so two reads in a row can give
    /// different answers.
    /// </summary>
    public bool Available => NativeInterface.RewardedAdIsAvailable(Handle);

    public BrandedHudIcon? BrandedHudIcon => NativeInterface.RewardedAdBrandedHudIcon(Handle);

    public string? OfferImageUrl => NativeInterface.RewardedAdOfferImageUrl(Handle);

    protected override string LeakWarning => "Dispose() has not been called.  This RewardedAd object is leaking.";

    /// <summary>
    /// Handles a message from the plug-in. Depending on its type, the message is JSON or consists of fields separated by ":".
    /// </summary>
    public static void RaiseEvent(string text, NativeMessageType type)
    {
        // These three types carry structured details, which the separated format has no fields
        // for. A new JSON type must be added both here and in the JSON overload of HandleMessage,
        // or no event is raised for it.
        if (type is NativeMessageType.AdLoaded or NativeMessageType.AdFailedToLoad or NativeMessageType.AdFailedToDisplay)
        {
            RaiseEventForNativeJsonMessage(text, type);
        }
        else
        {
            RaiseEventForNativeMessage(text, type);
        }
    }

    public void Precache() => NativeInterface.PrecacheRewardedAd(Handle);

    public void Show(string? surfaceName) => NativeInterface.ShowRewardedAd(Handle, surfaceName);

    public void DidPrompt(string? surfaceName = null) => NativeInterface.DidPrompt(Handle, surfaceName);

    public void DidPromptAccept(string? surfaceName = null) => NativeInterface.DidPromptAccept(Handle, surfaceName);

    public void DidSurface(string? surfaceName = null) => NativeInterface.DidSurface(Handle, surfaceName);

    public void DidSurfaceClick(string? surfaceName = null) => NativeInterface.DidSurfaceClick(Handle, surfaceName);

    public void DidNotOfferAd() => NativeInterface.DidNotOfferRewardedAd(Handle);

    protected override void ReleaseNativeObject()
    {
        // Both steps need the handle. The entry is removed last, so the ad can still be found
        // while the plug-in destroys its object.
        NativeInterface.DestroyRewardedAd(Handle);
        Ads.Remove(Handle);
    }

    private static void RaiseEventForNativeJsonMessage(string text, NativeMessageType type)
    {
        const string LogPrefix = $"{Tag} RaiseEventForNativeJsonMessage";
        if (text.Length == 0)
        {
            AdLogger.Warning($"{LogPrefix} has empty message");
            return;
        }

        // Parsing, the lookup and the raising of the event are all inside the block. An exception
        // that gets this far is logged with the message and its type, and the caller of RaiseEvent
        // does not see it.
        try
        {
            var message = NativeAdMessage.CreateFromJson(text);
            if (message == null)
            {
                AdLogger.Info($"{LogPrefix} could not parse message");
                return;
            }

            var ad = Ads.FindByHashCode(message.objectHashCode);
            if (ad == null)
            {
                AdLogger.Info($"{LogPrefix}() RewardedAd handle not found. message: {text} type: {type}");
                return;
            }

            ad.HandleMessage(message, type);
        }
        catch (Exception e)
        {
            AdLogger.Info($"Caught an exception during {LogPrefix}: {e} message: {text} type: {type}");
        }
    }

    private static void RaiseEventForNativeMessage(string text, NativeMessageType type)
    {
        // An empty text would split into one empty field and be looked up as if it were a hash
        // code.
        if (text.Length == 0)
        {
            AdLogger.Warning($"{Tag} RaiseEventForNativeMessage has invalid message");
            return;
        }

        // The hash code is the first field in these messages. The meaning of the later fields
        // depends on the type: "77:home:abc" suits AdDisplayed, while AdDismissed needs four
        // fields.
        var fields = text.Split(':');
        var ad = Ads.FindByHashCode(fields[0]);
        if (ad == null)
        {
            AdLogger.Warning($"{Tag} RaiseEventForNativeMessage() RewardedAd handle not found.");
            return;
        }

        ad.HandleMessage(fields, type);
    }

    /// <summary>Raises the event for a JSON message. The other types of messages are not JSON and have their own handler.</summary>
    private void HandleMessage(NativeAdMessage message, NativeMessageType type)
    {
        var details = message.adLifeCycleCallbackDetails;
        switch (type)
        {
            case NativeMessageType.AdLoaded:
                // No surface name is passed, because a surface is chosen only when Show is called,
                // after loading.
                Raise(
                    AdLoaded,
                    new(
                        surfaceName: null,
                        message.impressionId,
                        loadedAdDetails: message.loadedAdDetails,
                        adLifeCycleCallbackDetails: details));
                break;
            case NativeMessageType.AdFailedToDisplay:
                Raise(AdFailedToDisplay, new(message.surfaceName, message.impressionId, adLifeCycleCallbackDetails: details));
                break;
            case NativeMessageType.AdFailedToLoad:
                // Listeners get neither a surface name nor an impression ID here, so the life
                // cycle details are the only information about the failure.
                Raise(AdFailedToLoad, new(surfaceName: null, impressionId: null, adLifeCycleCallbackDetails: details));
                break;
        }
    }

    /// <summary>Raises the event that corresponds to the message type. Messages with too few fields are ignored.</summary>
    private void HandleMessage(string[] fields, NativeMessageType type)
    {
        // Each pattern checks the number of fields and names them in one step. The trailing ".."
        // accepts additional fields, so a longer message still matches. If no pattern matches,
        // nothing is raised or logged.
        switch (type)
        {
            // For example, "77:home:abc" gives surface "home" and impression "abc". The credit is
            // null, not false, because this message says nothing about it.
            case NativeMessageType.AdDisplayed when fields is [_, var surfaceName, var impressionId, ..]:
                Raise(AdDisplayed, new(surfaceName, impressionId, didReceiveCredit: null));
                break;
            case NativeMessageType.AdClicked when fields is [_, var surfaceName, var impressionId, ..]:
                Raise(AdClicked, new(surfaceName, impressionId, didReceiveCredit: null));
                break;
            // The credit flag comes before the surface name here. "77:1:home:abc" gives a received
            // credit, surface "home" and impression "abc"; with "0" or any other text in the
            // second field, the credit is false.
            case NativeMessageType.AdDismissed when fields is [_, var receivedCredit, var surfaceName, var impressionId, ..]:
                Raise(AdDismissedWithResult, new(surfaceName, didReceiveCredit: receivedCredit == "1", impressionId));
                break;
            // The stage precedes the surface name, so "77:low:home" gives stage "low" and surface
            // "home". Three fields are enough, and a fourth would be ignored.
            case NativeMessageType.AdFailedMemoryThreshold when fields is [_, var stage, var surfaceName, ..]:
                Raise(AdFailedMemoryThreshold, new(surfaceName, stage));
                break;
        }
    }
}
