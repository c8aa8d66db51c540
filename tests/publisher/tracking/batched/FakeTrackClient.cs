using Quenza.Core.Util;
using Quenza.Qdk.Durezazi.Duvaz;

namespace Publisher.Tests.Tracking.Batched;

/// <summary>A tracking client that records the batches sent to the server. The test provides the server's responses.</summary>
public sealed class FakeTrackClient() : TrackServiceJson(null, null, null, null, null, null, null)
{
    private readonly Queue<TaskCompletionSource<Result<LogEventsResult, LogEventsError>>> _pendingResponses = new();

    public List<TrackEventBase[]> SentBatches { get; } = [];

    /// <summary>Creates the legacy calls that the tested service logs.</summary>
    public TrackCallFactoryBase Factory { get; set; } = new JsonTrackCallFactory();

    /// <summary>The names of the events in each batch, separated by commas.</summary>
    public string[] SentEventNames =>
        [.. SentBatches.Select(static batch => string.Join(',', batch.Select(static sentEvent => sentEvent.EventName)))];

    public override TrackCallFactoryBase GetTrackCallFactory() => Factory;

    /// <summary>Never called, because the batched service converts records to events first.</summary>
    public override Task<Result<TrackEventError>> LogEvent(QTrackEvent? trackEvent) => throw new NotSupportedException();

    public override Task<Result<LogEventsResult, LogEventsError>> LogEvents(IEnumerable<QTrackEvent>? trackEvents) =>
        throw new NotSupportedException();

    public override Task<Result<LogEventsResult, LogEventsError>> LogEvents(IEnumerable<TrackEventBase>? trackEvents)
    {
        SentBatches.Add([.. trackEvents!]);
        _pendingResponses.Enqueue(new());
        return _pendingResponses.Last().Task;
    }

    /// <summary>Accepts the oldest pending batch, except for the given number of events at its beginning.</summary>
    public void AcceptBatch(int rejectedEventCount = 0)
    {
        var rejection = new TrackEventError { ErrorCode = 5, ErrorMsg = "odd" };
        var results = Enumerable.Range(0, SentBatches[^1].Length).Select(i => i < rejectedEventCount
            ? Result<TrackEventError>.Error(rejection)
            : Result<TrackEventError>.Success());
        _pendingResponses.Dequeue().SetResult(Result<LogEventsResult, LogEventsError>.Success(LogEventsResult.Success([.. results])));
    }

    /// <summary>Rejects the oldest pending batch.</summary>
    public void RejectBatch(bool isRetryable, bool isResponseMissing = false) => _pendingResponses.Dequeue().SetResult(
        Result<LogEventsResult, LogEventsError>.Error(new LogEventsError(isRetryable) { IsResponseMissing = isResponseMissing }, "no"));

    /// <summary>Makes the request with the oldest pending batch throw an exception.</summary>
    public void FailRequest() => _pendingResponses.Dequeue().SetException(new InvalidOperationException("boom"));

    /// <summary>Responds to the newest batch, regardless of the older ones.</summary>
    public void RespondToLastBatch(bool isAccepted) => _pendingResponses.Last().SetResult(isAccepted
        ? Result<LogEventsResult, LogEventsError>.Success(LogEventsResult.Success([]))
        : Result<LogEventsResult, LogEventsError>.Error(new LogEventsError(isRetryable: true)));
}
