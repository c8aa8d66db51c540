using System.Text.Json.Nodes;
using Xunit;

namespace Backend.Tests;

/// <summary>Tests the backend services for the publisher's experiments and messages.</summary>
public sealed class PublisherServiceTests
{
    private const string Gateway = "https://api.quenza.example/";
    private const string Messages = $"messaging/v1/app/{TestBackend.AppId}";
    private const string DeviceRegistration = """{"client_id":3,"platform":"GCM","product_id":"p","token":"t","locale":"en_US"}""";

    /// <summary>Requests with their player (null if nobody is signed in), the expected status and the expected error category.</summary>
    public static readonly TheoryData<int?, string, string, int, string?> Requests = new()
    {
        { 7, $"PUT {Messages}/channel/pn/id/7", DeviceRegistration, 200, null },
        { 8, $"PUT {Messages}/channel/pn/id/7", DeviceRegistration, 403, "zav.auth.userunknown" },
        { null, $"PUT {Messages}/channel/pn/id/7", DeviceRegistration, 403, "zav.auth.malformedauth" },
        { 7, $"PUT {Messages}/channel/pn/id/seven", DeviceRegistration, 400, "zav.request.malformed" },
        { 7, $"PUT {Messages}/channel/pn/id/7", """{"platform":"GCM"}""", 400, "zav.request.malformed" },
        { 7, $"PUT {Messages}/channel/email/id/7", """{"email":"a@b.example"}""", 400, "zav.request.malformed" },
        { 7, "PUT messaging/v1/app/1/channel/pn/id/7", DeviceRegistration, 403, "zav.auth.appnotfound" },
        { 7, "POST compliance/v1/apps/1/players/7/pin", "{}", 403, "zav.auth.appnotfound" },
        { 7, "POST optimize/v3/assignments", """{"qid":"7"}""", 400, "INVALID_PAYLOAD_ASSIGN_MULTI" },
        { 7, "POST optimize/v3/events", """{"qid":"7"}""", 400, "INVALID_PAYLOAD" },
        { 7, "POST optimize/v3/events", """{"qid":"7","events":[null]}""", 400, "zav.request.malformed" },
        { 7, $"POST {Messages}/channel/email/id/7/optouts_v2", """{"apps":{"1":null}}""", 400, "zav.request.malformed" },
        { 7, $"POST {Messages}/channel/pn/batchsend", "[null]", 200, null },
    };

    [Theory]
    [MemberData(nameof(Requests))]
    public async Task RequestsMustBeCompleteAndConcernThePlayerWhoSendsThem(
        int? player, string request, string body, int status, string? category)
    {
        await using var backend = await TestBackend.Start(Transport.Embedded);
        var token = player == null ? null : backend.SignIn(player.Value);
        var method = request.Split(' ')[0];
        var path = request.Split(' ')[1];

        var response = await backend.Send(method, Gateway + path, body, token);
        Assert.Equal(status, response.Status);
        Assert.Equal(category, GetErrorCategory(response.Response));
    }

    [Fact]
    public async Task ADeveloperCanAssignAVariantToOnePlayer()
    {
        await using var backend = await TestBackend.Start(Transport.Embedded);
        await SetVariant("seeds", "usual", 5);
        await SetVariant("seeds%2F7", "cheap", 3);
        backend.Client.DefaultRequestHeaders.Add("auth-type", "app");

        Assert.Equal(("usual", 5), await FetchAssignment(6));
        Assert.Equal(("cheap", 3), await FetchAssignment(7));
        await backend.Send("DELETE", "https://world.example/records/experiments/seeds%2F7");
        Assert.Equal(("usual", 5), await FetchAssignment(7));

        async Task SetVariant(string id, string variant, int price)
        {
            var experiment = $$$"""{"variants":[{"name":"{{{variant}}}","variables":{"price":{{{price}}}}}]}""";
            var response = await backend.Send("PUT", $"https://world.example/records/experiments/{id}", experiment);
            Assert.Equal(200, response.Status);
        }

        async Task<(string Variant, int Price)> FetchAssignment(int player)
        {
            var body = $$"""{"qid":"{{player}}","assignments":[{"experiment":"seeds"}]}""";
            var response = await backend.Send("POST", $"{Gateway}optimize/v3/assignments", body);
            var assignment = JsonNode.Parse(response.Body)!["data"]![0]!;
            return ((string)assignment["variant"]!, (int)assignment["variables"]!["price"]!);
        }
    }

    [Fact]
    public async Task TheNumberOfMessagesToADeviceIsLimited()
    {
        await using var backend = await TestBackend.Start(Transport.Embedded);
        backend.Client.DefaultRequestHeaders.Add("auth-type", "app");
        await backend.Send("PUT", $"{Gateway}{Messages}/channel/pn/id/7", DeviceRegistration);

        Assert.Equal(0, await SendMessage());
        for (var i = 1; i < 20; i++)
        {
            await SendMessage();
        }

        const int tooManyMessages = 4047;
        Assert.Equal(tooManyMessages, await SendMessage());
        backend.Clock.Now += TimeSpan.FromHours(2);
        Assert.Equal(0, await SendMessage());

        // Returns the error code, or 0 if the message was sent.
        async Task<int> SendMessage()
        {
            var response = await backend.Send("POST", $"{Gateway}{Messages}/channel/pn/id/7/send", """{"template_id":1}""");
            return (int?)JsonNode.Parse(response.Body)!["error"]?["code"] ?? 0;
        }
    }

    private static string? GetErrorCategory(HttpResponseMessage response) =>
        response.Headers.TryGetValues("ERROR-CATEGORY", out var values) ? values.Single() : null;
}
