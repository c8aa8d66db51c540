/*
 * Turns the server's JSON answer to a logBatch request into typed values and then into the outcome
 * of a single call. Parsing runs from the top down: the response reads its batches and each batch
 * reads its records, both through AnswerReader, which indexes them by batch UUID and by call
 * index. Since the answer lists only failures, a lookup that finds nothing means success. ResultOf
 * joins the two lookups, so a call must have its BatchUuid and BatchIndex set first.
 */
using System.Net;
using Quenza.Core.Util;

namespace Quenza.Qdk.Durezazi.Duvaz;

public partial class TrackServiceJson
{
    /// <summary>The server's response to batches of track calls. It contains only batches and calls with errors.</summary>
    public readonly record struct LogBatchResponse(int TotalBatches, IReadOnlyDictionary<string, LogBatchUniqueBatchResponse> BatchResults)
    {
        /// <summary>
        /// Throws InvalidDataException when json is not an object. A missing batchResults gives an
        /// empty dictionary, but two batches with the same UUID make the whole parse fail.
        /// </summary>
        public static LogBatchResponse ParseOrThrow(object? json)
        {
            const string Name = "logBatch response";
            var answer = AnswerReader.ReadObject(json, Name);
            return new LogBatchResponse(
                CollectionsUtil.GetIntOrThrow(answer, "batches"),
                AnswerReader.ReadList(
                    answer, "batchResults", LogBatchUniqueBatchResponse.ParseOrThrow, static batch => batch.BatchUuid, Name));
        }

        public LogBatchUniqueBatchResponse? BatchResponseByBUuid(string bUuid) =>
            BatchResults.TryGetValue(bUuid, out var batch) ? batch : null;

        internal Result<LogBatchCallError> ResultOf(TrackCallBase call)
        {
            // The UUID must be set by now, because a dictionary lookup throws on a null key.
            if (BatchResponseByBUuid(call.BatchUuid!) is not { } batch)
            {
                return Result<LogBatchCallError>.Success();
            }

            if (batch.IsBatchFailure)
            {
                return Result<LogBatchCallError>.Error((LogBatchCallError)batch.ErrorCode, batch.ErrorMsg);
            }

            // For example, if the batch lists only a record with index 2 and errorCode 5, the call
            // with BatchIndex 2 gets error 5 and the call with BatchIndex 0 succeeds.
            return batch.RecordResponseByIndex(call.BatchIndex) is { } record
                ? Result<LogBatchCallError>.Error((LogBatchCallError)record.ErrorCode, record.ErrorMsg)
                : Result<LogBatchCallError>.Success();
        }
    }

    public readonly record struct LogBatchUniqueBatchResponse(
        string BatchUuid, int HttpCode, int ErrorCode, string ErrorMsg, IReadOnlyDictionary<int, LogBatchRecordResponse> Records)
    {
        /// <summary>Whether the server rejected the whole batch.</summary>
        public bool IsBatchFailure => HttpCode != (int)HttpStatusCode.OK;

        public static LogBatchUniqueBatchResponse ParseOrThrow(object? json)
        {
            const string Name = "logBatch batch response";
            var batch = AnswerReader.ReadObject(json, Name);
            // A missing httpCode becomes 0, which is not 200, so the batch counts as rejected and
            // its records are not read.
            var httpCode = CollectionsUtil.GetInt(batch, "httpCode", 0);
            return new LogBatchUniqueBatchResponse(
                CollectionsUtil.GetStringOrThrow(batch, "batchUuid"),
                httpCode,
                CollectionsUtil.GetInt(batch, "errorCode", 0),
                CollectionsUtil.GetString(batch, "errorMsg", ""),
                httpCode == (int)HttpStatusCode.OK
                    ? AnswerReader.ReadList(batch, "records", LogBatchRecordResponse.ParseOrThrow, static record => record.Index, Name)
                    : new Dictionary<int, LogBatchRecordResponse>());
        }

        public LogBatchRecordResponse? RecordResponseByIndex(int index) => Records.TryGetValue(index, out var record) ? record : null;
    }

    public readonly record struct LogBatchRecordResponse(int Index, int ErrorCode, string ErrorMsg)
    {
        public static LogBatchRecordResponse ParseOrThrow(object? json)
        {
            var record = AnswerReader.ReadObject(json, "logBatch batch record response");
            return new LogBatchRecordResponse(
                CollectionsUtil.GetIntOrThrow(record, "index"),
                CollectionsUtil.GetInt(record, "errorCode", 0),
                CollectionsUtil.GetString(record, "errorMsg", ""));
        }
    }
}
