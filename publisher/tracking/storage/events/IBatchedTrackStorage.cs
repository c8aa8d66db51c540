using Quenza.Qdk.Services.Common;

namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>Keeps the events of a batcher over restarts.</summary>
public interface IBatchedTrackStorage : IBatchedJobStorage<TrackEventBase>
{
    /// <summary>An event of an earlier run is there again.</summary>
    event EventHandler<TrackEventEventArgs>? OnTrackEventsLoaded;
}
