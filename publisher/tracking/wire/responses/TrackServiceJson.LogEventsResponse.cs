/*
 * Parses the response to a batch of events and determines what happened to a single event. Parsing
 * goes from the response to its batches and their records, with ResponseReader reporting malformed
 * data as an exception. GetResult first searches for the event's batch, then checks whether the
 * whole batch failed, and only then looks for a record with the event's index. Unlike the response
 * to track calls, an error also tells whether the event was stored nevertheless.
 */
using System.Net;
using Quenza.Core.Util;

namespace Quenza.Qdk.Durezazi.Duvaz;

public partial class TrackServiceJson
{
    /// <summary>The server's response to batches of events. It contains only batches and events with errors.</summary>
    public readonly record struct LogEventsResponse(
        int TotalBatches, IReadOnlyDictionary<string, LogEventsUniqueBatchResponse> BatchResults)
    {
        /// <summary>
        /// The number of batches is required, while the list of results is optional. Its entries
        /// are keyed by UUID, so a repeated UUID is an error.
        /// </summary>
        public static LogEventsResponse ParseOrThrow(object? json)
        {
            const string Name = "logEvents response";
            var response = ResponseReader.ReadObject(json, Name);
            return new LogEventsResponse(
                CollectionsUtil.GetIntOrThrow(response, "batches"),
                ResponseReader.ReadList(
                    response, "batchResults", LogEventsUniqueBatchResponse.ParseOrThrow, static batch => batch.BatchUuid, Name));
        }

        public LogEventsUniqueBatchResponse? BatchResponseByBUuid(string bUuid) =>
            BatchResults.TryGetValue(bUuid, out var batch) ? batch : null;

        /// <summary>
        /// The event must have been assigned to a batch before, because both its BatchUuid and its
        /// BatchIndex are needed to find it in the response.
        /// </summary>
        internal Result<TrackEventError> GetResult(TrackEvent trackEvent)
        {
            var batch = BatchResponseByBUuid(trackEvent.BatchUuid!);
            if (batch == null)
            {
                // The response contains only batches and events with errors.
                return Result<TrackEventError>.Success();
            }

            // This check must come before the search for a record. A rejected batch has no
            // records, so its events would otherwise appear to be successful.
            if (batch.Value.IsBatchFailure)
            {
                // None of the events in a rejected batch were stored, so they all get the error of
                // the batch.
                return CreateError(batch.Value.ErrorCode, batch.Value.ErrorMsg, hasBeenLogged: false);
            }

            // For example, a record with HTTP code 200 and error code 5 gives an error with
            // EventHasBeenLogged set to true. With HTTP code 400, the flag is false.
            var record = batch.Value.RecordResponseByIndex(trackEvent.BatchIndex);

            // The server can store an event despite an error.
            return record == null
                ? Result<TrackEventError>.Success()
                : CreateError(record.Value.ErrorCode, record.Value.ErrorMsg, hasBeenLogged: !record.Value.IsRecordFullFailure);
        }

        private static Result<TrackEventError> CreateError(int code, string message, bool hasBeenLogged) => Result<TrackEventError>.Error(
            new TrackEventError { ErrorCode = code, ErrorMsg = message, EventHasBeenLogged = hasBeenLogged });
    }

    public readonly record struct LogEventsUniqueBatchResponse(
        string BatchUuid, int HttpCode, int ErrorCode, string ErrorMsg, IReadOnlyDictionary<int, LogEventsRecordResponse> Records)
    {
        /// <summary>Whether the server rejected the whole batch.</summary>
        public bool IsBatchFailure => HttpCode >= (int)HttpStatusCode.BadRequest;

        public static LogEventsUniqueBatchResponse ParseOrThrow(object? json)
        {
            var batch = ResponseReader.ReadObject(json, "logBatch/logEvents batch response");
            var httpCode = CollectionsUtil.GetInt(batch, "httpCode", defaultValue: 0);
            var batchUuid = CollectionsUtil.GetStringOrThrow(batch, "batchUuid");
            // Only a batch with status 200 has its records parsed, so malformed records in a
            // rejected batch cannot cause an exception.
            IReadOnlyDictionary<int, LogEventsRecordResponse> records = httpCode == (int)HttpStatusCode.OK
                ? ResponseReader.ReadList(
                    batch, "records", LogEventsRecordResponse.ParseOrThrow, static record => record.Index, "logEvents batch response")
                : new Dictionary<int, LogEventsRecordResponse>();
            return new LogEventsUniqueBatchResponse(
                batchUuid,
                httpCode,
                CollectionsUtil.GetInt(batch, "errorCode", defaultValue: 0),
                CollectionsUtil.GetString(batch, "errorMsg", defaultValue: ""),
                records);
        }

        public LogEventsRecordResponse? RecordResponseByIndex(int index) => Records.TryGetValue(index, out var record) ? record : null;
    }

    /// <param name="QTrackEvent">The event type detected by the server.</param>
    public readonly record struct LogEventsRecordResponse(int Index, string QTrackEvent, int HttpCode, int ErrorCode, string ErrorMsg)
    {
        /// <summary>Whether the server rejected the event. If false, the server stored the event despite an error.</summary>
        public bool IsRecordFullFailure => HttpCode >= (int)HttpStatusCode.BadRequest;

        /// <summary>
        /// Only the index must be present, since GetResult finds the record by it. Each record has
        /// its own HTTP code, separate from that of the batch, and IsRecordFullFailure depends on
        /// it alone.
        /// </summary>
        public static LogEventsRecordResponse ParseOrThrow(object? json)
        {
            var record = ResponseReader.ReadObject(json, "logEvents batch record response");
            return new LogEventsRecordResponse(
                CollectionsUtil.GetIntOrThrow(record, "index"),
                CollectionsUtil.GetString(record, "qtrackEvent", defaultValue: ""),
                CollectionsUtil.GetInt(record, "httpCode", defaultValue: 0),
                CollectionsUtil.GetInt(record, "errorCode", defaultValue: 0),
                CollectionsUtil.GetString(record, "errorMsg", defaultValue: ""));
        }
    }
}
