using System.Text;

namespace Quenza.Ads;

/// <summary>Loads custom content with the plug-in. The plug-in's messages consist of fields separated by "|".</summary>
internal sealed class NativeCustomContentLoader : CustomContentLoader
{
    private const string LOG_TAG = "CustomContentLoader";
    private static readonly WeakReferenceMap<NativeCustomContentLoader> ExistingLoaders = new();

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

        var fields = message.Split('|');
        ExistingLoaders.Get(NativeHandle.CreateWithNativeMessage(fields[0]))?.HandleMessage(fields, type);
    }

    public override void loadCustomContent(string? adSlotName)
    {
        SlotName = adSlotName;
        NativeInterface.LoadCustomContent(_handle, adSlotName);
    }

    public override void Dispose()
    {
        if (!_isDisposed)
        {
            _isDisposed = true;
            NativeInterface.DestroyCustomContentLoader(_handle);
            ExistingLoaders.Remove(_handle);
        }
    }

    private static CustomContentBase[] CreateCustomContent(IEnumerable<string> items) =>
        [.. items.Select(ParseItem).OfType<CustomContentBase>()];

    /// <summary>
    /// Parses an advertisement of the form "lineItemId:slotName:payload", with a Base64 payload. Returns null if the text is malformed.
    /// </summary>
    private static CustomContent? ParseItem(string item)
    {
        var fields = item.Split(':');
        var payload = new byte[item.Length];
        if (fields.Length < 3 || !Convert.TryFromBase64String(fields[2], payload, out var length))
        {
            AdLogger.Warning($"{LOG_TAG} cannot read the line item '{fields[0]}'");
            return null;
        }

        var text = Encoding.UTF8.GetString(payload, 0, length);
        AdLogger.Info(text);
        return new CustomContent(fields[0], fields[1], text);
    }

    /// <summary>Raises the event for a message. If the number of fields is wrong, the event contains no data.</summary>
    private void HandleMessage(string[] fields, NativeMessageType type)
    {
        switch (type)
        {
            case NativeMessageType.ContentLoaded:
                ContentLoaded?.Invoke(this, CreateLoadedArgs(fields));
                break;
            case NativeMessageType.ContentFailedToLoad:
                ContentFailedToLoad?.Invoke(this, CreateFailedArgs(fields));
                break;
            case NativeMessageType.HandledClick:
                HandledClick?.Invoke(this, fields.Length == 4 ? CreateClickArgs(fields) : new ClickEventArgs());
                break;
            case NativeMessageType.FailedHandleClick:
                FailedHandleClick?.Invoke(this, fields.Length == 5 ? CreateClickArgs(fields, errorMessage: fields[4]) : new ClickEventArgs());
                break;
        }
    }

    private static ContentLoadedEventArgs CreateLoadedArgs(string[] fields) =>
        fields.Length < 2
            ? new ContentLoadedEventArgs()
            : new ContentLoadedEventArgs { adSlotName = fields[1], customContents = CreateCustomContent(fields[2..]) };

    private static ContentLoadedEventArgs CreateFailedArgs(string[] fields) =>
        fields.Length < 3
            ? new ContentLoadedEventArgs()
            : new ContentLoadedEventArgs { adSlotName = fields[1], errorMessage = fields[2] };

    private static ClickEventArgs CreateClickArgs(string[] fields, string? errorMessage = null) =>
        new() { adSlotName = fields[1], lineItemId = fields[2], urlString = fields[3], errorMessage = errorMessage };
}
