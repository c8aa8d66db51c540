using System.Text.Json.Nodes;
using Xunit;

namespace Backend.Tests;

public sealed class TrackingTests
{
    private const string TrackingUrl = "https://api.quenza.example/track/";
    private const string TwoEvents = """{"batches":[{"batchUuid":"b","records":[{"a":1,"a":2,"index":0},{"index":1}]}]}""";

    [Fact]
    public async Task AnEventIsStoredOnceAndItsRepetitionsAreCounted()
    {
        await using var backend = await TestBackend.Start(Transport.Embedded);
        var token = backend.SignIn(7);
        backend.State.Faults.Add(new Fault(FaultKind.Lost) { Times = 1 });
        await Assert.ThrowsAsync<HttpRequestException>(() => backend.Send("POST", $"{TrackingUrl}events", TwoEvents, token));
        for (var i = 0; i < 2; i++)
        {
            var response = await backend.Send("POST", $"{TrackingUrl}events", TwoEvents, token);
            Assert.Equal("""{"batches":1,"batchResults":[]}""", response.Body);
        }

        Assert.Equal(2, backend.State.Records<JsonNode>("events").All().Count);
        Assert.Equal([2, 2], backend.State.Records<int>("repeated events").All());
        Assert.Equal(403, (await backend.Send("POST", $"{TrackingUrl}events", TwoEvents)).Status);
    }

    [Theory]
    [InlineData(FaultKind.EventRefused, 1, """{"batchUuid":"b","httpCode":200,"records":[{"index":0,"httpCode":400,"errorCode":2,"errorMsg":"The event was rejected."}]}""")]
    [InlineData(FaultKind.BatchRefused, 0, """{"batchUuid":"b","httpCode":400,"errorCode":1,"errorMsg":"The batch was rejected."}""")]
    public async Task RejectedEventsAreReportedAndNotStored(FaultKind kind, int kept, string result)
    {
        await using var backend = await TestBackend.Start(Transport.Embedded);
        backend.State.Faults.Add(new Fault(kind) { Times = 1 });
        var token = backend.SignIn(7);
        var response = await backend.Send("POST", $"{TrackingUrl}events", TwoEvents, token);
        Assert.Equal($$"""{"batches":1,"batchResults":[{{result}}]}""", response.Body);
        Assert.Equal(kept, backend.State.Records<JsonNode>("events").All().Count);
    }

    [Theory]
    [InlineData("track/logCount", """{"counter":"bread"}""", "true", 1)]
    [InlineData("track/logMulti", """{"data":[{"counter":"bread"},{"counter":"milk"}]}""", "[true,true]", 2)]
    [InlineData("track/logMultiCount", """{"logs":[{"counter":"bread"}]}""", "[true]", 1)]
    [InlineData("track/getAnalyticsFlow", """{"appId":"7"}""", """{"data":{"analyticsFlow":"draft5","isSandbox":false}}""", 0)]
    [InlineData("diverurizodazuv-staging/addToAllowplayers", """{"keys":[{"qid":"7","gid":"1"}]}""", "{}", 0)]
    public async Task EachLegacyUrlReturnsItsOwnResponse(string path, string body, string expected, int kept)
    {
        await using var backend = await TestBackend.Start(Transport.Embedded);
        var token = backend.SignIn(7);
        Assert.Equal(expected, (await backend.Send("POST", $"https://api.quenza.example/{path}", body, token)).Body);
        Assert.Equal(kept, backend.State.Records<JsonNode>("events").All().Count);
    }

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
        var token = backend.SignIn(7);
        Assert.Equal(400, (await backend.Send("POST", $"https://{url}", body, token)).Status);
        Assert.Empty(backend.State.Records<JsonNode>("game-events").All());
    }
}
