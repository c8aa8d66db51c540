using Nexo;

namespace Quenza.Ads;

/// <summary>Base class of ads that are backed by a plug-in object. Disposing an ad releases its plug-in object.</summary>
/// <param name="handle">The plug-in object. Without an object, no events are raised.</param>
public abstract class PluginAd(string? slotName, NativeHandle handle) : IDisposable
{
    private readonly int _resetCountAtCreation = StaticState.ResetCount;

    ~PluginAd()
    {
        // After a reset of the static state, the plug-in's objects no longer exist, so ads from before the reset are not leaks.
        if (_resetCountAtCreation == StaticState.ResetCount)
        {
            AdLogger.Warning(LeakWarning);
        }
    }

    public string? SlotName => slotName;

    protected NativeHandle Handle => handle;

    protected bool IsDisposed { get; private set; }

    /// <summary>
    /// The warning to log if the ad was never disposed. The finaliser cannot release the plug-in object, because it runs on another
    /// thread.
    /// </summary>
    protected abstract string LeakWarning { get; }

    /// <summary>Releases the plug-in object. No events are raised afterwards.</summary>
    public void Dispose()
    {
        GC.SuppressFinalize(this);
        if (!IsDisposed)
        {
            ReleaseNativeObject();
            IsDisposed = true;
        }
    }

    protected abstract void ReleaseNativeObject();

    protected void Raise<T>(EventHandler<T>? handlers, T args)
    {
        if (!IsDisposed)
        {
            handlers?.Invoke(this, args);
        }
    }
}

/// <summary>Base class of ads. Subclasses add events that contain data from the plug-in.</summary>
public abstract class AdBase(string? slotName, NativeHandle handle) : PluginAd(slotName, handle)
{
    public event EventHandler<EventArgs>? AdFailedToLoad;

    protected virtual void OnAdFailedToLoad() => raiseEvent(AdFailedToLoad);

    protected void raiseEvent(EventHandler<EventArgs>? handler) => Raise(handler, EventArgs.Empty);
}

/// <summary>
/// Base class of ads whose events contain no data. The only exception is the event for low memory, which contains the stage of the failure.
/// </summary>
public abstract class AdEventBase(string? slotName, NativeHandle handle) : PluginAd(slotName, handle)
{
    public event EventHandler<EventArgs>? AdDisplayed;

    public event EventHandler<EventArgs>? AdClicked;

    public event EventHandler<EventArgs>? AdFailedToDisplay;

    public event EventHandler<AdEventArgs>? AdFailedMemoryThreshold;

    protected virtual void OnAdDisplayed() => raiseEvent(AdDisplayed);

    protected virtual void OnAdClicked() => raiseEvent(AdClicked);

    protected virtual void OnAdFailedToDisplay() => raiseEvent(AdFailedToDisplay);

    protected virtual void OnAdFailedMemoryThreshold(string? stage) =>
        Raise(AdFailedMemoryThreshold, new AdEventArgs(surfaceName: null, stage));

    protected virtual void raiseEvent(EventHandler<EventArgs>? handler) => Raise(handler, EventArgs.Empty);
}

/// <summary>The arguments of most ad events.</summary>
public class AdEventArgs : EventArgs
{
    public AdEventArgs()
    {
    }

    public AdEventArgs(LoadedAdDetails? loadedAdDetails) => LoadedAdDetails = loadedAdDetails;

    public AdEventArgs(string? surfaceName, string? stage = null)
    {
        SurfaceName = Utils.EmptyStringToNull(surfaceName);
        Stage = Utils.EmptyStringToNull(stage);
    }

    /// <summary>The place in the game where the ad was requested.</summary>
    public string? SurfaceName { get; set; }

    /// <summary>The stage at which the ad failed because memory was low, or null for other events.</summary>
    public string? Stage { get; set; }

    public LoadedAdDetails? LoadedAdDetails { get; set; }
}
