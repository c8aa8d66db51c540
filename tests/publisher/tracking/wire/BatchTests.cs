using Quenza.Qdk.Durezazi.Duvaz;
using Quenza.Qdk.Services.Common;
using Xunit;

namespace Publisher.Tests.Tracking.Wire;

public class BatchTests : TrackClientTestBase
{
    private const string Player = "\"overrideSnid\":\"18\",\"playerId\":\"42\",\"clientId\":\"3\"";

    [Fact]
    public void EventsAreGroupedByTheBatchInWhichTheyWereFirstSent()
    {
        SignIn();
        var first = CreateEvent("a", index: 0);
        var unstamped = CreateEvent("", index: -1);
        var second = CreateEvent("a", index: 1);
        TrackClient.LogEvents([first, unstamped, second]);
        Assert.Equal(BaseUrl + "track/events", LastAttempt.Url);
        Assert.Equal(
            "{\"batches\":[{\"batchUuid\":\"a\",\"records\":[{\"x\":1,\"qtrackEvent\":\"farm.egg.1.0\",\"index\":0},"
            + "{\"x\":1,\"qtrackEvent\":\"farm.egg.1.0\",\"index\":1}]},"
            + $"{{\"batchUuid\":\"{unstamped.BatchUuid}\",\"records\":[{{\"x\":1,\"qtrackEvent\":\"farm.egg.1.0\",\"index\":0}}]}}],"
            + $"{Player},\"appLoadId\":\"7\"}}",
            LastRequestBody);
        Assert.True(Guid.TryParseExact(unstamped.BatchUuid, "D", out _));
        Assert.Equal(0, unstamped.BatchIndex);
    }

    [Fact]
    public void ManyEventsAreSentInALaterFrameForTheCurrentPlayer()
    {
        SignIn();
        var logged = TrackClient.LogEvents(Enumerable.Range(0, 1000).Select(i => CreateEvent($"{i / 100}", i % 100)));
        Assert.Empty(Attempts);
        var next = CreateSession("def");
        next.SetPlayerId(new Pid(43));
        Services.SetSession(next);
        RunUntil(() => Attempts.Count > 0);

        var records = Enumerable.Range(0, 100).Select(static i => $$"""{"x":1,"qtrackEvent":"farm.egg.1.0","index":{{i}}}""").ToArray();
        var batches = Enumerable.Range(0, 10).Select(i => $$"""{"batchUuid":"{{i}}","records":[{{string.Join(',', records)}}]}""");
        Assert.Equal($"{{\"batches\":[{string.Join(',', batches)}],{Player.Replace("42", "43")},\"appLoadId\":\"7\"}}", LastRequestBody);
        Assert.Equal("token def", LastAttempt.Headers["Authorization"]);
        Respond(200, """{"batches":0}""");
        Assert.Equal(1000, logged.Result.SuccessValue.EventResults.Count);
    }

    [Fact]
    public void AnInvalidEventRejectsALargeBatch()
    {
        SignIn();
        var logged = TrackClient.LogEvents(
            [.. Enumerable.Range(0, 1000).Select(i => CreateEvent("a", i)), new TrackEvent("name", "", "{", highPriority: false)]);
        RunUntil(() => logged.IsCompleted);
        Assert.Equal("Exception has been thrown in TrackServiceJson.", logged.Result.ErrorInfo!.Message);
        Assert.Contains(
            LoggedMessages, static line => line.StartsWith("Exception has been thrown in TrackServiceJson.", StringComparison.Ordinal));
        Assert.Empty(Attempts);
    }

    [Theory]
    [InlineData("a.b", "1", """{"kingdom":"k"}""", "\"qtrackEvent\":\"a.b.1\"")]
    [InlineData("a.b.c", "", """{"own":1,"eventData":{}}""", "\"qtrackEvent\":\"a.b.c\",\"eventNamespace\":\"n\"")]
    [InlineData("a.b", "1", """{"eventData":{"z":1}}""", "\"eventNamespace\":\"n\",\"eventName\":\"a.b\"")]
    public void TheVersionAndDataOfAnEventDetermineItsName(string name, string version, string data, string expected)
    {
        SignIn();
        TrackClient.LogEvent(new TrackEvent("n", name, version, data, highPriority: false));
        Assert.Contains($"{data[1..^1]},{expected},\"index\":0}}", LastRequestBody);
    }

    [Theory]
    [InlineData("""{"batches":0}""", "ok ok")]
    [InlineData("""{"batches":1,"batchResults":[{"batchUuid":"other","httpCode":500}]}""", "ok ok")]
    [InlineData("""{"batches":1,"batchResults":[{"batchUuid":"a","httpCode":503,"errorCode":5,"errorMsg":"m"}]}""", "5 m lost, 5 m lost")]
    [InlineData("""{"batches":1,"batchResults":[{"batchUuid":"a","httpCode":204,"records":[{"index":1,"errorCode":5}]}]}""", "ok ok")]
    [InlineData("""{"batches":1,"batchResults":[{"batchUuid":"a","httpCode":200,"records":[{"index":1,"httpCode":200,"errorCode":5,"errorMsg":"m"}]}]}""", "ok 5 m kept")]
    [InlineData("""{"batches":1,"batchResults":[{"batchUuid":"a","httpCode":200,"records":[{"index":0,"httpCode":500,"errorCode":6,"errorMsg":"n"}]}]}""", "6 n lost, ok")]
    [InlineData("""{"batches":1,"batchResults":[{"batchUuid":"a","httpCode":400,"errorCode":"5","errorMsg":7}]}""", "5 7 lost, 5 7 lost")]
    public void EventsThatTheResponseDoesNotMentionAreAccepted(string response, string expected)
    {
        SignIn();
        var logged = TrackClient.LogEvents([CreateEvent("a", index: 0), CreateEvent("a", index: 1)]);
        Respond(200, response);
        var results = logged.Result.SuccessValue.EventResults.Select(result =>
            result.IsSuccessful ? "ok" : $"{result.ErrorValue} {(result.ErrorValue.EventHasBeenLogged ? "kept" : "lost")}");
        Assert.Equal(expected.Replace(",", ""), string.Join(' ', results));
    }

    [Theory]
    [InlineData(503, "", true, false, "")]
    [InlineData(400, "", false, false, "")]
    [InlineData(0, "The server speaks no HTTP.", false, true, "")]
    [InlineData(200, "[]", false, false, "Unable to parse logEvents response json. Null content")]
    [InlineData(200, "{}", false, false, "The given dictionary does not have an entry for batches")]
    [InlineData(200, """{"batches":1,"batchResults":[{"batchUuid":"a"},{"batchUuid":"a"}]}""", false, false, "Parsing 'batchResults[]' key failed. ")]
    public void TheErrorOfAFailedBatchContainsWhetherToRetry(int status, string response, bool isRetryable, bool isResponseMissing, string reason)
    {
        SignIn();
        var logged = TrackClient.LogEvents([CreateEvent("a", index: 0)]);
        Respond(status, status > 0 ? response : null, status > 0 ? null : response);
        var error = logged.Result.ErrorValue;
        Assert.Equal(
            ("Failed to extract response", isRetryable, isResponseMissing),
            (logged.Result.ErrorInfo!.Message, error.IsRetryable, error.IsResponseMissing));
        Assert.Contains(reason, logged.Result.ErrorInfo.InnerError!.Exception?.Message ?? "");
    }

    [Fact]
    public void NothingIsSentWithoutAPlayerOrForInvalidEvents()
    {
        var anonymous = TrackClient.LogEvents([CreateEvent("a", index: 0)]);
        Assert.Equal("Failed to write standard properties to service request", anonymous.Result.ErrorInfo!.Message);
        SignIn();
        var broken = TrackClient.LogEvent(new TrackEvent("name", "", "{", highPriority: false));
        Assert.Equal("Exception has been thrown in TrackServiceJson.", broken.Result.ErrorInfo!.Message);
        Assert.Equal("Precondition failed", TrackClient.LogEvent((TrackEventBase?)null).Result.ErrorInfo!.InnerError!.Message);
        Assert.Empty(Attempts);
    }

    [Fact]
    public void ATracedRequestHasAHeader()
    {
        SignIn();
        var settings = BatchedTrackSettings.DefaultBuilder.Build()!;
        TrackClient = CreateTrackClient(settings: settings);
        TrackClient.LogEvents([CreateEvent("a", index: 0)]);
        Assert.DoesNotContain("qtrack-event-logging", LastAttempt.Headers.Keys);
        settings.EnableQtrackTrace = true;
        TrackClient.LogEvents([CreateEvent("a", index: 0)]);
        Assert.Equal("true", LastAttempt.Headers["qtrack-event-logging"]);
    }

    [Fact]
    public void LegacyCallsAreSentInBatches()
    {
        SignIn();
        AppLoadId = null;
        var newCall = CreateCall("count", uuid: null, TrackCallTag.HeartbeatStat);
        var processedCall = CreateCall("level", "a", TrackCallTag.ProcessedThroughBatchedTrackService);
        var logged = TrackClient.LogBatch([processedCall, newCall]);
        Assert.Equal(
            "{\"batches\":[{\"batchUuid\":\"a\",\"records\":[{\"x\":1,\"qtrackEvent\":\"level\",\"index\":4}]},"
            + $"{{\"batchUuid\":\"{newCall.BatchUuid}\",\"records\":[{{\"x\":1,\"qtrackEvent\":\"count\",\"index\":0,\"phylum\":9}}]}}],{Player}}}",
            LastRequestBody);
        Assert.Equal(["count 1"], GeneratedCalls);

        Respond(200, """{"batches":1,"batchResults":[{"batchUuid":"a","httpCode":200,"records":[{"index":4,"errorCode":-2,"errorMsg":"m"}]}]}""");
        var results = logged.Result.SuccessValue.CallResults;
        Assert.Equal(LogBatchCallError.InternalError, results[0].ErrorValue);
        Assert.Equal("m", results[0].ErrorInfo!.Message);
        Assert.True(results[1].IsSuccessful);
    }

    [Fact]
    public void EachCallOfARequestHasItsOwnResult()
    {
        SignIn();
        var logged = TrackClient.LogMulti([CreateCall("count"), CreateCall("level")]);
        Assert.Equal(
            $"{{\"data\":[{{\"x\":1,\"qtrackEvent\":\"count\"}},{{\"x\":1,\"qtrackEvent\":\"level\"}}],{Player},\"appLoadId\":\"7\"}}", LastRequestBody);
        Respond(200, "[true,\"False\",1]");
        Assert.Equal([true, false, false], logged.Result.CallResults);

        logged = TrackClient.LogMultiCount([CreateCall("count")]);
        Assert.Equal($"{{\"logs\":[{{\"x\":1}}],{Player},\"appLoadId\":\"7\"}}", LastRequestBody);
        Respond(200, "true");
        Assert.Equal("Unexpected response.", logged.Result.ErrorInfo!.Message);
        Assert.Equal(["count 1", "level 1", "count 1"], GeneratedCalls);
    }

    private static TrackEvent CreateEvent(string uuid, int index)
    {
        var created = new TrackEvent("farm.egg", "1.0", """{"x":1}""", highPriority: false);
        created.BatchUuidAndIndex(uuid, index);
        return created;
    }

    private static TrackCallBase CreateCall(string type, string? uuid = null, TrackCallTag tag = TrackCallTag.None) => uuid == null
        ? new JsonTrackCallFactory().FromString("\"x\":1", type, tag)
        : new JsonTrackCallFactory().FromString("\"x\":1", type, uuid, 4, tag);
}
