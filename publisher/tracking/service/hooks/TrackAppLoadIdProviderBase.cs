namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>
/// Creates app load IDs: a cold ID each time the game starts, and a warm ID each time the current ID is replaced while the game is running.
/// </summary>
/// <remarks>Events about a new ID are logged through the tracking service that the caller passes.</remarks>
public abstract class TrackAppLoadIdProviderBase
{
    /// <summary>
    /// Returns the latest app load ID, created either when the game started (cold ID) or while it was running (warm ID). Creates a cold ID
    /// if there is none yet.
    /// </summary>
    public abstract long? CurrentAppLoadId(TrackServiceBase? trackService);

    /// <summary>Returns the cold app load ID, which identifies this run of the game. Creates the ID if necessary.</summary>
    public abstract long? ColdAppLoadId(TrackServiceBase? trackService);

    public abstract long? InitializeAppLoadId(TrackServiceBase? trackService);

    public abstract long? RefreshAppLoadId(TrackServiceBase? trackService);

    public abstract long? InitializeAppLoadId(TrackServiceBase? trackService, string? action, bool analyticsTriggered);

    public abstract long? RefreshAppLoadId(TrackServiceBase? trackService, string? action, bool analyticsTriggered);
}
