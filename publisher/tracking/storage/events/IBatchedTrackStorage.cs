using Quenza.Qdk.Services.Common;

namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>Stores queued events, so that they are not lost when the game is closed.</summary>
public interface IBatchedTrackStorage : IBatchedJobStorage<TrackEventBase>
{
    /// <summary>Raised when an event saved by a previous run has been loaded.</summary>
    event EventHandler<TrackEventEventArgs>? OnTrackEventsLoaded;
}
