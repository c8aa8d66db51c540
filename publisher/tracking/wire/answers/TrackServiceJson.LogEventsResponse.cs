/*
 * Parses the server's JSON answer to a logEvents request and works out what happened to a single
 * event. The nested parsers build batches keyed by UUID and records keyed by event index, and any
 * entry they read that lacks its key or repeats one fails the whole parse. ResultOf looks up the
 * batch first and the record second, and takes a missing entry as success. An error also says
 * whether the server stored the event, which the record's own HTTP code decides.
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
        public static LogEventsResponse ParseOrThrow(object? json)
        {
            const string Name = "logEvents response";
            var answer = AnswerReader.ReadObject(json, Name);
            return new LogEventsResponse(
                CollectionsUtil.GetIntOrThrow(answer, "batches"),
                AnswerReader.ReadList(
                    answer, "batchResults", LogEventsUniqueBatchResponse.ParseOrThrow, static batch => batch.BatchUuid, Name));
        }

        public LogEventsUniqueBatchResponse? BatchResponseByBUuid(string bUuid) =>
            BatchResults.TryGetValue(bUuid, out var batch) ? batch : null;

        internal Result<TrackEventError> ResultOf(TrackEvent trackEvent)
        {
            // A null BatchUuid would throw here, so events must be assigned to a batch before
            // their result is asked for.
            if (BatchResponseByBUuid(trackEvent.BatchUuid!) is not { } batch)
            {
                return Result<TrackEventError>.Success();
            }

            if (batch.IsBatchFailure)
            {
                // Every event of a rejected batch gets the batch's own error and is reported as
                // not logged.
                return Refuse(batch.ErrorCode, batch.ErrorMsg, false);
            }

            // A listed event may still be stored: a record with httpCode 200 gives
            // EventHasBeenLogged true, while one with 400 gives false. Both are errors to the
            // caller.
            return batch.RecordResponseByIndex(trackEvent.BatchIndex) is { } record
                ? Refuse(record.ErrorCode, record.ErrorMsg, !record.IsRecordFullFailure)
                : Result<TrackEventError>.Success();
        }

        private static Result<TrackEventError> Refuse(int code, string message, bool hasBeenLogged) => Result<TrackEventError>.Error(
            new TrackEventError { ErrorCode = code, ErrorMsg = message, EventHasBeenLogged = hasBeenLogged });
    }

    public readonly record struct LogEventsUniqueBatchResponse(
        string BatchUuid, int HttpCode, int ErrorCode, string ErrorMsg, IReadOnlyDictionary<int, LogEventsRecordResponse> Records)
    {
        /// <summary>Whether the server rejected the whole batch.</summary>
        public bool IsBatchFailure => HttpCode > 399;

        public static LogEventsUniqueBatchResponse ParseOrThrow(object? json)
        {
            var batch = AnswerReader.ReadObject(json, "logBatch/logEvents batch response");
            // Only 200 lets the records be read. For any other code, including the 0 that replaces
            // a missing one, Records is empty.
            var httpCode = CollectionsUtil.GetInt(batch, "httpCode", 0);
            return new LogEventsUniqueBatchResponse(
                CollectionsUtil.GetStringOrThrow(batch, "batchUuid"),
                httpCode,
                CollectionsUtil.GetInt(batch, "errorCode", 0),
                CollectionsUtil.GetString(batch, "errorMsg", ""),
                httpCode == (int)HttpStatusCode.OK
                    ? AnswerReader.ReadList(
                        batch, "records", LogEventsRecordResponse.ParseOrThrow, static record => record.Index, "logEvents batch response")
                    : new Dictionary<int, LogEventsRecordResponse>());
        }

        public LogEventsRecordResponse? RecordResponseByIndex(int index) => Records.TryGetValue(index, out var record) ? record : null;
    }

    /// <param name="QTrackEvent">The type of event that the server detected.</param>
    public readonly record struct LogEventsRecordResponse(int Index, string QTrackEvent, int HttpCode, int ErrorCode, string ErrorMsg)
    {
        /// <summary>Whether the server did not store the event at all.</summary>
        public bool IsRecordFullFailure => HttpCode > 399;

        public static LogEventsRecordResponse ParseOrThrow(object? json)
        {
            // Only index is required, since it is the key that matches a record to its event. A
            // missing httpCode becomes 0, which is below 400, so the event counts as stored.
            var record = AnswerReader.ReadObject(json, "logEvents batch record response");
            return new LogEventsRecordResponse(
                CollectionsUtil.GetIntOrThrow(record, "index"),
                CollectionsUtil.GetString(record, "qtrackEvent", ""),
                CollectionsUtil.GetInt(record, "httpCode", 0),
                CollectionsUtil.GetInt(record, "errorCode", 0),
                CollectionsUtil.GetString(record, "errorMsg", ""));
        }
    }
}
