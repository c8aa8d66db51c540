using Quenza.Core.Util;

namespace Quenza.Qdk.Durezazi.Duvaz.Impl;

/// <summary>Stores normal-priority events in files.</summary>
public class NormalPriorityFileTrackStorage(
    ThreadDispatcherBase? mainThreadDispatcher,
    TrackCallFactoryBase? trackCallFactory,
    string path,
    BatchedTrackSettings? batchTrackSettings)
    : FileTrackStorage(
        mainThreadDispatcher, trackCallFactory, Path.Combine(path, "trackCallsNormal"), batchTrackSettings?.NormalPrioritySettings);

/// <summary>Stores high-priority events in files.</summary>
public class HighPriorityFileTrackStorage(
    ThreadDispatcherBase? mainThreadDispatcher,
    TrackCallFactoryBase? trackCallFactory,
    string path,
    BatchedTrackSettings? batchTrackSettings)
    : FileTrackStorage(
        mainThreadDispatcher, trackCallFactory, Path.Combine(path, "trackCallsHigh"), batchTrackSettings?.HighPrioritySettings);

/// <summary>Stores semi-structured events in files.</summary>
public class SemiStructuredEventFileTrackStorage(
    ThreadDispatcherBase? mainThreadDispatcher,
    TrackCallFactoryBase? trackCallFactory,
    string path,
    BatchedTrackSettings? batchTrackSettings)
    : FileTrackStorage(
        mainThreadDispatcher,
        trackCallFactory,
        Path.Combine(path, "trackCallsSemiStructured"),
        batchTrackSettings?.SemiStructuredEventSettings);
