namespace Vrelworks.Framework.Services.Analytics.Events.Buffers;

/// <content>
/// Sends events on the main thread. Each event of a batch has its own request, and the next batch starts after the last response.
/// </content>
public sealed partial class BufferThreadedSqlite
{
    private int _eventsCountInProgress;
    private int _rejectedEventCount;
    private long _lastRejectedEventId;

    private void OnEventsReady()
    {
        if (_readyStack.IsEmpty)
        {
            return;
        }

        var batch = _readyStack.Count;
        (_eventsCountInProgress, _rejectedEventCount) = (batch, 0);
        Logger.Debug("Sending '{0}' event(s) trough Http.", batch);
        var last = 0L;
        var rows = new List<Storage.EventRow>(batch);
        while (_readyStack.TryPop(out var row))
        {
            rows.Add(row);
            last = Math.Max(last, row.EventId);
        }

        foreach (var row in rows)
        {
            var isAnswered = false;
            try
            {
                _httpAdapter.SendEvent(_config, row.Value, id => Answer(id, true), id => Answer(id, false), row.EventId);
            }
            catch (Exception e)
            {
                Logger.Error("Event '{0}' cannot be sent: {1}", row.EventId, e.Message, e);
                Answer(row.EventId, false);
            }

            void Answer(long id, bool success)
            {
                if (!isAnswered)
                {
                    isAnswered = true;
                    HandleSentResult(id, success, batch, last);
                }
            }
        }
    }

    private void HandleSentResult(long id, bool success, int batch, long last)
    {
        if (success)
        {
            _sentStack.Push(id);
        }

        _eventsCountInProgress--;
        Logger.Debug("Received Http for Event: '{0}', Success={1}, Remaining events: {2}", id, success, _eventsCountInProgress);
        if (_eventsCountInProgress >= 1)
        {
            return;
        }

        Logger.Debug("All events has been sent.");
        if (_rejectedEventCount >= batch)
        {
            // The collector wants none of them; those behind them shall not wait for ever.
            Interlocked.Exchange(ref _lastRejectedEventId, last);
        }

        _inProgress = false;
    }

    private void OnBufferInitializationError()
    {
        Logger.Error("Buffer initialization failed error received. All data will be lost.");
        _pendingQueue.Clear();
    }
}
