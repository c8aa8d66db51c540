namespace Vrelworks.Framework.Services.Analytics.Events.Buffers;

/// <content>
/// Sends events on the main thread. Each event in a batch is sent in its own request, and the next batch starts after the last response.
/// </content>
public sealed partial class BufferThreadedSqlite
{
    private int _eventsCountInProgress;
    private int _rejectedEventCount;

    /// <summary>
    /// The ID of the last event in a batch that the analytics server has rejected completely, or 0. The next batch contains only later
    /// events.
    /// </summary>
    private long _lastRejectedEventId;

    /// <summary>Sends all events that the worker thread has selected.</summary>
    private void OnEventsReady()
    {
        if (_readyStack.IsEmpty)
        {
            return;
        }

        var rows = new List<Storage.EventRow>(_readyStack.Count);
        while (_readyStack.TryPop(out var row))
        {
            rows.Add(row);
        }

        _eventsCountInProgress = rows.Count;
        _rejectedEventCount = 0;
        Logger.Debug("Sending '{0}' event(s) trough Http.", rows.Count);
        var lastEventId = rows.Max(static row => row.EventId);
        foreach (var row in rows)
        {
            SendEvent(row, rows.Count, lastEventId);
        }
    }

    /// <summary>
    /// Sends an event. Only the first reported result is used, because the HTTP adapter may throw an exception after it has called a
    /// callback.
    /// </summary>
    private void SendEvent(Storage.EventRow row, int batchSize, long lastEventId)
    {
        var hasResult = false;
        try
        {
            _httpAdapter.SendEvent(
                _config,
                row.Value,
                eventId => HandleFirstResult(eventId, isSuccess: true),
                eventId => HandleFirstResult(eventId, isSuccess: false),
                row.EventId);
        }
        catch (Exception e)
        {
            Logger.Error("Event '{0}' cannot be sent: {1}", row.EventId, e.Message, e);
            HandleFirstResult(row.EventId, isSuccess: false);
        }

        void HandleFirstResult(long eventId, bool isSuccess)
        {
            if (!hasResult)
            {
                hasResult = true;
                HandleSentResult(eventId, isSuccess, batchSize, lastEventId);
            }
        }
    }

    /// <summary>
    /// Processes the result of sending an event. The last result of a batch allows the worker thread to select the next batch.
    /// </summary>
    private void HandleSentResult(long eventId, bool isSuccess, int batchSize, long lastEventId)
    {
        if (isSuccess)
        {
            _sentStack.Push(eventId);
        }

        _eventsCountInProgress--;
        Logger.Debug("Received Http for Event: '{0}', Success={1}, Remaining events: {2}", eventId, isSuccess, _eventsCountInProgress);
        if (_eventsCountInProgress > 0)
        {
            return;
        }

        // The batch is complete, even if some of its events could not be sent.
        Logger.Debug("All events has been sent.");
        var isBatchRejected = _rejectedEventCount >= batchSize;
        if (isBatchRejected)
        {
            // Skips the whole batch, so that later events are still sent. The worker thread reads this field.
            Interlocked.Exchange(ref _lastRejectedEventId, lastEventId);
        }

        _inProgress = false;
    }

    private void OnBufferInitializationError()
    {
        Logger.Error("Buffer initialization failed error received. All data will be lost.");
        _pendingQueue.Clear();
    }
}
