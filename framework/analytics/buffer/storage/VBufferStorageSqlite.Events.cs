using Microsoft.Data.Sqlite;
using Consts = Vrelworks.Framework.Services.Analytics.Events.Buffers.Storage.VBufferStorageSqliteConsts;

namespace Vrelworks.Framework.Services.Analytics.Events.Buffers.Storage;

/// <content>Reads and writes the stored events.</content>
public sealed partial class VBufferStorageSqlite
{
    /// <summary>IDs of the unreadable rows found since the database was opened. The rows are not deleted.</summary>
    private readonly HashSet<long> _unreadableEventIds = [];

    /// <summary>Returns the event as encrypted JSON, or null if that fails.</summary>
    public string? SerializeEvent(Event? ev)
    {
        if (ev == null)
        {
            _logger.Error("Provided event for serialization is a NULL object.");
            return null;
        }

        try
        {
            return _cryptoProvider.Encrypt(ev.ToJson());
        }
        catch (Exception e)
        {
            _logger.Error("Event Serialization or Encryption has been failed just before adding it to Buffer storage: " + e.Message);
            return null;
        }
    }

    public Event? UnserializeEvent(string? text) => TryDeserializeEvent(text, out var storedEvent) ? storedEvent : null;

    public bool ValidateSerializedEvent(string? text) => UnserializeEvent(text) != null;

    public BatchInsertEvent PrepareEventBatchInsert() => BatchEventFactory.CreateBatchInsertEvent(this);

    public BatchQueryEvent PrepareEventBatchDelete() => BatchEventFactory.CreateBatchQueryEvent(this, Consts.QueryBatchDeleteEvent_MId);

    public BatchQueryEvent PrepareEventBatchUpdateInProgress() =>
        BatchEventFactory.CreateBatchQueryEvent(this, Consts.QueryBatchUpdateEventInProgress_MId);

    /// <summary>Returns the oldest readable events and marks them as selected for sending.</summary>
    /// <param name="limit">The maximum number of events.</param>
    /// <param name="afterEventId">Only events with higher IDs are returned.</param>
    public EventRow[] PrepareNextEventsForSending(int limit, long afterEventId = 0)
    {
        if (!IsReady())
        {
            _logger.Error("Database is not ready to get any data.");
            return [];
        }

        var lastReadId = afterEventId;
        var rows = new List<EventRow>(limit);
        using var markAsSelected = PrepareEventBatchUpdateInProgress();

        // Unreadable events do not count towards the limit, so more than one query may be necessary.
        var hasMoreRows = true;
        while (rows.Count < limit && hasMoreRows)
        {
            var readRowCount = 0;
            QueryRead(
                Consts.QuerySelectEvents_QLimit,
                parameters =>
                {
                    parameters.AddWithValue("@id", lastReadId);
                    parameters.AddWithValue("@limit", limit);
                },
                reader =>
                {
                    readRowCount++;
                    if (rows.Count == limit)
                    {
                        return;
                    }

                    lastReadId = reader.GetInt64(reader.GetOrdinal("vevent_id"));
                    if (ReadEvent(lastReadId, reader) is { } row)
                    {
                        rows.Add(row);
                        markAsSelected.AddId(lastReadId);
                    }
                });
            hasMoreRows = readRowCount == limit;
        }

        if (rows.Count > 0)
        {
            markAsSelected.Execute();
        }

        return [.. rows];
    }

    public bool InsertEvent(Event ev) => SerializeEvent(ev) is { } text && InsertEventRaw(text);

    /// <summary>Stores an event that is already encrypted. Returns whether this succeeded.</summary>
    public bool InsertEventRaw(string text)
    {
        var isWritten = IsReadyToWrite() && InsertRow() > 0;
        if (!isWritten)
        {
            _logger.Error("Event adding to buffer has failed.");
        }

        return isWritten;

        int InsertRow() => QueryWrite(Consts.QueryInsertEvent_CData_CDatelineUtc, parameters =>
        {
            parameters.AddWithValue("@data", text);
            parameters.AddWithValue("@dateline_utc", AnalyticsUtils.GetTime());
        });
    }

    public bool Delete(EventRow row) => DeleteById(row.EventId);

    public bool DeleteById(long id) =>
        IsReadyToWrite() && QueryWrite(Consts.QueryDeleteEvent_CId, parameters => parameters.AddWithValue("@id", id)) > 0;

    /// <returns>
    /// Whether the text could be decrypted and parsed. If the text contains no event, <paramref name="storedEvent"/> is null although the
    /// method returns true.
    /// </returns>
    internal bool TryDeserializeEvent(string? text, out Event? storedEvent)
    {
        storedEvent = null;
        if (string.IsNullOrEmpty(text))
        {
            _logger.Error("Provided event data for unserialization is an empty string.");
            return false;
        }

        try
        {
            storedEvent = Event.FromJson(_cryptoProvider.Decrypt(text));
            return true;
        }
        catch (Exception e)
        {
            _logger.Error("Event Unserialization or Decryption has been failed just before adding it to Buffer storage: " + e.Message);
            return false;
        }
    }

    /// <summary>Returns all events that can be read from the damaged table, keyed by ID.</summary>
    /// <remarks>The table is read from both ends, because reading stops at the damaged part.</remarks>
    private SortedDictionary<long, (string Data, long DatelineUtc)> ReadUndamagedEvents()
    {
        const string OldestFirstQuery = Consts.QuerySelectEvents;
        const string NewestFirstQuery = Consts.QuerySelectEvents + " DESC";
        var events = new SortedDictionary<long, (string, long)>();
        QueryRead(OldestFirstQuery, null, AddEvent);
        QueryRead(NewestFirstQuery, null, AddEvent);
        return events;

        void AddEvent(SqliteDataReader reader) => events[reader.GetInt64(0)] = (reader.GetString(1), reader.GetInt64(2));
    }

    /// <summary>Returns the event in a row, or null if it is unreadable.</summary>
    private EventRow? ReadEvent(long eventId, SqliteDataReader reader)
    {
        if (_unreadableEventIds.Contains(eventId))
        {
            return null;
        }

        if (UnserializeEvent(reader.GetString(reader.GetOrdinal("data"))) is not { } storedEvent)
        {
            _unreadableEventIds.Add(eventId);
            return null;
        }

        var datelineUtc = reader.GetInt64(reader.GetOrdinal("dateline_utc"));
        var isInProgress = reader.GetInt64(reader.GetOrdinal("in_progress")) != 0;
        return new EventRow(eventId, storedEvent, datelineUtc, isInProgress);
    }

    private void InsertEvents(SortedDictionary<long, (string Data, long DatelineUtc)> events)
    {
        using var insertCommand = PrepareEventBatchInsert();
        BeginTransaction();
        foreach (var (data, datelineUtc) in events.Values)
        {
            insertCommand.SetEvent(data, datelineUtc);
            insertCommand.Execute();
        }

        CommitTransaction();
    }

    private bool IsReadyToWrite()
    {
        if (IsReady())
        {
            return true;
        }

        _logger.Error("Database is not ready for insert any data.");
        return false;
    }
}
