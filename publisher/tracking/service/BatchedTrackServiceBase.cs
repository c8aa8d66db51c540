namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>
/// A tracking service that queues what is logged and sends it in batches. Handlers are called on the thread that causes the event, with the
/// service as sender.
/// </summary>
public abstract class BatchedTrackServiceBase : TrackServiceBase, IDisposable
{
    /// <summary>A batch is about to leave; subscribers may cancel what is in it.</summary>
    public abstract event EventHandler<CancelableTrackBatchEventArgs>? OnBeforeSend;

    /// <summary>A legacy call will not be sent.</summary>
    public abstract event EventHandler<TrackCallDroppedEventArgs>? OnCallDropped;

    /// <summary>A batch has been answered for good, well or badly.</summary>
    public abstract event EventHandler<TrackBatchEventArgs>? OnAfterSent;

    /// <summary>A legacy call came back from the disk and is queued again.</summary>
    public abstract event EventHandler<TrackCallEventArgs>? OnTrackCallLoaded;

    /// <summary>A batch was to be sent, also one that is held back.</summary>
    public abstract event EventHandler<OnBatchFlushEventArgs>? OnBatchFlush;

    /// <summary>An event will not be sent; also a legacy call, when nobody listens to <see cref="OnCallDropped"/>.</summary>
    public abstract event EventHandler<TrackEventDroppedEventArgs>? OnTrackEventDropped;

    /// <summary>An event came back from the disk; also a legacy call, when nobody listens to <see cref="OnTrackCallLoaded"/>.</summary>
    public abstract event EventHandler<TrackEventEventArgs>? OnTrackEventLoaded;

    public virtual void Dispose()
    {
        Dispose(true);
        GC.SuppressFinalize(this);
    }

    /// <summary>Sends nothing by itself until <see cref="ResumeBatchers"/>.</summary>
    public virtual void PauseBatchers()
    {
    }

    public virtual void ResumeBatchers()
    {
    }

    protected abstract void Dispose(bool disposing);
}
