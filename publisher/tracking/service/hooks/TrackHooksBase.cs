namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>Notifies other parts of the SDK of new app load IDs and new track calls.</summary>
public abstract class TrackHooksBase : IDisposable
{
    /// <summary>Raised when the ID that identifies this run of the game in tracking events (the app load ID) has been created.</summary>
    public abstract event EventHandler<AppLoadIdInitializedEventArgs>? AppLoadIdInitialized;

    /// <summary>Raised when the ID that identifies this run of the game in tracking events (the app load ID) has been replaced.</summary>
    public abstract event EventHandler<AppLoadIdRefreshedEventArgs>? AppLoadIdRefreshed;

    /// <summary>Raised when the tracking service receives new track calls.</summary>
    public abstract event EventHandler<TrackCallsGeneratedEventArgs>? TrackCallsGenerated;

    public virtual void Dispose()
    {
        Dispose(true);
        GC.SuppressFinalize(this);
    }

    protected abstract void Dispose(bool disposing);
}

public class HooksBaseEventArgs : EventArgs;

public class AppLoadIdInitializedEventArgs(long appLoadId) : HooksBaseEventArgs
{
    public long AppLoadId { get; } = appLoadId;
}

public class AppLoadIdRefreshedEventArgs(long appLoadId) : HooksBaseEventArgs
{
    public long AppLoadId { get; } = appLoadId;
}

/// <summary>Contains the type and number of new track calls.</summary>
public class TrackCallsGeneratedEventArgs(string trackType, int count) : HooksBaseEventArgs
{
    public string TrackType { get; } = trackType;

    public int Count { get; } = count;
}
