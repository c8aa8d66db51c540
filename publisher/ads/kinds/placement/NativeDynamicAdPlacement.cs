/*
 * Connects one placement object with its counterpart in the plug-in, in both directions. Outgoing
 * calls such as Show pass the handle that the base class received from CreateDAP. Incoming text
 * messages enter through the static RaiseEvent, which picks a parser by message type; the parser
 * finds the placement in ExistingDAPs by the hash code in the message and raises the matching
 * event on it. A placement can therefore receive events only between its constructor, which
 * registers it, and ReleaseNativeObject, which removes it.
 */
namespace Quenza.Ads;

/// <summary>The dynamic ad placement of one slot and surface, backed by a plug-in object.</summary>
internal sealed class NativeDynamicAdPlacement : AdBase, DynamicAdPlacement
{
    private const string LOG_TAG = "NativeDynamicAdPlacement";
    /// <summary>
    /// Shared by all placements, because the message handlers are static and know a placement only
    /// by the hash code in the text.
    /// </summary>
    private static readonly WeakReferenceMap<NativeDynamicAdPlacement> ExistingDAPs = new();

    /// <summary>
    /// Holds four zeros until SetPosition is called, and Show sends whatever is stored here.
    /// </summary>
    private (int X, int Y, int Width, int Height) _iconArea;

    public NativeDynamicAdPlacement(string slotName, string surfaceName, int maxAdWidth, int maxAdHeight)
        : base(slotName, NativeInterface.CreateDAP(slotName, surfaceName, maxAdWidth, maxAdHeight))
    {
        SurfaceName = surfaceName;
        // Must follow the base constructor call, which supplies the handle. Messages that arrive
        // before this entry exists find no placement and are only logged.
        ExistingDAPs.Set(Handle, this);
    }

    public event EventHandler<DAPEventArgs>? DAPIconLoaded;

    public event EventHandler<DAPEventArgs>? DAPIconDisplayed;

    public event EventHandler<DAPEventArgs>? DAPIconClicked;

    public event EventHandler<DAPEventArgs>? DAPIconFailedToDisplay;

    public event EventHandler<DAPEventArgs>? DAPFailedMemoryThreshold;

    public event EventHandler<DAPEventArgs>? FullScreenAdDisplayed;

    public event EventHandler<DAPEventArgs>? FullScreenAdClicked;

    public event EventHandler<DAPEventArgs>? FullScreenAdFailedToDisplay;

    public event EventHandler<DAPEventArgs>? FullScreenAdFailedToLoad;

    public event EventHandler<DAPEventArgs>? FullScreenAdLoaded;

    public event EventHandler<DAPEventArgs>? FullScreenAdDismissed;

    /// <summary>
    /// The numbers are written out so that reordering the members doesn't change the value of a
    /// message type.
    /// </summary>
    public enum NativeMessageType
    {
        DAPIconLoaded = 0,
        DAPIconDisplayed = 1,
        DAPIconClicked = 2,
        DAPIconFailedToDisplay = 3,
        DAPFailedMemoryThreshold = 4,
        FullScreenAdDisplayed = 5,
        FullScreenAdClicked = 6,
        FullScreenAdFailedToDisplay = 7,
        FullScreenAdFailedToLoad = 8,
        FullScreenAdLoaded = 9,
        FullScreenAdDismissed = 10,
    }

    public string? SurfaceName { get; }

    protected override string LeakWarning => "Dispose() has not been called.  This DynamicAdPlacement object is leaking.";

    /// <summary>
    /// Handles a message from the plug-in. The message about a loaded ad is JSON; all others are fields separated by ":".
    /// </summary>
    public static void RaiseEvent(string text, NativeMessageType type)
    {
        if (type == NativeMessageType.FullScreenAdLoaded)
        {
            RaiseEventForNativeJsonMessage(text);
        }
        else
        {
            RaiseEventForNativeMessage(text, type);
        }
    }

    /// <summary>
    /// Only stores the area. An icon that is already visible is not moved until Show passes the new
    /// values to the plug-in.
    /// </summary>
    public void SetPosition(int x, int y, int width, int height) => _iconArea = (x, y, width, height);

    public void Precache() => NativeInterface.PrecacheDAP(Handle);

    public void Show()
    {
        var (x, y, width, height) = _iconArea;
        AdLogger.Info($"show DAP icon surfaceName {SurfaceName}, x {x} y {y} w {width} h {height}");
        NativeInterface.ShowDAPIcon(Handle, x, y, width, height);
    }

    public void Hide() => NativeInterface.HideDAPIcon(Handle);

    protected override void ReleaseNativeObject()
    {
        // The map entry outlives the destroy call, so a message that arrives during that call
        // still finds the placement. Later ones end in the "handle not found" warning.
        NativeInterface.DestroyDAP(Handle);
        ExistingDAPs.Remove(Handle);
    }

    private static void RaiseEventForNativeJsonMessage(string text)
    {
        var message = NativeAdMessage.CreateFromJson(text);
        var placement = ExistingDAPs.FindByHashCode(message?.objectHashCode);
        // Covers two cases with one warning: the JSON gave no message, or the hash code belongs to
        // no registered placement.
        if (message == null || placement == null)
        {
            AdLogger.Warning("RaiseEventForNativeJsonMessage() DAP handle not found.");
            return;
        }

        placement.Raise(placement.FullScreenAdLoaded, new DAPEventArgs(message.surfaceName, message.loadedAdDetails, message.isRewardedAd));
    }

    private static void RaiseEventForNativeMessage(string text, NativeMessageType type)
    {
        // Splitting an empty text would still give one empty field, which would then be looked up
        // as a hash code.
        if (text.Length == 0)
        {
            AdLogger.Warning($"{LOG_TAG} RaiseEventForNativeMessage has invalid message");
            return;
        }

        // For example, "77:home:1" becomes "77", "home" and "1". Split returns at least one field
        // for any text, so reading fields[0] can't fail.
        var fields = text.Split(':');
        var placement = ExistingDAPs.FindByHashCode(fields[0]);
        if (placement == null)
        {
            AdLogger.Warning("RaiseEventForNativeMessage() DAP handle not found.");
            return;
        }

        placement.HandleMessage(fields, type);
    }

    private void HandleMessage(string[] fields, NativeMessageType type)
    {
        // Every message contains the handle and the surface name. Two message types contain an additional value.
        var hasAdditionalValue = type is NativeMessageType.DAPFailedMemoryThreshold or NativeMessageType.FullScreenAdDismissed;
        // Guards the array accesses below. "77:home" has two fields, which is enough for
        // DAPIconLoaded but not for FullScreenAdDismissed; the latter is dropped without an event
        // or a log entry.
        var requiredFieldCount = hasAdditionalValue ? 3 : 2;
        if (fields.Length < requiredFieldCount)
        {
            return;
        }

        var surfaceName = fields[1];
        switch (type)
        {
            case NativeMessageType.DAPFailedMemoryThreshold:
                Raise(DAPFailedMemoryThreshold, new DAPEventArgs(surfaceName, stage: fields[2]));
                break;
            case NativeMessageType.FullScreenAdDismissed:
                // Only the exact text "1" counts as a received credit; any other value, even
                // "true", gives false.
                Raise(FullScreenAdDismissed, new DAPEventArgs(surfaceName, didReceiveCredit: fields[2] == "1"));
                break;
            default:
                // A new message type with just a surface name also needs an entry in GetHandlers,
                // which otherwise returns null for it.
                Raise(GetHandlers(type), new DAPEventArgs(surfaceName));
                break;
        }
    }

    /// <summary>Returns the event handlers for a type of message that contains only a surface name.</summary>
    private EventHandler<DAPEventArgs>? GetHandlers(NativeMessageType type) => type switch
    {
        NativeMessageType.DAPIconLoaded => DAPIconLoaded,
        NativeMessageType.DAPIconDisplayed => DAPIconDisplayed,
        NativeMessageType.DAPIconClicked => DAPIconClicked,
        NativeMessageType.DAPIconFailedToDisplay => DAPIconFailedToDisplay,
        NativeMessageType.FullScreenAdDisplayed => FullScreenAdDisplayed,
        NativeMessageType.FullScreenAdClicked => FullScreenAdClicked,
        NativeMessageType.FullScreenAdFailedToDisplay => FullScreenAdFailedToDisplay,
        NativeMessageType.FullScreenAdFailedToLoad => FullScreenAdFailedToLoad,
        _ => null,
    };
}
