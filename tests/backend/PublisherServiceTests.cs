using System.Text.Json.Nodes;
using Xunit;

namespace Backend.Tests;

/// <summary>What the publisher's experiments, messages and pins refuse, and what a developer can set.</summary>
public sealed class PublisherServiceTests
{
    private const string Gateway = "https://api.quenza.example/";
    private const string Messages = $"messaging/v1/app/{Place.App}";
    private const string Device = """{"client_id":3,"platform":"GCM","product_id":"p","token":"t","locale":"en_US"}""";

    /// <summary>A request of a player or, without one, of a stranger, and how it is answered.</summary>
    public static readonly TheoryData<int?, string, string, int, string?> Requests = new()
    {
        { 7, $"PUT {Messages}/channel/pn/id/7", Device, 200, null },
        { 8, $"PUT {Messages}/channel/pn/id/7", Device, 403, "zav.auth.userunknown" },
        { null, $"PUT {Messages}/channel/pn/id/7", Device, 403, "zav.auth.malformedauth" },
        { 7, $"PUT {Messages}/channel/pn/id/seven", Device, 400, "zav.request.malformed" },
        { 7, $"PUT {Messages}/channel/pn/id/7", """{"platform":"GCM"}""", 400, "zav.request.malformed" },
        { 7, $"PUT {Messages}/channel/email/id/7", """{"email":"a@b.example"}""", 400, "zav.request.malformed" },
        { 7, "PUT messaging/v1/app/1/channel/pn/id/7", Device, 403, "zav.auth.appnotfound" },
        { 7, "POST compliance/v1/apps/1/players/7/pin", "{}", 403, "zav.auth.appnotfound" },
        { 7, "POST optimize/v3/assignments", """{"qid":"7"}""", 400, "INVALID_PAYLOAD_ASSIGN_MULTI" },
        { 7, "POST optimize/v3/events", """{"qid":"7"}""", 400, "INVALID_PAYLOAD" },
        { 7, "POST optimize/v3/events", """{"qid":"7","events":[null]}""", 400, "zav.request.malformed" },
        { 7, $"POST {Messages}/channel/email/id/7/optouts_v2", """{"apps":{"1":null}}""", 400, "zav.request.malformed" },
        { 7, $"POST {Messages}/channel/pn/batchsend", "[null]", 200, null },
    };

    [Theory]
    [MemberData(nameof(Requests))]
    public async Task APlayerSpeaksForHimselfAndInFullSentences(int? player, string request, string body, int status, string? category)
    {
        await using var place = await Place.Open(Door.Embedded);
        var token = player is { } id ? place.World.Sessions.SignIn(id, 47, TimeSpan.FromHours(1)) : null;
        var (method, path) = (request.Split(' ')[0], request.Split(' ')[1]);

        var answer = await place.Ask(method, Gateway + path, body, token);
        Assert.Equal((status, category), (answer.Status, CategoryOf(answer.Response)));
    }

    [Fact]
    public async Task ADeveloperChoosesWhatOnePlayerGets()
    {
        await using var place = await Place.Open(Door.Embedded);
        await Offer("seeds", "usual", 5);
        await Offer("seeds%2F7", "cheap", 3);
        place.Client.DefaultRequestHeaders.Add("auth-type", "app");

        Assert.Equal(("usual", 5), await Ask(6));
        Assert.Equal(("cheap", 3), await Ask(7));
        await place.Ask("DELETE", "https://world.example/records/experiments/seeds%2F7");
        Assert.Equal(("usual", 5), await Ask(7));

        async Task Offer(string id, string variant, int price) => Assert.Equal(200, (await place.Ask(
            "PUT", $"https://world.example/records/experiments/{id}", $$$"""{"variants":[{"name":"{{{variant}}}","variables":{"price":{{{price}}}}}]}""")).Status);

        async Task<(string, int)> Ask(int player)
        {
            var answer = await place.Ask("POST", $"{Gateway}optimize/v3/assignments", $$"""{"qid":"{{player}}","assignments":[{"experiment":"seeds"}]}""");
            var found = JsonNode.Parse(answer.Body)!["data"]![0]!;
            return ((string)found["variant"]!, (int)found["variables"]!["price"]!);
        }
    }

    [Fact]
    public async Task ADeviceGetsNoMoreThanItCanBear()
    {
        await using var place = await Place.Open(Door.Embedded);
        place.Client.DefaultRequestHeaders.Add("auth-type", "app");
        await place.Ask("PUT", $"{Gateway}{Messages}/channel/pn/id/7", Device);

        Assert.Equal(0, await Send());
        for (var i = 1; i < 20; i++)
        {
            await Send();
        }

        Assert.Equal(4047, await Send());
        place.Clock.Now += TimeSpan.FromHours(2);
        Assert.Equal(0, await Send());

        async Task<int> Send()
        {
            var answer = await place.Ask("POST", $"{Gateway}{Messages}/channel/pn/id/7/send", """{"template_id":1}""");
            return (int?)JsonNode.Parse(answer.Body)!["error"]?["code"] ?? 0;
        }
    }

    private static string? CategoryOf(HttpResponseMessage response) =>
        response.Headers.TryGetValues("ERROR-CATEGORY", out var values) ? values.Single() : null;
}
