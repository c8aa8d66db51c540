/*
 * Keeps queued track events in the preferences by giving the general job storage a serializer for
 * track events, and passes on its load notifications.
 */
using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;

namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>Stores events in the preferences, for systems without files.</summary>
public class PreferencesTrackStorage : PreferencesJobStorage<TrackEventBase>, IBatchedTrackStorage
{
    /// <summary>
    /// The prefix game- becomes game-PreferencesTrackStorage-, while null leaves just the fixed
    /// part.
    /// </summary>
    public PreferencesTrackStorage(
        PreferencesBase? prefs, TrackCallFactoryBase? trackCallFactory, string? storagePrefix, BatcherSettings? batcherSettings)
        : base(prefs, batcherSettings, storagePrefix + "PreferencesTrackStorage-", new TrackJobSerializer(trackCallFactory)) =>
        OnJobLoaded += (_, e) => OnTrackEventsLoaded?.Invoke(this, new TrackEventEventArgs(e.Job));

    public event EventHandler<TrackEventEventArgs>? OnTrackEventsLoaded;
}
