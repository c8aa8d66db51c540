using Quenza.Core.Util;

namespace Quenza.Qdk.Durezazi.Duvaz.Impl;

/// <summary>Keeps events that may wait.</summary>
public class NormalPriorityFileTrackStorage(
    ThreadDispatcherBase? mainThreadDispatcher, TrackCallFactoryBase? trackCallFactory, string path, BatchedTrackSettings? batchTrackSettings)
    : FileTrackStorage(
        mainThreadDispatcher, trackCallFactory, Path.Combine(path, "trackCallsNormal"), batchTrackSettings?.NormalPrioritySettings);

/// <summary>Keeps events that are to arrive first.</summary>
public class HighPriorityFileTrackStorage(
    ThreadDispatcherBase? mainThreadDispatcher, TrackCallFactoryBase? trackCallFactory, string path, BatchedTrackSettings? batchTrackSettings)
    : FileTrackStorage(
        mainThreadDispatcher, trackCallFactory, Path.Combine(path, "trackCallsHigh"), batchTrackSettings?.HighPrioritySettings);

/// <summary>Keeps events whose data has a free part.</summary>
public class SemiStructuredEventFileTrackStorage(
    ThreadDispatcherBase? mainThreadDispatcher, TrackCallFactoryBase? trackCallFactory, string path, BatchedTrackSettings? batchTrackSettings)
    : FileTrackStorage(
        mainThreadDispatcher,
        trackCallFactory,
        Path.Combine(path, "trackCallsSemiStructured"),
        batchTrackSettings?.SemiStructuredEventSettings);
