namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>A tracking service that queues events and sends them in batches.</summary>
/// <remarks>Event handlers are called on the thread that triggers the event, with the service as the sender.</remarks>
public abstract class BatchedTrackServiceBase : TrackServiceBase, IDisposable
{
    /// <summary>Raised before a batch is sent. Subscribers can cancel individual events in the batch.</summary>
    public abstract event EventHandler<CancelableTrackBatchEventArgs>? OnBeforeSend;

    /// <summary>Raised when a track call is dropped. If it is still stored on disk, it is sent after the next start.</summary>
    public abstract event EventHandler<TrackCallDroppedEventArgs>? OnCallDropped;

    /// <summary>Raised when the server has accepted a batch or permanently rejected it.</summary>
    public abstract event EventHandler<TrackBatchEventArgs>? OnAfterSent;

    /// <summary>Raised when a track call has been loaded from disk.</summary>
    public abstract event EventHandler<TrackCallEventArgs>? OnTrackCallLoaded;

    /// <summary>Raised after each attempt to send a batch. An attempt also counts as failed if the batch must wait.</summary>
    public abstract event EventHandler<OnBatchFlushEventArgs>? OnBatchFlush;

    /// <summary>Raised when an event is dropped. If it is still stored on disk, it is sent after the next start.</summary>
    /// <remarks>Also raised for track calls if <see cref="OnCallDropped"/> has no subscribers.</remarks>
    public abstract event EventHandler<TrackEventDroppedEventArgs>? OnTrackEventDropped;

    /// <summary>
    /// Raised when an event has been loaded from disk. Also raised for track calls if <see cref="OnTrackCallLoaded"/> has no subscribers.
    /// </summary>
    public abstract event EventHandler<TrackEventEventArgs>? OnTrackEventLoaded;

    public virtual void Dispose()
    {
        Dispose(true);
        GC.SuppressFinalize(this);
    }

    /// <summary>Pauses the automatic sending of batches until <see cref="ResumeBatchers"/> is called.</summary>
    public virtual void PauseBatchers()
    {
    }

    public virtual void ResumeBatchers()
    {
    }

    protected abstract void Dispose(bool disposing);
}
