/*
 * Sends analytics events to the backend and checks both the response and what the backend stored.
 * Each test starts its own embedded TestBackend without a database file, signs a player in if it
 * needs a session, and posts JSON with Send. It then reads the stored records by name through
 * backend.State. A fault must be added to State.Faults before the request it should disturb.
 */
using System.Text.Json.Nodes;
using Xunit;

namespace Backend.Tests;

public sealed class TrackingTests
{
    private const string EventsUrl = "https://api.quenza.example/track/events";

    /// <summary>A batch of two events. The first one contains a field twice, which this service accepts.</summary>
    private const string TwoEvents = """{"batches":[{"batchUuid":"b","records":[{"a":1,"a":2,"index":0},{"index":1}]}]}""";

    [Fact]
    public async Task AnEventIsStoredOnceAndItsRepetitionsAreCounted()
    {
        await using var backend = await TestBackend.Start(Transport.Embedded);
        var token = backend.SignIn(7);

        // The client does not receive the first response, so it sends the events again.
        backend.State.Faults.Add(new Fault(FaultKind.Lost) { Times = 1 });
        // The fault discards the response, but the events are already stored at this point. This
        // request therefore counts as the first delivery, and only the later ones are repetitions.
        await Assert.ThrowsAsync<HttpRequestException>(() => backend.Send("POST", EventsUrl, TwoEvents, token));
        // The fault applies once, so both of these requests get a response. An empty batchResults
        // means that no event was rejected, and repeated events are accepted in the same way as
        // new ones.
        for (var i = 0; i < 2; i++)
        {
            var response = await backend.Send("POST", EventsUrl, TwoEvents, token);
            Assert.Equal("""{"batches":1,"batchResults":[]}""", response.Body);
        }

        Assert.Equal(2, backend.State.Records<JsonNode>("events").All().Count);
        // There is one number for each event. Three deliveries minus the first one give 2 for
        // both.
        int[] repetitionsOfEachEvent = [2, 2];
        Assert.Equal(repetitionsOfEachEvent, backend.State.Records<int>("repeated events").All());
    }

    /// <summary>The first player signs out, and their last event is sent with the session of the second player.</summary>
    [Fact]
    public async Task AnEventBelongsToThePlayerWhoCausedIt()
    {
        await using var backend = await TestBackend.Start(Transport.Embedded);
        // The token is not needed, because the request below uses only the session of player 8.
        backend.SignIn(7);
        var secondToken = backend.SignIn(8);
        const string Events = """{"batches":[{"batchUuid":"b","records":[{"playerId":"7","index":0},{"playerId":"8","index":1}]}]}""";
        await backend.Send("POST", EventsUrl, Events, secondToken);

        // Deleting the data of player 7 shows who owns each event. If the backend assigned both
        // events to the player of the session, both would survive and Assert.Single would fail.
        backend.State.DeletePlayerData("7");
        Assert.Equal("8", $"{Assert.Single(backend.State.Records<JsonNode>("events").All())["playerId"]}");
    }

    [Fact]
    public async Task EventsWithoutASessionAreRejected()
    {
        await using var backend = await TestBackend.Start(Transport.Embedded);
        // Send omits the Authorization header when it gets no token.
        Assert.Equal(403, (await backend.Send("POST", EventsUrl, TwoEvents)).Status);
    }

    /// <summary>The backend rejects the first event or the whole batch.</summary>
    [Theory]
    [InlineData(
        FaultKind.EventRefused,
        1,
        """{"batchUuid":"b","httpCode":200,"records":[{"index":0,"httpCode":400,"errorCode":2,"errorMsg":"The event was rejected."}]}""")]
    [InlineData(FaultKind.BatchRefused, 0, """{"batchUuid":"b","httpCode":400,"errorCode":1,"errorMsg":"The batch was rejected."}""")]
    public async Task RejectedEventsAreReportedAndNotStored(FaultKind faultKind, int expectedEventCount, string expectedBatchResult)
    {
        await using var backend = await TestBackend.Start(Transport.Embedded);
        // With EventRefused, only the record with index 0 is refused and the one with index 1 is
        // still stored, so one event remains. With BatchRefused, neither is stored.
        backend.State.Faults.Add(new Fault(faultKind) { Times = 1 });

        var response = await backend.Send("POST", EventsUrl, TwoEvents, backend.SignIn(7));

        // With two dollar signs, only double braces insert a value, so the single braces are part
        // of the JSON.
        Assert.Equal($$"""{"batches":1,"batchResults":[{{expectedBatchResult}}]}""", response.Body);
        Assert.Equal(expectedEventCount, backend.State.Records<JsonNode>("events").All().Count);
    }

    /// <summary>
    /// Each row has a path, a request body, the exact response and the number of events stored. For
    /// example, logMulti with two counters returns two values and stores two events, while the last
    /// two URLs store nothing.
    /// </summary>
    [Theory]
    [InlineData("track/logCount", """{"counter":"bread"}""", "true", 1)]
    [InlineData("track/logMulti", """{"data":[{"counter":"bread"},{"counter":"milk"}]}""", "[true,true]", 2)]
    [InlineData("track/logMultiCount", """{"logs":[{"counter":"bread"}]}""", "[true]", 1)]
    [InlineData("track/getAnalyticsFlow", """{"appId":"7"}""", """{"data":{"analyticsFlow":"draft5","isSandbox":false}}""", 0)]
    [InlineData("diverurizodazuv-staging/addToAllowplayers", """{"keys":[{"qid":"7","gid":"1"}]}""", "{}", 0)]
    public async Task EachLegacyUrlReturnsItsOwnResponse(string path, string body, string expectedBody, int expectedEventCount)
    {
        await using var backend = await TestBackend.Start(Transport.Embedded);
        var response = await backend.Send("POST", $"https://api.quenza.example/{path}", body, backend.SignIn(7));
        Assert.Equal(expectedBody, response.Body);
        Assert.Equal(expectedEventCount, backend.State.Records<JsonNode>("events").All().Count);
    }

    /// <summary>The requests contain an incomplete Unicode character, the same field twice, or a value of the wrong type.</summary>
    [Theory]
    [InlineData("events.vrelworks.example/", """{"u":"\ud800"}""")]
    [InlineData("events.vrelworks.example/", """{"\ud800":"7"}""")]
    [InlineData("events.vrelworks.example/", """{"p":{"names":["\udc00"]}}""")]
    [InlineData("events.vrelworks.example/", """{"u":"7","u":"8"}""")]
    [InlineData("api.quenza.example/track/logCount", """{"counter":"\ud800"}""")]
    [InlineData("moderation.vrelworks.example/user/get-state", """{"userId":7}""")]
    public async Task UnreadableEventsAreRejected(string url, string body)
    {
        await using var backend = await TestBackend.Start(Transport.Embedded);
        // The session is valid, so the status 400 is caused by the body and not by a missing
        // sign-in.
        var token = backend.SignIn(7);
        Assert.Equal(400, (await backend.Send("POST", $"https://{url}", body, token)).Status);
        Assert.Empty(backend.State.Records<JsonNode>("game-events").All());
    }
}
