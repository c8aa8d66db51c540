using Quenza.Core.ErrorHandling;
using Quenza.Core.JsonUtil;
using Quenza.Core.Net;
using Quenza.Core.Tasks;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;

namespace Quenza.Qdk.Durezazi.Duvaz;

/// <content>
/// Sends events and track calls in batches. The server recognises a record by its batch UUID and index. They are assigned here if they are
/// missing.
/// </content>
public partial class TrackServiceJson
{
    private const string ResponseUnreadableMessage = "Failed to extract response";

    // Writing 1,000 events as JSON can take several milliseconds, so large batches are written on a worker thread.
    private const int LargeBatchSize = 200;

    public override Task<Result<LogEventsResult, LogEventsError>> LogEvents(IEnumerable<TrackEventBase>? trackEvents) => RunSafely(
        () =>
        {
            if (!Preconditions.NotNull(trackEvents, nameof(trackEvents)))
            {
                return CreateLogEventsError(PreconditionFailedMessage);
            }

            var events = PrepareEvents(trackEvents!);
            if (events == null)
            {
                return CreateLogEventsError(PreconditionFailedMessage);
            }

            if (events.Count >= LargeBatchSize)
            {
                return SendLargeBatch(events);
            }

            var senderProperties = CreateSenderProperties();
            return SendEvents(events, senderProperties == null ? null : WriteEvents(events, senderProperties));
        },
        static e => CreateLogEventsError(ExceptionMessage, e));

    public override Task<Result<LogBatchResult, LogBatchError>> LogBatch(IEnumerable<TrackCallBase>? trackCalls) => RunSafely(
        () =>
        {
            if (!Preconditions.NotNull(trackCalls, nameof(trackCalls)))
            {
                return CreateLogBatchError(PreconditionFailedMessage);
            }

            List<TrackCallBase> calls = [.. trackCalls!];
            PrepareCalls(calls);

            var request = WriteBatches(
                calls.GroupBy(static call => call.BatchUuid),
                static (record, call) =>
                {
                    WriteCall(record, call);
                    record.Put(TrackServiceConstants.Index, call.BatchIndex);
                    WriteSendingTime(record, call);
                });
            if (!TryCompleteRequestJson(request))
            {
                return CreateLogBatchError("Failed to write standard properties to service request");
            }

            return _serviceClient.RequestString("/track/logBatch", WebMethod.Post, request.ToString())
                .CallbackOrForwardErrors(responseTask => ParseResponse(
                    responseTask.Result,
                    json =>
                    {
                        var response = LogBatchResponse.ParseOrThrow(json);
                        return LogBatchResult.Success(calls.ConvertAll(response.GetResult));
                    },
                    static (isRetryable, _) => new LogBatchError(isRetryable)));
        },
        static e => CreateLogBatchError(ExceptionMessage, e));

    private static Task<Result<LogEventsResult, LogEventsError>> CreateLogEventsError(string message, Exception? e = null) =>
        Task.FromResult(Result<LogEventsResult, LogEventsError>.Error(new LogEventsError(isRetryable: false), message, null, e));

    private static Task<Result<LogBatchResult, LogBatchError>> CreateLogBatchError(string message, Exception? e = null) =>
        Task.FromResult(Result<LogBatchResult, LogBatchError>.Error(new LogBatchError(isRetryable: false), message, null, e));

    /// <summary>Notifies the tracking hooks about new track calls, and assigns missing batch UUIDs and indices.</summary>
    private void PrepareCalls(List<TrackCallBase> calls)
    {
        var batchUuid = Guid.NewGuid().ToString();
        var nextIndex = 0;
        foreach (var call in calls)
        {
            ReportCall(call);
            if (string.IsNullOrEmpty(call.BatchUuid))
            {
                call.BatchUuid = batchUuid;
                call.BatchIndex = nextIndex;
                nextIndex++;
            }
        }
    }

    /// <summary>
    /// Notifies the tracking hooks about new track calls, and assigns missing batch UUIDs and indices. Returns null if an event is not a
    /// <see cref="TrackEvent"/>.
    /// </summary>
    private List<TrackEvent>? PrepareEvents(IEnumerable<TrackEventBase> trackEvents)
    {
        var batchUuid = Guid.NewGuid().ToString();
        var nextIndex = 0;
        List<TrackEvent> events = [];
        foreach (var trackEventBase in trackEvents)
        {
            if (!Preconditions.True(trackEventBase is TrackEvent, "tEvent is TrackEvent"))
            {
                return null;
            }

            var trackEvent = (TrackEvent)trackEventBase;
            if (trackEvent.TrackCall != null)
            {
                ReportCall(trackEvent.TrackCall);
            }

            if (string.IsNullOrEmpty(trackEvent.BatchUuid) || trackEvent.BatchIndex < 0)
            {
                trackEvent.BatchUuidAndIndex(batchUuid, nextIndex);
                nextIndex++;
            }

            events.Add(trackEvent);
        }

        return events;
    }

    private static string WriteEvents(List<TrackEvent> events, JsonFragment senderProperties)
    {
        var request = WriteBatches(events.GroupBy(static trackEvent => trackEvent.BatchUuid), WriteEvent);
        request.Write(senderProperties);
        request.ObjectEnd();
        return request.ToString();
    }

    /// <summary>
    /// Writes the request on a worker thread, then sends it. If another player signs in while the request is being written, it is written
    /// again for them.
    /// </summary>
    private async Task<Result<LogEventsResult, LogEventsError>> SendLargeBatch(List<TrackEvent> events)
    {
        // Always continue in a later frame, so that the session cannot change between the check below and the request.
        const ConfigureAwaitOptions ContinueInLaterFrame =
            ConfigureAwaitOptions.ContinueOnCapturedContext | ConfigureAwaitOptions.ForceYielding;

        string? request;
        ServiceSession? session;
        do
        {
            session = _serviceClient.Session;
            try
            {
                var senderProperties = CreateSenderProperties();
                request = senderProperties == null
                    ? null
                    : await Task.Run(() => WriteEvents(events, senderProperties)).ConfigureAwait(ContinueInLaterFrame);
            }
            catch (Exception e)
            {
                Logger.Error(e, ExceptionMessage);
                return await CreateLogEventsError(ExceptionMessage, e).ConfigureAwait(true);
            }
        }
        while (request != null && !IsServiceClientDisposed && _serviceClient.Session != session);

        return await RunSafely(
            () => SendEvents(events, IsServiceClientDisposed ? null : request),
            static e => CreateLogEventsError(ExceptionMessage, e)).ConfigureAwait(true);
    }

    /// <param name="request">The request as JSON, or null if the player is unknown.</param>
    private Task<Result<LogEventsResult, LogEventsError>> SendEvents(List<TrackEvent> events, string? request)
    {
        if (request == null)
        {
            return CreateLogEventsError("Failed to write standard properties to service request");
        }

        var isTraced = _batchedTrackSettings?.EnableQtrackTrace == true;
        Dictionary<string, string>? headers = isTraced ? new() { ["qtrack-event-logging"] = "true" } : null;
        return _serviceClient
            .RequestString("/track/events", WebMethod.Post, request, overrideSession: null, overrideSettings: null, headers)
            .CallbackOrForwardErrors(responseTask => ParseResponse(
                responseTask.Result,
                json =>
                {
                    var response = LogEventsResponse.ParseOrThrow(json);
                    return LogEventsResult.Success(events.ConvertAll(response.GetResult));
                },
                static (isRetryable, isResponseMissing) => new LogEventsError(isRetryable) { IsResponseMissing = isResponseMissing }));
    }

    /// <summary>Writes the batches to a new request. The caller must close the request's JSON object.</summary>
    private static JsonFragment WriteBatches<T>(IEnumerable<IGrouping<string?, T>> batches, Action<JsonFragment, T> writeRecord)
    {
        var request = new JsonFragment();
        request.ObjectBegin();
        request.ObjectKey("batches");
        request.ArrayBegin();
        foreach (var batch in batches)
        {
            request.ObjectBegin();
            request.Put("batchUuid", batch.Key);
            request.ObjectKey("records");
            request.ArrayBegin();
            foreach (var record in batch)
            {
                request.ObjectBegin();
                writeRecord(request, record);
                request.ObjectEnd();
            }

            request.ArrayEnd();
            request.ObjectEnd();
        }

        request.ArrayEnd();
        return request;
    }

    private static void WriteEvent(JsonFragment record, TrackEvent trackEvent)
    {
        record.Write(trackEvent.Data!);
        var eventName = trackEvent.EventName!;
        var eventType = string.IsNullOrEmpty(trackEvent.EventVersion) ? eventName : $"{eventName}.{trackEvent.EventVersion}";
        switch (trackEvent.StructureType())
        {
            case EventStructureType.Structured:
                record.Put(TrackServiceConstants.QtrackEvent, eventType);
                break;
            case EventStructureType.Extension:
                record.Put(TrackServiceConstants.QtrackEvent, eventType);
                record.Put(TrackServiceConstants.EventNamespace, trackEvent.EventNamespace);

                // For a name of the form "type.name", the second part is also sent separately.
                var nameParts = eventName.Split('.');
                if (nameParts.Length == 2 && !string.IsNullOrWhiteSpace(nameParts[1]))
                {
                    record.Put(TrackServiceConstants.EventName, nameParts[1]);
                }

                break;
            default:
                record.Put(TrackServiceConstants.EventNamespace, trackEvent.EventNamespace);
                record.Put(TrackServiceConstants.EventName, eventName);
                break;
        }

        record.Put(TrackServiceConstants.Index, trackEvent.BatchIndex);
        WriteSendingTime(record, trackEvent.TrackCall);
    }

    /// <summary>Converts the server's response to a result.</summary>
    /// <param name="createError">
    /// Creates the error. The arguments are whether a retry makes sense, and whether the server's response is missing.
    /// </param>
    private static Result<TResult, TError> ParseResponse<TResult, TError>(
        ServiceClientResult<string> response, Func<object?, TResult> parse, Func<bool, bool, TError> createError)
    {
        if (!response.IsSuccessful)
        {
            // A response without a status does not come from the server.
            var isResponseMissing = response.Response is not { Status: > 0 };
            var error = createError(response.IsRetryable, isResponseMissing);
            return Result<TResult, TError>.Error(error, ResponseUnreadableMessage, response.ErrorInfo);
        }

        try
        {
            return Result<TResult, TError>.Success(parse(Json.Deserialize(response.ResponseValue)));
        }
        catch (Exception e)
        {
            const bool IsRetryable = false;

            // Redirects and web pages come from a public network that requires a login, not from the server.
            var isResponseMissing = response.Response?.HtmlStatusCategory == HtmlStatusCategory.Redirect
                || response.ResponseValue?.TrimStart().StartsWith('<') == true;
            var innerError = new ErrorInfo(error: null, "Unexpected response.", exception: e);
            return Result<TResult, TError>.Error(createError(IsRetryable, isResponseMissing), ResponseUnreadableMessage, innerError);
        }
    }
}
