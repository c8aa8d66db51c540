using Quenza.Core.ErrorHandling;
using Quenza.Core.Tasks;
using Quenza.Core.Util;

namespace Quenza.Qdk.Durezazi.Duvaz;

/// <content>Sends individual events.</content>
public partial class TrackServiceJson
{
    public override Task<Result<LogEventsResult, LogEventsError>> LogEvents(IEnumerable<QTrackEvent>? trackEvents) => RunSafely(
        () => LogEvents(trackEvents?.Select(static trackEvent => trackEvent.ToTrackEvent()!).ToList()),
        static e => CreateLogEventsError(ExceptionMessage, e));

    public override Task<Result<TrackEventError>> LogEvent(TrackEventBase? trackEvent) =>
        LogEvents([trackEvent!]).CallbackOrForwardErrors(static logTask =>
        {
            var result = logTask.Result;
            if (result.IsSuccessful)
            {
                return result.SuccessValue.EventResults[0];
            }

            var exception = result.ErrorInfo?.Exception;
            return exception == null
                ? Result<TrackEventError>.Error(TrackEventError.UnknownTrackEventError, null, result.ErrorInfo)
                : CreateEventError(ExceptionMessage, exception);
        });

    public override Task<Result<TrackEventError>> LogEvent(QTrackEvent? trackEvent) => RunSafely(
        () => LogEvent(trackEvent?.ToTrackEvent()), static e => Task.FromResult(CreateEventError(ExceptionMessage, e)));

    public override Task<Result<TrackEventError>> LogEvent(
        string? eventNamespace, string? eventName, IReadOnlyDictionary<string, object?>? eventData)
    {
        var checks = default(MultiPreconditions);
        checks.NotNullOrEmpty(eventName, nameof(eventName));
        checks.NotNull(eventData, nameof(eventData));
        if (!checks.IsSuccessful)
        {
            return Task.FromResult(CreateEventError("BatchedTrackService.LogEvent is called with bad parameters."));
        }

        return RunSafely(
            () => LogEvent(new TrackEventBuilder(eventNamespace, eventName, eventVersion: "")
                .Datum(TrackServiceConstants.EventData, eventData)
                .Build()),
            static e => Task.FromResult(CreateEventError(ExceptionMessage, e)));
    }

    private static Result<TrackEventError> CreateEventError(string message, Exception? e = null) =>
        Result<TrackEventError>.Error(TrackEventError.UnknownTrackEventError, message, null, e);
}
