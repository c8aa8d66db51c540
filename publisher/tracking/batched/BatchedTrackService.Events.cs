/*
 * Turns the public logging and request calls into work for the rest of the class. Single events
 * end in AddTrackEvent, and lists pass through LogAll, which hands each item to AddTrackEvent or
 * TryAddTrackCall. This happens before the methods return, so their tasks are already completed,
 * and success means that an item was accepted, not that the server has it. Requests whose answer
 * the caller needs skip the queues and go to _trackService through ForwardToTrackService.
 * Exceptions thrown on the way are logged and become error results.
 */
using Quenza.Core.ErrorHandling;
using Quenza.Core.Util;

namespace Quenza.Qdk.Durezazi.Duvaz;

/// <content>Logs events and track calls, and forwards requests that need a response.</content>
public partial class BatchedTrackService
{
    private const string DisposedMessage = "BatchedTrackService disposed";
    private const string DisposedCauseMessage = "BatchedTrackService is disposed";
    private const string PreconditionFailedMessage = "Precondition failed";
    private const string ExceptionDescriptionText = "Exception has been thrown in BatchedTrackService.";

    public override Task<Result<TrackEventError>> LogEvent(TrackEventBase? trackEvent)
    {
        if (!IsUsable())
        {
            return CreateEventError(DisposedMessage, new ErrorInfo<TrackEventDroppedCause>(TrackEventDroppedCause.ServiceDisposed));
        }

        return LogEventSafely(() =>
        {
            // LogEventSafely catches this, so a null event gives the caller an error result
            // instead of an exception.
            ArgumentNullException.ThrowIfNull(trackEvent);
            Logger.Trace(
                "LogEvent called with eventName: {0}, eventVersion: {1}", trackEvent.EventName, trackEvent.EventVersion);
            AddTrackEvent(trackEvent);
            return Task.FromResult(Result<TrackEventError>.Success());
        });
    }

    /// <summary>
    /// The conversion runs inside the delegate so that an exception from ToTrackEvent becomes an
    /// error result too. A null event stays null and is refused by the overload called here.
    /// </summary>
    public override Task<Result<TrackEventError>> LogEvent(QTrackEvent? trackEvent) =>
        LogEventSafely(() => LogEvent(trackEvent?.ToTrackEvent()));

    public override Task<Result<TrackEventError>> LogEvent(
        string? eventNamespace, string? eventName, IReadOnlyDictionary<string, object?>? eventData)
    {
        // These checks come before the disposed check, which is left to the overload called below,
        // so bad arguments give this error even on a disposed service. An empty eventData passes,
        // but null does not.
        var checks = default(MultiPreconditions);
        checks.NotNullOrEmpty(eventName, nameof(eventName));
        checks.NotNullOrEmpty(eventNamespace, nameof(eventNamespace));
        checks.NotNull(eventData, nameof(eventData));
        if (!checks.IsSuccessful)
        {
            return CreateEventError("BatchedTrackService.LogEvent is called with bad parameters.");
        }

        return LogEventSafely(() =>
        {
            Logger.Trace("LogEvent called with eventNamespace: {0} eventName: {1}", eventNamespace, eventName);
            return LogEvent(new TrackEventBuilder(eventNamespace, eventName, eventVersion: "")
                .Datum(TrackServiceConstants.EventData, eventData)
                .Build());
        });
    }

    public override Task<Result<LogEventsResult, LogEventsError>> LogEvents(IEnumerable<TrackEventBase>? trackEvents) => LogAll(
        trackEvents,
        "trackEvents",
        "LogEvents called with {0} calls.",
        trackEvent =>
        {
            // AddTrackEvent returns no outcome, so each event gets a success entry, unlike in
            // LogBatch, where an invalid call gets an error entry.
            AddTrackEvent(trackEvent);
            return Result<TrackEventError>.Success();
        },
        static results => Result<LogEventsResult, LogEventsError>.Success(LogEventsResult.Success(results)),
        static (cause, message, exception) => Result<LogEventsResult, LogEventsError>.Error(
            new LogEventsError(isRetryable: false), message, ToEventDroppedCause(cause), exception));

    /// <summary>
    /// Select is lazy, so the conversion runs when LogAll enumerates the list inside its try block,
    /// where exceptions are caught. A null list stays null and fails the precondition there.
    /// </summary>
    public override Task<Result<LogEventsResult, LogEventsError>> LogEvents(IEnumerable<QTrackEvent>? trackEvents) =>
        LogEvents(trackEvents?.Select(static trackEvent => trackEvent.ToTrackEvent()!));

    public override Task<TrackMultiResult> LogMulti(IEnumerable<TrackCallBase>? trackCalls) => LogAll(
        trackCalls,
        "trackCalls",
        "LogMulti called with {0} calls.",
        TryAddTrackCall,
        static results => new TrackMultiResult(results),
        static (cause, message, _) => CreateMultiError(cause, message));

    public override Task<TrackMultiResult> LogMultiCount(IEnumerable<TrackCallBase>? trackCalls) => LogMulti(trackCalls);

    /// <summary>
    /// An invalid call affects only its own entry. If the second of three calls is invalid, the
    /// batch still succeeds, with the entries success, Unknown, success.
    /// </summary>
    public override Task<Result<LogBatchResult, LogBatchError>> LogBatch(IEnumerable<TrackCallBase>? trackCalls) => LogAll(
        trackCalls,
        "trackCalls",
        "LogBatch called with {0} calls.",
        call => TryAddTrackCall(call)
            ? Result<LogBatchCallError>.Success()
            : Result<LogBatchCallError>.Error(LogBatchCallError.Unknown),
        static results => Result<LogBatchResult, LogBatchError>.Success(LogBatchResult.Success(results)),
        static (cause, message, exception) => Result<LogBatchResult, LogBatchError>.Error(
            new LogBatchError(isRetryable: false), message, ToCallDroppedCause(cause), exception));

    public override Task<AnalyticsFlowResult> GetAnalyticsFlow(string? appId) => ForwardToTrackService(
        "GetAnalyticsFlow called.",
        service => service.GetAnalyticsFlow(appId),
        static error => new AnalyticsFlowResult(error));

    public override Task<AnalyticsFlowResult> GetSandboxAndAnalyticsFlow(string? appId) => ForwardToTrackService(
        "GetSandboxAndAnalyticsFlow called.",
        service => service.GetSandboxAndAnalyticsFlow(appId),
        static error => new AnalyticsFlowResult(error));

    private static Task<Result<TrackEventError>> CreateEventError(
        string message, ErrorInfo? innerError = null, Exception? exception = null) =>
        Task.FromResult(Result<TrackEventError>.Error(TrackEventError.UnknownTrackEventError, message, innerError, exception));

    /// <summary>Calls a function that logs an event. If the function throws, logs the exception and returns an error.</summary>
    private static Task<Result<TrackEventError>> LogEventSafely(Func<Task<Result<TrackEventError>>> logEvent)
    {
        // The task is not awaited, so only exceptions thrown before logEvent returns are caught.
        // That is enough for the delegates above, which finish their work before they return.
        try
        {
            return logEvent();
        }
        catch (Exception e)
        {
            Logger.Error(e, ExceptionDescriptionText);
            return CreateEventError(ExceptionDescriptionText, exception: e);
        }
    }

    /// <summary>
    /// The cast keeps the number, so both enums must use equal values for the same cause. A null
    /// cause means that an exception was thrown, and then there is no inner error.
    /// </summary>
    private static ErrorInfo<TrackEventDroppedCause>? ToEventDroppedCause(TrackCallDroppedCause? cause) =>
        cause == null ? null : new ErrorInfo<TrackEventDroppedCause>((TrackEventDroppedCause)cause.Value);

    private static ErrorInfo<TrackCallDroppedCause>? ToCallDroppedCause(TrackCallDroppedCause? cause) =>
        cause == null ? null : new ErrorInfo<TrackCallDroppedCause>(cause.Value);

    private static TrackMultiResult CreateMultiError(TrackCallDroppedCause? cause, string message)
    {
        if (cause == null)
        {
            return new TrackMultiResult(new ErrorInfo(error: null, message), isRetryable: false);
        }

        // For ServiceDisposed, LogAll passes DisposedMessage, which is replaced here.
        // PreconditionFailed keeps the message "Precondition failed".
        var causeMessage = cause == TrackCallDroppedCause.ServiceDisposed ? DisposedCauseMessage : message;
        return new TrackMultiResult(new ErrorInfo<TrackCallDroppedCause>(cause.Value, causeMessage), isRetryable: false);
    }

    /// <summary>Logs all items of a list, which are either events or track calls. Returns the combined result.</summary>
    /// <param name="createError">Creates the result if the service has been disposed, the list is null or an exception is thrown.</param>
    private Task<TResult> LogAll<TItem, TItemResult, TResult>(
        IEnumerable<TItem>? items,
        string parameterName,
        string traceFormat,
        Func<TItem, TItemResult> logItem,
        Func<IReadOnlyList<TItemResult>, TResult> createResult,
        Func<TrackCallDroppedCause?, string, Exception?, TResult> createError)
    {
        if (!IsUsable())
        {
            return Task.FromResult(createError(TrackCallDroppedCause.ServiceDisposed, DisposedMessage, null));
        }

        if (!Preconditions.NotNull(items, parameterName))
        {
            return Task.FromResult(createError(TrackCallDroppedCause.PreconditionFailed, PreconditionFailedMessage, null));
        }

        try
        {
            // Items are logged in order while the list is enumerated. If the third of five throws,
            // the first two have been processed, the last two are skipped, and the caller gets one
            // error for the whole list. An empty list is no error and gives empty results.
            TItemResult[] results = [.. items!.Select(logItem)];
            Logger.Trace(traceFormat, results.Length);
            return Task.FromResult(createResult(results));
        }
        catch (Exception e)
        {
            Logger.Error(e, ExceptionDescriptionText);
            return Task.FromResult(createError(null, ExceptionDescriptionText, e));
        }
    }

    private bool TryAddTrackCall(TrackCallBase call)
    {
        // Refusing invalid calls here lets the caller learn about them. True means only that
        // AddTrackCall received the call, which can still be dropped, for example by the flood
        // limit.
        if (!call.IsValid)
        {
            return false;
        }

        AddTrackCall(call);
        return true;
    }

    /// <summary>Forwards a request to the track service, which sends it immediately.</summary>
    private Task<TResult> ForwardToTrackService<TResult>(
        string traceMessage, Func<TrackServiceBase, Task<TResult>> sendRequest, Func<ErrorInfo, TResult> createError)
    {
        // Must come first, because _trackService is null if the constructor's checks failed, and
        // _isDisposed is true then.
        if (!IsUsable())
        {
            return Task.FromResult(createError(
                new ErrorInfo<TrackCallDroppedCause>(TrackCallDroppedCause.ServiceDisposed, DisposedCauseMessage)));
        }

        try
        {
            Logger.Trace(traceMessage);
            // An exception thrown by this call becomes an error result, but a task that fails
            // later reaches the caller unchanged, because it is not awaited here.
            return sendRequest(_trackService);
        }
        catch (Exception e)
        {
            Logger.Error(e, ExceptionDescriptionText);
            return Task.FromResult(createError(new ErrorInfo(error: null, ExceptionDescriptionText)));
        }
    }
}
