using Quenza.Core.Util;

namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>One of the ways to the server: a batcher, the storage behind it, and the numbers that its events get. Any thread.</summary>
internal sealed class TrackLane(Batcher<TrackEventBase> batcher, IBatchedTrackStorage? storage, bool isHighPriority, int uniqueBatchSize)
    : IDisposable
{
    private readonly Lock _gate = new();
    private readonly Queue<TrackEventBase> _loaded = new();
    private string _batchUuid = "";
    private int _recordIndex;

    public Batcher<TrackEventBase> Batcher { get; } = batcher;

    public IBatchedTrackStorage? Storage { get; } = storage;

    public bool IsHighPriority { get; } = isHighPriority;

    /// <summary>Whether the batch that is being prepared has to wait. Only the batcher's pass uses it.</summary>
    public bool IsHeldBack { get; set; }

    /// <summary>Gives an event the stamp by which the server knows it, however often it arrives.</summary>
    public void Stamp(TrackEvent trackEvent)
    {
        lock (_gate)
        {
            if (_batchUuid.Length == 0 || _recordIndex >= uniqueBatchSize)
            {
                (_batchUuid, _recordIndex) = (Guid.NewGuid().ToString(), 0);
            }

            trackEvent.Stamp(_batchUuid, _recordIndex++);
        }
    }

    /// <summary>Queues an event that came back from the disk; where there is no room, it waits rather than drive out another.</summary>
    public void AddLoaded(TrackEventBase trackEvent)
    {
        lock (_gate)
        {
            _loaded.Enqueue(trackEvent);
        }

        AddWaiting();
    }

    /// <summary>Queues as many of the waiting events as there is room for.</summary>
    public void AddWaiting()
    {
        while (Batcher.QueuedJobs < Batcher.MaxQueuedJobs)
        {
            TrackEventBase? next;
            lock (_gate)
            {
                if (!_loaded.TryDequeue(out next))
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
