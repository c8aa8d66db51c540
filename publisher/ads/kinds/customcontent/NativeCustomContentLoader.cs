/*
 * Receives custom content from the plug-in and hands it to the game as events. A new loader
 * creates its native counterpart and registers itself in a static map under the native handle.
 * RaiseEventForNativeMessage later splits a message, uses the first field to find the loader, and
 * HandleMessage raises the matching event with arguments built from the other fields. Line items
 * become CustomContent objects, which the receiver must dispose separately from the loader.
 */
using System.Text;

namespace Quenza.Ads;

/// <summary>Loads custom content with the plug-in. The plug-in's messages consist of fields separated by "|".</summary>
internal sealed class NativeCustomContentLoader : CustomContentLoader
{
    private const string LOG_TAG = "CustomContentLoader";
    private static readonly WeakReferenceMap<NativeCustomContentLoader> ExistingLoaders = new();

    /// <summary>
    /// Field initializers run before the constructor body, so the handle exists by the time the
    /// constructor registers it.
    /// </summary>
    private readonly NativeHandle _handle = NativeInterface.CreateCustomContentLoader();
    private bool _isDisposed;

    public NativeCustomContentLoader() => ExistingLoaders.Set(_handle, this);

    public override event EventHandler<ContentLoadedEventArgs>? ContentFailedToLoad;

    public override event EventHandler<ContentLoadedEventArgs>? ContentLoaded;

    public override event EventHandler<ClickEventArgs>? HandledClick;

    public override event EventHandler<ClickEventArgs>? FailedHandleClick;

    public enum NativeMessageType
    {
        ContentLoaded = 0,
        ContentFailedToLoad = 1,
        HandledClick = 2,
        FailedHandleClick = 3,
    }

    public static void RaiseEventForNativeMessage(string message, NativeMessageType type)
    {
        if (message.Length == 0)
        {
            AdLogger.Warning($"{LOG_TAG} RaiseEventForNativeMessage has invalid message");
            return;
        }

        // Split returns at least one element, so fields[0] exists. For example,
        // "17|slotA|5:slotA:aGk=" gives the loader key "17", the slot "slotA" and one line item.
        var fields = message.Split('|');
        var loader = ExistingLoaders.FindByHashCode(fields[0]);
        loader?.HandleMessage(fields, type);
    }

    public override void loadCustomContent(string? adSlotName)
    {
        // Holds the latest request only. Event arguments take their slot name from the message
        // instead.
        SlotName = adSlotName;
        NativeInterface.LoadCustomContent(_handle, adSlotName);
    }

    public override void Dispose()
    {
        // The flag makes a second call do nothing, so the native loader is destroyed once.
        if (!_isDisposed)
        {
            _isDisposed = true;
            NativeInterface.DestroyCustomContentLoader(_handle);
            ExistingLoaders.Remove(_handle);
        }
    }

    /// <summary>
    /// ParseItem returns null for malformed items and OfType drops those nulls, so the array can be
    /// shorter than the list of items, but holds no null.
    /// </summary>
    private static CustomContentBase[] CreateCustomContent(IEnumerable<string> items) =>
        [.. items.Select(ParseItem).OfType<CustomContentBase>()];

    /// <summary>
    /// Parses custom content of the form "lineItemId:slotName:payload", with a Base64 payload. Returns null if the text is malformed.
    /// </summary>
    private static CustomContent? ParseItem(string item)
    {
        var fields = item.Split(':');
        // Base64 decodes to fewer bytes than it has characters, so this buffer is large enough.
        // The 12 characters of "5:slotA:aGk=" yield 2 bytes, "hi", and decodedLength keeps the
        // unused rest out of the string.
        var decodedBytes = new byte[item.Length];
        if (fields.Length < 3 || !Convert.TryFromBase64String(fields[2], decodedBytes, out var decodedLength))
        {
            AdLogger.Warning($"{LOG_TAG} cannot read the line item '{fields[0]}'");
            return null;
        }

        var payload = Encoding.UTF8.GetString(decodedBytes, 0, decodedLength);
        AdLogger.Info(payload);
        return new CustomContent(lineItemId: fields[0], slotName: fields[1], payload);
    }

    /// <summary>Raises the event for a message. If the number of fields is wrong, the event arguments are empty.</summary>
    private void HandleMessage(string[] fields, NativeMessageType type)
    {
        switch (type)
        {
            case NativeMessageType.ContentLoaded:
                // Without a subscriber, the null-conditional call skips its arguments too, so no
                // line item is parsed and no CustomContent is created that nobody would dispose.
                ContentLoaded?.Invoke(this, CreateLoadedArgs(fields));
                break;
            case NativeMessageType.ContentFailedToLoad:
                ContentFailedToLoad?.Invoke(this, CreateFailedArgs(fields));
                break;
            case NativeMessageType.HandledClick:
                HandledClick?.Invoke(this, CreateClickArgs(fields));
                break;
            case NativeMessageType.FailedHandleClick:
                FailedHandleClick?.Invoke(this, CreateFailedClickArgs(fields));
                break;
        }
    }

    /// <summary>
    /// Two fields are enough: "17|slotA" gives an empty array, whereas null content marks a message
    /// with too few fields.
    /// </summary>
    private static ContentLoadedEventArgs CreateLoadedArgs(string[] fields) =>
        fields is [_, var slotName, .. var items]
            ? new ContentLoadedEventArgs { adSlotName = slotName, customContents = CreateCustomContent(items) }
            : new ContentLoadedEventArgs();

    private static ContentLoadedEventArgs CreateFailedArgs(string[] fields) =>
        fields is [_, var slotName, var errorMessage, ..]
            ? new ContentLoadedEventArgs { adSlotName = slotName, errorMessage = errorMessage }
            : new ContentLoadedEventArgs();

    /// <summary>
    /// Needs exactly four fields. With any other number the event is still raised, but its
    /// arguments are empty.
    /// </summary>
    private static ClickEventArgs CreateClickArgs(string[] fields) =>
        fields is [_, var slotName, var lineItemId, var url]
            ? new ClickEventArgs { adSlotName = slotName, lineItemId = lineItemId, urlString = url }
            : new ClickEventArgs();

    private static ClickEventArgs CreateFailedClickArgs(string[] fields) =>
        fields is [_, var slotName, var lineItemId, var url, var errorMessage]
            ? new ClickEventArgs { adSlotName = slotName, lineItemId = lineItemId, urlString = url, errorMessage = errorMessage }
            : new ClickEventArgs();
}
