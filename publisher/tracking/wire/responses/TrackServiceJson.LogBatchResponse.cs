/*
 * Parses the response to a batch of track calls and finds the result of a single call in it.
 * ParseOrThrow works from the outside in: the response reads its batches, and each batch reads its
 * records, through ResponseReader. GetResult then looks up a call by its BatchUuid and, within
 * that batch, by its BatchIndex. Since only errors are listed, a missing batch or record means
 * success.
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
        /// Requires "batches", but a response without "batchResults" yields an empty dictionary, so
        /// each call counts as successful. Two batches with the same UUID make ToDictionary throw,
        /// which ReadList turns into an InvalidDataException.
        /// </summary>
        public static LogBatchResponse ParseOrThrow(object? json)
        {
            const string Name = "logBatch response";
            var response = ResponseReader.ReadObject(json, Name);
            return new LogBatchResponse(
                CollectionsUtil.GetIntOrThrow(response, "batches"),
                ResponseReader.ReadList(
                    response, "batchResults", LogBatchUniqueBatchResponse.ParseOrThrow, static batch => batch.BatchUuid, Name));
        }

        public LogBatchUniqueBatchResponse? BatchResponseByBUuid(string bUuid) =>
            BatchResults.TryGetValue(bUuid, out var batch) ? batch : null;

        /// <summary>Returns success if the server accepted a track call, or otherwise the error.</summary>
        internal Result<LogBatchCallError> GetResult(TrackCallBase call)
        {
            // The call must already belong to a batch, because a dictionary lookup with a null key
            // throws.
            var batch = BatchResponseByBUuid(call.BatchUuid!);
            if (batch == null)
            {
                // The response contains only batches with errors.
                return Result<LogBatchCallError>.Success();
            }

            if (batch.Value.IsBatchFailure)
            {
                return Result<LogBatchCallError>.Error((LogBatchCallError)batch.Value.ErrorCode, batch.Value.ErrorMsg);
            }

            // If the batch lists only a record with index 2, the calls with indexes 0 and 1
            // succeed and the call with index 2 gets the error of that record.
            var record = batch.Value.RecordResponseByIndex(call.BatchIndex);
            return record == null
                ? Result<LogBatchCallError>.Success()
                : Result<LogBatchCallError>.Error((LogBatchCallError)record.Value.ErrorCode, record.Value.ErrorMsg);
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
            var batch = ResponseReader.ReadObject(json, Name);
            // A missing code becomes 0, which is not 200, so the batch counts as rejected.
            var httpCode = CollectionsUtil.GetInt(batch, "httpCode", defaultValue: 0);
            var batchUuid = CollectionsUtil.GetStringOrThrow(batch, "batchUuid");
            // Records are read only for status 200. Otherwise the dictionary is empty rather than
            // null, so lookups by index still work.
            IReadOnlyDictionary<int, LogBatchRecordResponse> records = httpCode == (int)HttpStatusCode.OK
                ? ResponseReader.ReadList(batch, "records", LogBatchRecordResponse.ParseOrThrow, static record => record.Index, Name)
                : new Dictionary<int, LogBatchRecordResponse>();
            return new LogBatchUniqueBatchResponse(
                batchUuid,
                httpCode,
                CollectionsUtil.GetInt(batch, "errorCode", defaultValue: 0),
                CollectionsUtil.GetString(batch, "errorMsg", defaultValue: ""),
                records);
        }

        public LogBatchRecordResponse? RecordResponseByIndex(int index) => Records.TryGetValue(index, out var record) ? record : null;
    }

    public readonly record struct LogBatchRecordResponse(int Index, int ErrorCode, string ErrorMsg)
    {
        /// <summary>
        /// The index is required because it is the key of the record. An error here fails the whole
        /// response: ReadList wraps it once for "records" and again for "batchResults", so the
        /// final message names both lists.
        /// </summary>
        public static LogBatchRecordResponse ParseOrThrow(object? json)
        {
            var record = ResponseReader.ReadObject(json, "logBatch batch record response");
            return new LogBatchRecordResponse(
                CollectionsUtil.GetIntOrThrow(record, "index"),
                CollectionsUtil.GetInt(record, "errorCode", defaultValue: 0),
                CollectionsUtil.GetString(record, "errorMsg", defaultValue: ""));
        }
    }
}
