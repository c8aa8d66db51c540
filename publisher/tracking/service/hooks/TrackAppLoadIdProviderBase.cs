namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>
/// Gives each start of the game an id, the cold one, and a new one whenever a running game is refreshed, the warm one. What there is to tell
/// about a load is logged through the service that asks.
/// </summary>
public abstract class TrackAppLoadIdProviderBase
{
    /// <summary>The latest id, whatever its kind.</summary>
    public abstract long? CurrentAppLoadId(TrackServiceBase? trackService);

    /// <summary>The id of this start.</summary>
    public abstract long? ColdAppLoadId(TrackServiceBase? trackService);

    public abstract long? InitializeAppLoadId(TrackServiceBase? trackService);

    public abstract long? RefreshAppLoadId(TrackServiceBase? trackService);

    public abstract long? InitializeAppLoadId(TrackServiceBase? trackService, string? action, bool analyticsTriggered);

    public abstract long? RefreshAppLoadId(TrackServiceBase? trackService, string? action, bool analyticsTriggered);
}
