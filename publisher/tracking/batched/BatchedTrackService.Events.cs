using Quenza.Core.ErrorHandling;
using Quenza.Core.Util;

namespace Quenza.Qdk.Durezazi.Duvaz;

/// <content>Logs events and track calls, and forwards requests that need a response.</content>
public partial class BatchedTrackService
{
    private const string Disposed = "BatchedTrackService disposed";
    private const string IsDisposed = "BatchedTrackService is disposed";
    private const string PreconditionFailed = "Precondition failed";
    private const string ExceptionDescriptionText = "Exception has been thrown in BatchedTrackService.";

    public override Task<Result<TrackEventError>> LogEvent(TrackEventBase? trackEvent)
    {
        if (!IsUsable())
        {
            return Refuse(Disposed, new ErrorInfo<TrackEventDroppedCause>(TrackEventDroppedCause.ServiceDisposed));
        }

        try
        {
            Logger.Trace(
                "LogEvent called with eventName: {0}, eventVersion: {1}", trackEvent!.EventName, trackEvent.EventVersion);
            AddTrackEvent(trackEvent);
            return Task.FromResult(Result<TrackEventError>.Success());
        }
        catch (Exception e)
        {
            Logger.Error(e, ExceptionDescriptionText);
            return Refuse(ExceptionDescriptionText, exception: e);
        }
    }

    public override Task<Result<TrackEventError>> LogEvent(QTrackEvent? trackEvent) => LogEvent(trackEvent?.ToTrackEvent());

    public override Task<Result<TrackEventError>> LogEvent(
        string? eventNamespace, string? eventName, IReadOnlyDictionary<string, object?>? eventData)
    {
        var checks = default(MultiPreconditions);
        checks.NotNullOrEmpty(eventName, "eventName");
        checks.NotNullOrEmpty(eventNamespace, "eventNamespace");
        checks.NotNull(eventData, "eventData");
        if (!checks.IsSuccessful)
        {
            return Refuse("BatchedTrackService.LogEvent is called with bad parameters.");
        }

        try
        {
            Logger.Trace("LogEvent called with eventNamespace: {0} eventName: {1}", eventNamespace, eventName);
            return LogEvent(new TrackEventBuilder(eventNamespace, eventName, "")
                .Datum(TrackServiceConstants.EventData, eventData)
                .Build());
        }
        catch (Exception e)
        {
            Logger.Error(e, ExceptionDescriptionText);
            return Refuse(ExceptionDescriptionText, exception: e);
        }
    }

    public override Task<Result<LogEventsResult, LogEventsError>> LogEvents(IEnumerable<TrackEventBase>? trackEvents) => LogAll(
        trackEvents,
        "trackEvents",
        "LogEvents called with {0} calls.",
        trackEvent =>
        {
            AddTrackEvent(trackEvent);
            return Result<TrackEventError>.Success();
        },
        static results => Result<LogEventsResult, LogEventsError>.Success(LogEventsResult.Success(results)),
        static (cause, message, exception) => Result<LogEventsResult, LogEventsError>.Error(
            new LogEventsError(isRetryable: false), message, ToEventCause(cause), exception));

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

    public override Task<Result<LogBatchResult, LogBatchError>> LogBatch(IEnumerable<TrackCallBase>? trackCalls) => LogAll(
        trackCalls,
        "trackCalls",
        "LogBatch called with {0} calls.",
        call => TryAddTrackCall(call)
            ? Result<LogBatchCallError>.Success()
            : Result<LogBatchCallError>.Error(LogBatchCallError.Unknown),
        static results => Result<LogBatchResult, LogBatchError>.Success(LogBatchResult.Success(results)),
        static (cause, message, exception) => Result<LogBatchResult, LogBatchError>.Error(
            new LogBatchError(isRetryable: false), message, ToCallCause(cause), exception));

    public override Task<AnalyticsFlowResult> GetAnalyticsFlow(string? appId) =>
        Ask("GetAnalyticsFlow called.", service => service.GetAnalyticsFlow(appId), static error => new AnalyticsFlowResult(error));

    public override Task<AnalyticsFlowResult> GetSandboxAndAnalyticsFlow(string? appId) => Ask(
        "GetSandboxAndAnalyticsFlow called.",
        service => service.GetSandboxAndAnalyticsFlow(appId),
        static error => new AnalyticsFlowResult(error));

    private static Task<Result<TrackEventError>> Refuse(string message, ErrorInfo? innerError = null, Exception? exception = null) =>
        Task.FromResult(Result<TrackEventError>.Error(TrackEventError.UnknownTrackEventError, message, innerError, exception));

    private static ErrorInfo<TrackEventDroppedCause>? ToEventCause(TrackCallDroppedCause? cause) =>
        cause == null ? null : new ErrorInfo<TrackEventDroppedCause>((TrackEventDroppedCause)cause.Value);

    private static ErrorInfo<TrackCallDroppedCause>? ToCallCause(TrackCallDroppedCause? cause) =>
        cause == null ? null : new ErrorInfo<TrackCallDroppedCause>(cause.Value);

    private static TrackMultiResult CreateMultiError(TrackCallDroppedCause? cause, string message)
    {
        if (cause == null)
        {
            return new TrackMultiResult(new ErrorInfo(null, message), isRetryable: false);
        }

        var causeMessage = cause == TrackCallDroppedCause.ServiceDisposed ? IsDisposed : message;
        return new TrackMultiResult(new ErrorInfo<TrackCallDroppedCause>(cause.Value, causeMessage), isRetryable: false);
    }

    /// <summary>Logs each item and returns the combined result.</summary>
    /// <param name="refuse">Creates the result if an item could not be logged.</param>
    private Task<TResult> LogAll<TItem, TItemResult, TResult>(
        IEnumerable<TItem>? items,
        string name,
        string trace,
        Func<TItem, TItemResult> log,
        Func<IReadOnlyList<TItemResult>, TResult> succeed,
        Func<TrackCallDroppedCause?, string, Exception?, TResult> refuse)
    {
        if (!IsUsable())
        {
            return Task.FromResult(refuse(TrackCallDroppedCause.ServiceDisposed, Disposed, null));
        }

        if (!Preconditions.NotNull(items, name))
        {
            return Task.FromResult(refuse(TrackCallDroppedCause.PreconditionFailed, PreconditionFailed, null));
        }

        try
        {
            TItemResult[] results = [.. items!.Select(log)];
            Logger.Trace(trace, results.Length);
            return Task.FromResult(succeed(results));
        }
        catch (Exception e)
        {
            Logger.Error(e, ExceptionDescriptionText);
            return Task.FromResult(refuse(null, ExceptionDescriptionText, e));
        }
    }

    private bool TryAddTrackCall(TrackCallBase call)
    {
        if (!call.IsValid)
        {
            return false;
        }

        AddTrackCall(call);
        return true;
    }

    /// <summary>Forwards a request to the track service, which sends it immediately.</summary>
    private Task<TResult> Ask<TResult>(string trace, Func<TrackServiceBase, Task<TResult>> ask, Func<ErrorInfo, TResult> refuse)
    {
        if (!IsUsable())
        {
            return Task.FromResult(refuse(
                new ErrorInfo<TrackCallDroppedCause>(TrackCallDroppedCause.ServiceDisposed, IsDisposed)));
        }

        try
        {
            Logger.Trace(trace);
            return ask(_trackService);
        }
        catch (Exception e)
        {
            Logger.Error(e, ExceptionDescriptionText);
            return Task.FromResult(refuse(new ErrorInfo(null, ExceptionDescriptionText)));
        }
    }
}
