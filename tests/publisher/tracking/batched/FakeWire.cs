using Quenza.Core.Util;
using Quenza.Qdk.Durezazi.Duvaz;

namespace Publisher.Tests.Tracking.Batched;

/// <summary>A tracking client that records the batches sent to the server, until the test provides the server's responses.</summary>
public sealed class FakeWire() : TrackServiceJson(null, null, null, null, null, null, null)
{
    private readonly Queue<TaskCompletionSource<Result<LogEventsResult, LogEventsError>>> _answers = new();

    public List<TrackEventBase[]> Sent { get; } = [];

    /// <summary>Creates the legacy calls of the service.</summary>
    public TrackCallFactoryBase Factory { get; set; } = new JsonTrackCallFactory();

    /// <summary>The names of the events in each batch.</summary>
    public string[] SentNames => [.. Sent.Select(batch => string.Join(",", batch.Select(e => e.EventName)))];

    public override TrackCallFactoryBase GetTrackCallFactory() => Factory;

    /// <summary>Never called, because the batched service converts records to events first.</summary>
    public override Task<Result<TrackEventError>> LogEvent(QTrackEvent? trackEvent) => throw new NotSupportedException();

    public override Task<Result<LogEventsResult, LogEventsError>> LogEvents(IEnumerable<QTrackEvent>? trackEvents) =>
        throw new NotSupportedException();

    public override Task<Result<LogEventsResult, LogEventsError>> LogEvents(IEnumerable<TrackEventBase>? trackEvents)
    {
        Sent.Add([.. trackEvents!]);
        _answers.Enqueue(new());
        return _answers.Last().Task;
    }

    /// <summary>Accepts the oldest batch, except for the given number of events at its beginning.</summary>
    public void Accept(int refused = 0)
    {
        var results = Enumerable.Range(0, Sent[^1].Length).Select(i => i >= refused
            ? Result<TrackEventError>.Success()
            : Result<TrackEventError>.Error(new TrackEventError { ErrorCode = 5, ErrorMsg = "odd" }));
        _answers.Dequeue().SetResult(Result<LogEventsResult, LogEventsError>.Success(LogEventsResult.Success([.. results])));
    }

    public void Refuse(bool isRetryable, bool isUnanswered = false) => _answers.Dequeue().SetResult(
        Result<LogEventsResult, LogEventsError>.Error(new LogEventsError(isRetryable) { IsResponseMissing = isUnanswered }, "no"));

    public void Fail() => _answers.Dequeue().SetException(new InvalidOperationException("boom"));

    /// <summary>Responds to the newest batch, regardless of the older ones.</summary>
    public void AnswerLast(bool isAccepted) => _answers.Last().SetResult(isAccepted
        ? Result<LogEventsResult, LogEventsError>.Success(LogEventsResult.Success([]))
        : Result<LogEventsResult, LogEventsError>.Error(new LogEventsError(true)));
}
