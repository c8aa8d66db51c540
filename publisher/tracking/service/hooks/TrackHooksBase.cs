namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>Tells other parts of the SDK what the tracking services do.</summary>
public abstract class TrackHooksBase : IDisposable
{
    /// <summary>The game has started.</summary>
    public abstract event EventHandler<AppLoadIdInitializedEventArgs>? AppLoadIdInitialized;

    /// <summary>The running game goes on under a new id.</summary>
    public abstract event EventHandler<AppLoadIdRefreshedEventArgs>? AppLoadIdRefreshed;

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

/// <summary>Legacy calls of one type have been made.</summary>
public class TrackCallsGeneratedEventArgs(string trackType, int count) : HooksBaseEventArgs
{
    public string TrackType { get; } = trackType;

    public int Count { get; } = count;
}
