using Quenza.Core.Util;

namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>Queues events for the server, stores them on disk, and sends them in batches. Can be called from any thread.</summary>
internal sealed class TrackEventQueue(
    Batcher<TrackEventBase> batcher, IBatchedTrackStorage? storage, bool isHighPriority, int maxEventsPerBatchUuid)
    : IDisposable
{
    private readonly Lock _lock = new();
    private readonly Queue<TrackEventBase> _waitingEvents = new();
    private string _batchUuid = "";
    private int _recordIndex;

    public Batcher<TrackEventBase> Batcher { get; } = batcher;

    public IBatchedTrackStorage? Storage { get; } = storage;

    public bool IsHighPriority { get; } = isHighPriority;

    /// <summary>
    /// Whether the current batch cannot be sent yet, for example because the device is offline. Used only in callbacks of
    /// <see cref="Batcher"/>.
    /// </summary>
    public bool IsBatchDelayed { get; set; }

    /// <summary>Assigns the batch UUID and index that the server uses to recognise an event that arrives more than once.</summary>
    public void AssignBatchUuidAndIndex(TrackEvent trackEvent)
    {
        lock (_lock)
        {
            if (_batchUuid.Length == 0 || _recordIndex >= maxEventsPerBatchUuid)
            {
                _batchUuid = Guid.NewGuid().ToString();
                _recordIndex = 0;
            }

            trackEvent.SetBatchUuidAndIndex(_batchUuid, _recordIndex);
            _recordIndex++;
        }
    }

    /// <summary>
    /// Queues an event that was loaded from disk. If the queue is full, the event waits for space instead of replacing another event.
    /// </summary>
    public void AddLoadedEvent(TrackEventBase trackEvent)
    {
        lock (_lock)
        {
            _waitingEvents.Enqueue(trackEvent);
        }

        AddWaitingEvents();
    }

    /// <summary>Moves waiting events to the batcher's queue until the queue is full.</summary>
    public void AddWaitingEvents()
    {
        while (Batcher.QueuedJobs < Batcher.MaxQueuedJobs)
        {
            TrackEventBase? next;
            lock (_lock)
            {
                if (!_waitingEvents.TryDequeue(out next))
                {
                    return;
                }
            }

            Batcher.Add(next);
        }
    }

    public void Dispose()
    {
        Batcher.Dispose();
        Storage?.Dispose();
    }
}
