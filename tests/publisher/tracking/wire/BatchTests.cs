/*
 * Tests how the track client packs events and calls into batched requests, when it sends them, and
 * how it turns a response into results. A typical test signs in, logs something, compares
 * LastRequestBody or LastAttempt, and answers with Respond before it reads the result of the task,
 * which stays open until then. CreateEvent and CreateRecord belong together: one builds an event
 * and the other the JSON expected for it, so a change to one needs the same change in the other.
 * LogTwoEvents covers the whole path for tests that only look at results per event.
 */
using Quenza.Qdk.Durezazi.Duvaz;
using Quenza.Qdk.Services.Common;
using Xunit;

namespace Publisher.Tests.Tracking.Wire;

public class BatchTests : TrackClientTestBase
{
    /// <summary>A response that lists no batches, because it contains only those with errors.</summary>
    private const string ResponseWithoutErrors = """{"batches":0}""";

    [Fact]
    public void EventsAreGroupedByTheirBatchIds()
    {
        // Signing in comes first, because the client sends nothing without a player.
        SignIn();
        // The events of batch "a" are not adjacent, yet they must end up in one group. The groups
        // follow the order in which their IDs first occur, here "a" before "b".
        TrackClient.LogEvents(
            [CreateEvent(batchId: "a", index: 0), CreateEvent(batchId: "b", index: 0), CreateEvent(batchId: "a", index: 1)]);
        Assert.Equal(BaseUrl + "track/events", LastAttempt.Url);
        var batchA = $$"""{"batchUuid":"a","records":[{{CreateRecord(0)}},{{CreateRecord(1)}}]}""";
        var batchB = $$"""{"batchUuid":"b","records":[{{CreateRecord(0)}}]}""";
        Assert.Equal($$"""{"batches":[{{batchA}},{{batchB}}],{{PlayerProperties}},"appLoadId":"7"}""", LastRequestBody);
    }

    [Fact]
    public void AnEventWithoutABatchIdReceivesANewOne()
    {
        SignIn();
        var newEvent = CreateEvent(batchId: "", index: -1);
        TrackClient.LogEvents([CreateEvent(batchId: "a", index: 0), newEvent]);
        // The client writes the new ID and index into the event itself, replacing the empty ID and
        // the index -1. The format "D" means 32 hexadecimal digits in five groups separated by
        // hyphens.
        Assert.True(Guid.TryParseExact(newEvent.BatchUuid, "D", out _));
        Assert.Equal(0, newEvent.BatchIndex);
        Assert.Contains($$"""{"batchUuid":"{{newEvent.BatchUuid}}","records":[{{CreateRecord(0)}}]}""", LastRequestBody);
    }

    [Fact]
    public void ManyEventsAreSentInALaterFrameForTheCurrentPlayer()
    {
        const int BatchCount = 10;
        const int EventsPerBatch = 100;
        SignIn();
        // Integer division gives the batch and the remainder gives the index, so event 250 has
        // index 50 in batch "2".
        var events = Enumerable.Range(0, BatchCount * EventsPerBatch)
            .Select(static i => CreateEvent(batchId: $"{i / EventsPerBatch}", index: i % EventsPerBatch));
        // Unlike the small requests in the other tests, this one is not sent during the call
        // itself. That leaves time to change the session before the request goes out.
        var loggingTask = TrackClient.LogEvents(events);
        Assert.Empty(Attempts);

        // Another player signs in before the request is sent.
        var newSession = CreateSession("def");
        newSession.SetPlayerId(new Pid(43));
        Services.SetSession(newSession);
        RunUntil(() => Attempts.Count > 0);

        // The indices start at 0 in each batch, so the same list of records fits all ten batches.
        var records = string.Join(',', Enumerable.Range(0, EventsPerBatch).Select(CreateRecord));
        var batches = string.Join(
            ',', Enumerable.Range(0, BatchCount).Select(batchId => $$"""{"batchUuid":"{{batchId}}","records":[{{records}}]}"""));
        // This replaces each "42" in the text, so it relies on that number occurring only as the
        // player's ID.
        var newPlayerProperties = PlayerProperties.Replace("42", "43");
        Assert.Equal($$"""{"batches":[{{batches}}],{{newPlayerProperties}},"appLoadId":"7"}""", LastRequestBody);
        // Both the body and the authorization header must belong to the session that is current at
        // the time of sending, not to the one in which the events were logged.
        Assert.Equal("token def", LastAttempt.Headers["Authorization"]);
        Respond(200, ResponseWithoutErrors);
        // The response lists no batches, but the result still has an entry for each of the 1000
        // events.
        Assert.Equal(BatchCount * EventsPerBatch, loggingTask.Result.SuccessValue.EventResults.Count);
    }

    [Fact]
    public void ALargeBatchWithAnInvalidEventIsNotSent()
    {
        SignIn();
        var validEvents = Enumerable.Range(0, 1000).Select(static i => CreateEvent(batchId: "a", index: i));
        // The invalid event comes last, after 1000 valid ones. It still fails the whole call, so
        // the valid events are not sent on their own.
        var loggingTask = TrackClient.LogEvents([.. validEvents, CreateInvalidEvent()]);
        // The failure may only show in a later frame, so the test has to run frames until the task
        // completes.
        RunUntil(() => loggingTask.IsCompleted);
        Assert.Equal("Exception has been thrown in TrackServiceJson.", loggingTask.Result.ErrorInfo!.Message);
        Assert.Contains(
            LoggedMessages,
            static message => message.StartsWith("Exception has been thrown in TrackServiceJson.", StringComparison.Ordinal));
        Assert.Empty(Attempts);
    }

    /// <summary>
    /// An event with "eventData" also has a namespace. If it has no other data, its name is sent as "eventName" instead of "qtrackEvent".
    /// </summary>
    [Theory]
    [InlineData("a.b", "1", """{"kingdom":"k"}""", "\"qtrackEvent\":\"a.b.1\"")]
    [InlineData("a.b.c", "", """{"own":1,"eventData":{}}""", "\"qtrackEvent\":\"a.b.c\",\"eventNamespace\":\"n\"")]
    [InlineData("a.b", "1", """{"eventData":{"z":1}}""", "\"eventNamespace\":\"n\",\"eventName\":\"a.b\"")]
    public void TheDataOfAnEventDeterminesHowItsNameIsSent(string name, string version, string data, string expectedNameProperties)
    {
        SignIn();
        TrackClient.LogEvent(new TrackEvent("n", name, version, data, highPriority: false));
        // Removes the outer braces, because the client puts the event's data at the start of the
        // record and adds its own properties after it. For example, {"kingdom":"k"} becomes
        // "kingdom":"k", followed by the name "a.b.1", in which the version is joined to the name
        // by a dot, and by the index. In the last case, the name is sent without the version.
        var dataWithoutBraces = data[1..^1];
        Assert.Contains($"{dataWithoutBraces},{expectedNameProperties},\"index\":0}}", LastRequestBody);
    }

    /// <summary>
    /// An event counts as accepted unless the response reports an error for it. The second case has
    /// an error for a batch that was not sent. In the third, the batch has the code 204, and the
    /// error listed for the event with index 1 has no effect.
    /// </summary>
    [Theory]
    [InlineData(ResponseWithoutErrors)]
    [InlineData("""{"batches":1,"batchResults":[{"batchUuid":"other","httpCode":500}]}""")]
    [InlineData("""{"batches":1,"batchResults":[{"batchUuid":"a","httpCode":204,"records":[{"index":1,"errorCode":5}]}]}""")]
    public void EventsWithoutErrorsInTheResponseAreAccepted(string response) =>
        Assert.Equal(["accepted", "accepted"], LogTwoEvents(response));

    /// <summary>
    /// The batch result lists no records, so its error goes to both events. The error code may be a
    /// number or a string: 5 and "5" give the same result.
    /// </summary>
    [Theory]
    [InlineData("""{"batchUuid":"a","httpCode":503,"errorCode":5,"errorMsg":"m"}""")]
    [InlineData("""{"batchUuid":"a","httpCode":400,"errorCode":"5","errorMsg":"m"}""")]
    public void AnErrorOfABatchConcernsAllItsEvents(string batchResult)
    {
        var results = LogTwoEvents($$"""{"batches":1,"batchResults":[{{batchResult}}]}""");
        Assert.Equal(["not stored: 5 m", "not stored: 5 m"], results);
    }

    /// <summary>
    /// The record's own HTTP code tells whether the server has kept the event despite the error:
    /// 500 gives "not stored" and 200 gives "stored". The event that is not listed is accepted. An
    /// error message that is a number is read as text, so 7 becomes "7".
    /// </summary>
    [Theory]
    [InlineData("""{"index":0,"httpCode":500,"errorCode":6,"errorMsg":"n"}""", new[] { "not stored: 6 n", "accepted" })]
    [InlineData("""{"index":1,"httpCode":200,"errorCode":5,"errorMsg":7}""", new[] { "accepted", "stored: 5 7" })]
    public void AnErrorOfAnEventConcernsOnlyThisEvent(string recordResult, string[] expectedResults)
    {
        var batchResult = $$"""{"batchUuid":"a","httpCode":200,"records":[{{recordResult}}]}""";
        var results = LogTwoEvents($$"""{"batches":1,"batchResults":[{{batchResult}}]}""");
        Assert.Equal(expectedResults, results);
    }

    [Theory]
    [InlineData(503, true)]
    [InlineData(400, false)]
    public void TheStatusOfAFailedRequestDeterminesWhetherToRetry(int status, bool isRetryable)
    {
        SignIn();
        var loggingTask = TrackClient.LogEvents([CreateEvent(batchId: "a", index: 0)]);
        // The body is empty, but the status 503 or 400 is an answer from the server. The response
        // is therefore not regarded as missing, and only the status decides about a retry.
        Respond(status, "");
        Assert.Equal("Failed to extract response", loggingTask.Result.ErrorInfo!.Message);
        Assert.Equal(isRetryable, loggingTask.Result.ErrorValue.IsRetryable);
        Assert.False(loggingTask.Result.ErrorValue.IsResponseMissing);
    }

    /// <summary>A redirect does not come from the server, but may lead to the login page of a public network.</summary>
    [Theory]
    [InlineData(0, null, "The server speaks no HTTP.")]
    [InlineData(302, "", null)]
    public void ARequestWithoutAResponseHasADifferentError(int status, string? text, string? errorMessage)
    {
        SignIn();
        var loggingTask = TrackClient.LogEvents([CreateEvent(batchId: "a", index: 0)]);
        Respond(status, text, errorMessage);
        Assert.Equal("Failed to extract response", loggingTask.Result.ErrorInfo!.Message);
        // Such a failure is reported as a missing response and not as retryable, so a caller has
        // to check both properties to tell it from a rejection such as status 400.
        Assert.False(loggingTask.Result.ErrorValue.IsRetryable);
        Assert.True(loggingTask.Result.ErrorValue.IsResponseMissing);
    }

    /// <summary>The login page of a public network does not mean that the server has rejected the events.</summary>
    [Theory]
    [InlineData("[]", "Unable to parse logEvents response json. Null content", false)]
    [InlineData("{}", "The given dictionary does not have an entry for batches", false)]
    [InlineData("", "Unable to parse logEvents response json. Null content", false)]
    [InlineData("""{"batches":1,"batchResults":[{"batchUuid":"a"},{"batchUuid":"a"}]}""", "Parsing 'batchResults[]' key failed. ", false)]
    [InlineData("<html>Please log in.</html>", "Unable to parse logEvents response json. Null content", true)]
    public void AnUnreadableResponseIsAnErrorWithAReason(string response, string expectedReason, bool isResponseMissing)
    {
        SignIn();
        var loggingTask = TrackClient.LogEvents([CreateEvent(batchId: "a", index: 0)]);
        Respond(200, response);
        var error = loggingTask.Result.ErrorInfo!;
        Assert.Equal("Failed to extract response", error.Message);
        // The outer message is the same for each unreadable response. The specific reason is in
        // the exception of the inner error.
        Assert.Contains(expectedReason, error.InnerError!.Exception!.Message);
        Assert.False(loggingTask.Result.ErrorValue.IsRetryable);
        // Only the HTML page counts as a missing response. An empty body, or JSON of the wrong
        // shape, counts as an answer of the server.
        Assert.Equal(isResponseMissing, loggingTask.Result.ErrorValue.IsResponseMissing);
    }

    [Fact]
    public void NothingIsSentWithoutAPlayer()
    {
        // Without SignIn, the call fails before a request exists, so the result can be read
        // without a call to Respond.
        var result = TrackClient.LogEvents([CreateEvent(batchId: "a", index: 0)]).Result;
        Assert.Equal("Failed to write standard properties to service request", result.ErrorInfo!.Message);
        Assert.Empty(Attempts);
    }

    [Fact]
    public void InvalidEventsAreNotSent()
    {
        SignIn();
        var result = TrackClient.LogEvent(CreateInvalidEvent()).Result;
        Assert.Equal("Exception has been thrown in TrackServiceJson.", result.ErrorInfo!.Message);
        // A missing event also gives a failed result instead of an exception. The failed
        // precondition is found one level deeper, in the inner error.
        Assert.Equal("Precondition failed", TrackClient.LogEvent((TrackEventBase?)null).Result.ErrorInfo!.InnerError!.Message);
        Assert.Empty(Attempts);
    }

    [Fact]
    public void ATracedRequestHasAHeader()
    {
        SignIn();
        var settings = BatchedTrackSettings.DefaultBuilder.Build()!;
        // The client keeps using this settings object, so the flag that is changed below, after
        // the client was created, takes effect with the next request.
        TrackClient = CreateTrackClient(settings: settings);
        TrackClient.LogEvents([CreateEvent(batchId: "a", index: 0)]);
        Assert.DoesNotContain("qtrack-event-logging", LastAttempt.Headers.Keys);
        settings.EnableQtrackTrace = true;
        TrackClient.LogEvents([CreateEvent(batchId: "a", index: 0)]);
        Assert.Equal("true", LastAttempt.Headers["qtrack-event-logging"]);
    }

    /// <summary>Each call also has its own result. A call that the batched service has processed keeps its batch ID and index.</summary>
    [Fact]
    public void LegacyCallsAreSentInBatches()
    {
        SignIn();

        // The request contains no app load ID if there is none.
        AppLoadId = null;
        var newCall = CreateCall("count", TrackCallTag.HeartbeatStat);
        // This call already has batch ID "a" and index 4, and both must appear unchanged in the
        // request. The other call has neither and receives a new ID and index 0.
        var processedCall = new JsonTrackCallFactory().FromString(
            "\"x\":1", "level", batchUuid: "a", batchIndex: 4, TrackCallTag.ProcessedThroughBatchedTrackService);
        var loggingTask = TrackClient.LogBatch([processedCall, newCall]);

        var processedBatch = """{"batchUuid":"a","records":[{"x":1,"qtrackEvent":"level","index":4}]}""";

        // The statistics of a heartbeat also contain the sending time, which is 9 ms after the Unix epoch in this test.
        var newRecord = """{"x":1,"qtrackEvent":"count","index":0,"phylum":9}""";
        var newBatch = $$"""{"batchUuid":"{{newCall.BatchUuid}}","records":[{{newRecord}}]}""";
        Assert.Equal($$"""{"batches":[{{processedBatch}},{{newBatch}}],{{PlayerProperties}}}""", LastRequestBody);

        // The batched service has already reported the other call.
        Assert.Equal(["count 1"], GeneratedCalls);

        // The error names index 4, the call's index in its batch, although the call is the first
        // in the list. Results are matched by batch ID and index, and returned in the order of the
        // calls.
        var recordError = $$"""{"index":4,"errorCode":{{(int)LogBatchCallError.InternalError}},"errorMsg":"m"}""";
        var batchResult = $$"""{"batchUuid":"a","httpCode":200,"records":[{{recordError}}]}""";
        Respond(200, $$"""{"batches":1,"batchResults":[{{batchResult}}]}""");
        var results = loggingTask.Result.SuccessValue.CallResults;
        Assert.Equal(LogBatchCallError.InternalError, results[0].ErrorValue);
        Assert.Equal("m", results[0].ErrorInfo!.Message);
        Assert.True(results[1].IsSuccessful);
    }

    [Fact]
    public void EachCallOfARequestHasItsOwnResult()
    {
        SignIn();
        var loggingTask = TrackClient.LogMulti([CreateCall("count"), CreateCall("level"), CreateCall("visit")]);
        var calls = """{"x":1,"qtrackEvent":"count"},{"x":1,"qtrackEvent":"level"},{"x":1,"qtrackEvent":"visit"}""";
        Assert.Equal($$"""{"data":[{{calls}}],{{PlayerProperties}},"appLoadId":"7"}""", LastRequestBody);
        Assert.Equal(["count 1", "level 1", "visit 1"], GeneratedCalls);

        // The answers belong to the calls by position. Only the JSON value true means success, so
        // the string "False" and the number 1 both count as failures.
        Respond(200, "[true,\"False\",1]");
        Assert.Equal([true, false, false], loggingTask.Result.CallResults);
    }

    [Fact]
    public void CountsAreSentWithoutTheirType()
    {
        SignIn();
        var loggingTask = TrackClient.LogMultiCount([CreateCall("count")]);
        // The record has no "qtrackEvent", in contrast to LogMulti, while the generated call is
        // still reported with its type "count".
        Assert.Equal($$"""{"logs":[{"x":1}],{{PlayerProperties}},"appLoadId":"7"}""", LastRequestBody);
        Assert.Equal(["count 1"], GeneratedCalls);

        // The response must be a list.
        Respond(200, "true");
        Assert.Equal("Unexpected response.", loggingTask.Result.ErrorInfo!.Message);
    }

    private static TrackEvent CreateEvent(string batchId, int index)
    {
        // The name and version appear in the request as "farm.egg.1.0", which CreateRecord repeats
        // literally.
        var trackEvent = new TrackEvent("farm.egg", "1.0", """{"x":1}""", highPriority: false);
        trackEvent.BatchUuidAndIndex(batchId, index);
        return trackEvent;
    }

    /// <summary>Returns the JSON that a request contains for an event created by <see cref="CreateEvent"/>.</summary>
    private static string CreateRecord(int index) => $$"""{"x":1,"qtrackEvent":"farm.egg.1.0","index":{{index}}}""";

    /// <summary>
    /// The data is a single opening brace. Creating the event succeeds, and the error appears only
    /// when the client processes it.
    /// </summary>
    private static TrackEvent CreateInvalidEvent() => new("name", "", "{", highPriority: false);

    /// <summary>
    /// The factory takes the properties without the surrounding braces, which the client adds when
    /// it writes the request.
    /// </summary>
    private static TrackCallBase CreateCall(string type, TrackCallTag tag = TrackCallTag.None) =>
        new JsonTrackCallFactory().FromString("\"x\":1", type, tag);

    /// <summary>
    /// Logs two events with batch ID "a" and indices 0 and 1. Returns descriptions of both results, such as "accepted" or "not stored: 5 m"
    /// (with the code and message of the error).
    /// </summary>
    private IEnumerable<string> LogTwoEvents(string response)
    {
        SignIn();
        var loggingTask = TrackClient.LogEvents([CreateEvent(batchId: "a", index: 0), CreateEvent(batchId: "a", index: 1)]);
        // The response must be given before the result is read, because reading the result of an
        // unfinished task would block the test.
        Respond(200, response);
        return loggingTask.Result.SuccessValue.EventResults.Select(static result => result switch
        {
            { IsSuccessful: true } => "accepted",
            { ErrorValue.EventHasBeenLogged: true } => $"stored: {result.ErrorValue}",
            _ => $"not stored: {result.ErrorValue}",
        });
    }
}
