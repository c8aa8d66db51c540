namespace Quenza.Ads;

/// <summary>One offer that the game draws itself. Whoever got it disposes it.</summary>
public abstract class CustomContentBase(string lineItemId, string slotName, string payload) : IDisposable
{
    ~CustomContentBase() => AdLogger.Warning("Dispose() has not been called. The Custom Content object is leaking.");

    public string lineItemId { get; } = lineItemId;

    public string slotName { get; } = slotName;

    /// <summary>What there is to draw, as advertiser and game have agreed. Nobody has read it yet.</summary>
    public string JSONPayloadString { get; } = payload;

    /// <summary>The player has clicked it, which the game deals with.</summary>
    public abstract void TrackClicked(string? url);

    /// <summary>The player has clicked it, and the plug-in opens the page. The loader tells what became of it.</summary>
    public abstract void TrackAndHandleClicked(string? url);

    public abstract void TrackDisplayed();

    /// <param name="message">The reason.</param>
    public abstract void TrackFailedToDisplay(string? message);

    public void Dispose()
    {
        GC.SuppressFinalize(this);
        Release();
    }

    protected abstract void Release();
}

/// <summary>An offer that a loader has brought.</summary>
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

    protected override void Release()
    {
        if (!_isReleased)
        {
            _isReleased = true;
            NativeInterface.DestroyCustomContent(lineItemId);
        }
    }
}
