using Quenza.Core.ErrorHandling;
using Quenza.Core.JsonUtil;
using Quenza.Core.Net;
using Quenza.Core.Tasks;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;

namespace Quenza.Qdk.Durezazi.Duvaz;

/// <content>
/// Sends events and track calls in batches. The server recognises a record by its batch UUID and index, which are assigned here if they are
/// missing.
/// </content>
public partial class TrackServiceJson
{
    private const string ResponseUnreadable = "Failed to extract response";

    // Writing so many events as JSON takes longer than a frame, so a worker thread does it.
    private const int ManyEvents = 200;

    public override Task<Result<LogEventsResult, LogEventsError>> LogEvents(IEnumerable<TrackEventBase>? trackEvents) => Guard(
        () =>
        {
            if (!Preconditions.NotNull(trackEvents, "trackEvents"))
            {
                return RefuseEvents(PreconditionFailed);
            }

            var events = Take(trackEvents!);
            if (events == null)
            {
                return RefuseEvents(PreconditionFailed);
            }

            if (events.Count >= ManyEvents)
            {
                return SendManyEvents(events);
            }

            var sender = WriteSender();
            return SendEvents(events, sender == null ? null : WriteEvents(events, sender));
        },
        static e => RefuseEvents(ExceptionDescriptionText, e));

    public override Task<Result<LogBatchResult, LogBatchError>> LogBatch(IEnumerable<TrackCallBase>? trackCalls) => Guard(
        () =>
        {
            if (!Preconditions.NotNull(trackCalls, "trackCalls"))
            {
                return RefuseBatch(PreconditionFailed);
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
            if (!Finish(request))
            {
                return RefuseBatch("Failed to write standard properties to service request");
            }

            return _serviceClient.RequestString("/track/logBatch", WebMethod.Post, request.ToString())
                .CallbackOrForwardErrors(responseTask => Read(
                    responseTask.Result,
                    json =>
                    {
                        var response = LogBatchResponse.ParseOrThrow(json);
                        return LogBatchResult.Success(calls.ConvertAll(response.ResultOf));
                    },
                    static (isRetryable, _) => new LogBatchError(isRetryable)));
        },
        static e => RefuseBatch(ExceptionDescriptionText, e));

    private static Task<Result<LogEventsResult, LogEventsError>> RefuseEvents(string message, Exception? e = null) =>
        Task.FromResult(Result<LogEventsResult, LogEventsError>.Error(new LogEventsError(isRetryable: false), message, null, e));

    private static Task<Result<LogBatchResult, LogBatchError>> RefuseBatch(string message, Exception? e = null) =>
        Task.FromResult(Result<LogBatchResult, LogBatchError>.Error(new LogBatchError(isRetryable: false), message, null, e));

    /// <summary>Reports the calls, and assigns missing batch UUIDs and indices.</summary>
    private void PrepareCalls(List<TrackCallBase> calls)
    {
        var uuid = Guid.NewGuid().ToString();
        var nextIndex = 0;
        foreach (var call in calls)
        {
            Report(call);
            if (string.IsNullOrEmpty(call.BatchUuid))
            {
                call.BatchUuid = uuid;
                call.BatchIndex = nextIndex;
                nextIndex++;
            }
        }
    }

    /// <summary>Assigns missing batch UUIDs and indices. Returns null if an event has another type.</summary>
    private List<TrackEvent>? Take(IEnumerable<TrackEventBase> trackEvents)
    {
        var uuid = Guid.NewGuid().ToString();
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
                Report(trackEvent.TrackCall);
            }

            if (string.IsNullOrEmpty(trackEvent.BatchUuid) || trackEvent.BatchIndex < 0)
            {
                trackEvent.BatchUuidAndIndex(uuid, nextIndex);
                nextIndex++;
            }

            events.Add(trackEvent);
        }

        return events;
    }

    private static string WriteEvents(List<TrackEvent> events, JsonFragment sender)
    {
        var request = WriteBatches(events.GroupBy(static trackEvent => trackEvent.BatchUuid), WriteEvent);
        request.Write(sender);
        request.ObjectEnd();
        return request.ToString();
    }

    /// <summary>
    /// Writes the request on a worker thread, and again if another player has signed in meanwhile. Then sends the request.
    /// </summary>
    private async Task<Result<LogEventsResult, LogEventsError>> SendManyEvents(List<TrackEvent> events)
    {
        // Always continues in a later frame, so that the session cannot change between the check below and the request.
        const ConfigureAwaitOptions InALaterFrame = ConfigureAwaitOptions.ContinueOnCapturedContext | ConfigureAwaitOptions.ForceYielding;
        string? request;
        ServiceSession? session;
        do
        {
            session = _serviceClient.Session;
            try
            {
                var sender = WriteSender();
                request = sender == null ? null : await Task.Run(() => WriteEvents(events, sender)).ConfigureAwait(InALaterFrame);
            }
            catch (Exception e)
            {
                Logger.Error(e, ExceptionDescriptionText);
                return await RefuseEvents(ExceptionDescriptionText, e).ConfigureAwait(true);
            }
        }
        while (request != null && !IsClosed && _serviceClient.Session != session);

        return await Guard(
            () => SendEvents(events, IsClosed ? null : request),
            static e => RefuseEvents(ExceptionDescriptionText, e)).ConfigureAwait(true);
    }

    /// <param name="request">The request as JSON, or null if the player is unknown.</param>
    private Task<Result<LogEventsResult, LogEventsError>> SendEvents(List<TrackEvent> events, string? request)
    {
        if (request == null)
        {
            return RefuseEvents("Failed to write standard properties to service request");
        }

        var isTraced = _batchedTrackSettings?.EnableQtrackTrace == true;
        Dictionary<string, string>? headers = isTraced ? new() { ["qtrack-event-logging"] = "true" } : null;
        return _serviceClient.RequestString("/track/events", WebMethod.Post, request, null, null, headers)
            .CallbackOrForwardErrors(responseTask => Read(
                responseTask.Result,
                json =>
                {
                    var response = LogEventsResponse.ParseOrThrow(json);
                    return LogEventsResult.Success(events.ConvertAll(response.ResultOf));
                },
                static (isRetryable, isUnanswered) => new LogEventsError(isRetryable) { IsUnanswered = isUnanswered }));
    }

    /// <summary>Writes the batches into a new request. The caller has to close the request's object.</summary>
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
        var name = trackEvent.EventName!;
        var eventType = string.IsNullOrEmpty(trackEvent.EventVersion) ? name : $"{name}.{trackEvent.EventVersion}";
        switch (trackEvent.StructureType())
        {
            case EventStructureType.Structured:
                record.Put(TrackServiceConstants.QtrackEvent, eventType);
                break;
            case EventStructureType.Extension:
                record.Put(TrackServiceConstants.QtrackEvent, eventType);
                record.Put(TrackServiceConstants.EventNamespace, trackEvent.EventNamespace);
                var nameParts = name.Split('.');
                if (nameParts.Length == 2 && !string.IsNullOrWhiteSpace(nameParts[1]))
                {
                    record.Put(TrackServiceConstants.EventName, nameParts[1]);
                }

                break;
            default:
                record.Put(TrackServiceConstants.EventNamespace, trackEvent.EventNamespace);
                record.Put(TrackServiceConstants.EventName, name);
                break;
        }

        record.Put(TrackServiceConstants.Index, trackEvent.BatchIndex);
        WriteSendingTime(record, trackEvent.TrackCall);
    }

    /// <param name="createError">Creates the error. Accepts whether a retry makes sense, and whether the server did not respond.</param>
    private static Result<TResult, TError> Read<TResult, TError>(
        ServiceClientResult<string> response, Func<object?, TResult> parse, Func<bool, bool, TError> createError)
    {
        if (!response.IsSuccessful)
        {
            // A response without a status does not come from the server.
            var isUnanswered = response.Response is not { Status: > 0 };
            return Result<TResult, TError>.Error(createError(response.IsRetryable, isUnanswered), ResponseUnreadable, response.ErrorInfo);
        }

        try
        {
            return Result<TResult, TError>.Success(parse(Json.Deserialize(response.ResponseValue)));
        }
        catch (Exception e)
        {
            var innerError = new ErrorInfo(null, "Unexpected response.", null, e);
            return Result<TResult, TError>.Error(createError(false, false), ResponseUnreadable, innerError);
        }
    }
}
