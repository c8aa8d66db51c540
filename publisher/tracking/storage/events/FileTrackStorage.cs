/*
 * Keeps queued track events on disk by combining the general file storage for jobs with a
 * serializer for track events, and announces loaded events to its subscribers.
 */
using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;

namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>Stores events in files.</summary>
public class FileTrackStorage : FileJobStorage<TrackEventBase>, IBatchedTrackStorage
{
    public FileTrackStorage(
        ThreadDispatcherBase? mainThreadDispatcher, TrackCallFactoryBase? trackCallFactory, string? path, BatcherSettings? batcherSettings)
        : this(mainThreadDispatcher, trackCallFactory, path, null, batcherSettings, null)
    {
    }

    /// <summary>
    /// The base constructor finishes before OnJobLoaded gets its handler. From then on, each loaded
    /// job is passed on through OnTrackEventsLoaded, with this storage as the sender.
    /// </summary>
    public FileTrackStorage(
        ThreadDispatcherBase? mainThreadDispatcher,
        TrackCallFactoryBase? trackCallFactory,
        string? path,
        SingleThreadDispatcher? ioDispatcher,
        BatcherSettings? batcherSettings,
        IFileSystem? fileSystem)
        : base(
            mainThreadDispatcher,
            "trackCalls",
            path,
            "TrackCalls",
            ioDispatcher,
            batcherSettings,
            new TrackJobSerializer(trackCallFactory),
            fileSystem) =>
        OnJobLoaded += (_, e) => OnTrackEventsLoaded?.Invoke(this, new TrackEventEventArgs(e.Job));

    public event EventHandler<TrackEventEventArgs>? OnTrackEventsLoaded;
}
