using Nexo;

namespace Quenza.Ads;

/// <summary>An ad that stands for an object of the plug-in, until it is disposed.</summary>
/// <param name="handle">The plug-in's object; without one nothing ever happens to the ad.</param>
public abstract class PluginAd(string? slotName, NativeHandle handle) : IDisposable
{
    private readonly int _process = ProcessState.ResetCount;

    ~PluginAd()
    {
        if (_process == ProcessState.ResetCount)
        {
            AdLogger.Warning(LeakWarning);
        }
    }

    public string? SlotName => slotName;

    protected NativeHandle Handle => handle;

    protected bool IsDisposed { get; private set; }

    /// <summary>What is logged when nobody has disposed the ad. The plug-in's object stays then, for this is told on another thread.</summary>
    protected abstract string LeakWarning { get; }

    /// <summary>Gives the plug-in's object back; messages about it find nothing from now on.</summary>
    public void Dispose()
    {
        GC.SuppressFinalize(this);
        if (!IsDisposed)
        {
            Release();
            IsDisposed = true;
        }
    }

    protected abstract void Release();

    protected void Raise<T>(EventHandler<T>? handlers, T args)
    {
        if (!IsDisposed)
        {
            handlers?.Invoke(this, args);
        }
    }
}

/// <summary>An ad whose events carry what the plug-in says of them, all but a load that has failed.</summary>
public abstract class AdBase(string? slotName, NativeHandle handle) : PluginAd(slotName, handle)
{
    public event EventHandler<EventArgs>? AdFailedToLoad;

    protected virtual void OnAdFailedToLoad() => raiseEvent(AdFailedToLoad);

    protected void raiseEvent(EventHandler<EventArgs>? handler) => Raise(handler, EventArgs.Empty);
}

/// <summary>An ad whose events only say that something has happened.</summary>
public abstract class AdEventBase(string? slotName, NativeHandle handle) : PluginAd(slotName, handle)
{
    public event EventHandler<EventArgs>? AdDisplayed;

    public event EventHandler<EventArgs>? AdClicked;

    public event EventHandler<EventArgs>? AdFailedToDisplay;

    public event EventHandler<AdEventArgs>? AdFailedMemoryThreshold;

    protected virtual void OnAdDisplayed() => raiseEvent(AdDisplayed);

    protected virtual void OnAdClicked() => raiseEvent(AdClicked);

    protected virtual void OnAdFailedToDisplay() => raiseEvent(AdFailedToDisplay);

    protected virtual void OnAdFailedMemoryThreshold(string? stage) => Raise(AdFailedMemoryThreshold, new AdEventArgs(null, stage));

    protected virtual void raiseEvent(EventHandler<EventArgs>? handler) => Raise(handler, EventArgs.Empty);
}

/// <summary>What there is to say about most events of ads.</summary>
public class AdEventArgs : EventArgs
{
    public AdEventArgs()
    {
    }

    public AdEventArgs(LoadedAdDetails? loadedAdDetails) => LoadedAdDetails = loadedAdDetails;

    public AdEventArgs(string? surfaceName, string? stage = null) =>
        (SurfaceName, Stage) = (Utils.EmptyStringToNull(surfaceName), Utils.EmptyStringToNull(stage));

    /// <summary>The place in the game that asked for the advertisement.</summary>
    public string? SurfaceName { get; set; }

    /// <summary>When the memory ran short.</summary>
    public string? Stage { get; set; }

    public LoadedAdDetails? LoadedAdDetails { get; set; }
}
