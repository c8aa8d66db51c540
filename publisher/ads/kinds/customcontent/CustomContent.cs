namespace Quenza.Ads;

/// <summary>An advertisement that the game draws itself. The receiver must dispose it.</summary>
public abstract class CustomContentBase(string lineItemId, string slotName, string payload) : IDisposable
{
    ~CustomContentBase() => AdLogger.Warning("Dispose() has not been called. The Custom Content object is leaking.");

    public string lineItemId { get; } = lineItemId;

    public string slotName { get; } = slotName;

    /// <summary>The content to draw, in a format agreed between the advertiser and the game. It has not been validated.</summary>
    public string JSONPayloadString { get; } = payload;

    /// <summary>Reports a click that the game handles itself.</summary>
    public abstract void TrackClicked(string? url);

    /// <summary>Reports a click, and lets the ad plug-in open the URL. The content's loader raises an event with the result.</summary>
    public abstract void TrackAndHandleClicked(string? url);

    public abstract void TrackDisplayed();

    /// <param name="message">The reason for the failure.</param>
    public abstract void TrackFailedToDisplay(string? message);

    public void Dispose()
    {
        GC.SuppressFinalize(this);
        ReleaseNativeObject();
    }

    protected abstract void ReleaseNativeObject();
}

/// <summary>An advertisement that the ad plug-in has loaded and the game draws itself.</summary>
public sealed class CustomContent : CustomContentBase
{
    private bool _isReleased;

    internal CustomContent(string lineItemId, string slotName, string payload)
        : base(lineItemId, slotName, payload)
    {
    }

    public override void TrackClicked(string? url) => NativeInterface.TrackClickedCustomContent(lineItemId, url);

    public override void TrackAndHandleClicked(string? url) => NativeInterface.HandleAndTrackClickedCustomContent(lineItemId, url);

    public override void TrackDisplayed() => NativeInterface.TrackDisplayedCustomContent(lineItemId);

    public override void TrackFailedToDisplay(string? message) => NativeInterface.TrackFailedToDisplayCustomContent(lineItemId, message);

    protected override void ReleaseNativeObject()
    {
        if (!_isReleased)
        {
            _isReleased = true;
            NativeInterface.DestroyCustomContent(lineItemId);
        }
    }
}
