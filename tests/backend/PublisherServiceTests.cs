/*
 * Sends requests to the messaging, compliance and experiment services of a backend that each test
 * starts for itself, and compares the answers. One theory runs through a table of foreign,
 * malformed and incomplete requests, while the other tests play longer sequences in which an
 * earlier request or a stored record decides the later answer. They prepare data through the
 * developer address, through ordinary requests or directly in the backend's state, and move the
 * backend's clock instead of waiting. A request counts as signed in if it carries the token that
 * SignIn returned; the tests that speak as a server set the "auth-type" header on the client
 * first.
 */
using System.Text.Json.Nodes;
using Xunit;

namespace Backend.Tests;

/// <summary>Tests the backend services for the publisher's experiments and messages.</summary>
public sealed class PublisherServiceTests
{
    /// <summary>
    /// Ends with a slash, so the paths that are appended to it must start without one.
    /// </summary>
    private const string GatewayUrl = "https://api.quenza.example/";
    /// <summary>
    /// Has no slash at either end, because it follows either GatewayUrl or the method and a space
    /// in the table of requests.
    /// </summary>
    private const string MessagingPath = $"messaging/v1/app/{TestBackend.AppId}";
    /// <summary>
    /// A complete registration, so that the rows which use it are refused only for their sender,
    /// player ID or app. The row whose body holds nothing but the platform shows that an incomplete
    /// one gets the status 400.
    /// </summary>
    private const string DeviceRegistration = """{"client_id":3,"platform":"GCM","product_id":"p","token":"t","locale":"en_US"}""";

    /// <summary>
    /// Each request with the ID of the player who sends it (null if nobody is signed in), the expected status and the expected error
    /// category.
    /// </summary>
    public static readonly TheoryData<int?, string, string, int, string?> Requests = new()
    {
        // Players can register only their own devices.
        { 7, $"PUT {MessagingPath}/channel/pn/id/7", DeviceRegistration, 200, null },
        { 8, $"PUT {MessagingPath}/channel/pn/id/7", DeviceRegistration, 403, "zav.auth.userunknown" },
        { null, $"PUT {MessagingPath}/channel/pn/id/7", DeviceRegistration, 403, "zav.auth.malformedauth" },
        // The ID of the player is invalid, or the body is incomplete.
        { 7, $"PUT {MessagingPath}/channel/pn/id/seven", DeviceRegistration, 400, "zav.request.malformed" },
        { 7, $"PUT {MessagingPath}/channel/pn/id/7", """{"platform":"GCM"}""", 400, "zav.request.malformed" },
        { 7, $"PUT {MessagingPath}/channel/email/id/7", """{"email":"a@b.example"}""", 400, "zav.request.malformed" },
        // There is no app with the ID 1.
        { 7, "PUT messaging/v1/app/1/channel/pn/id/7", DeviceRegistration, 403, "zav.auth.appnotfound" },
        { 7, "POST compliance/v1/apps/1/players/7/pin", "{}", 403, "zav.auth.appnotfound" },
        // A required value is missing or null.
        { 7, "POST optimize/v3/assignments", """{"qid":"7"}""", 400, "INVALID_PAYLOAD_ASSIGN_MULTI" },
        { 7, "POST optimize/v3/events", """{"qid":"7"}""", 400, "INVALID_PAYLOAD" },
        { 7, "POST optimize/v3/events", """{"qid":"7","events":[null]}""", 400, "zav.request.malformed" },
        { 7, $"POST {MessagingPath}/channel/email/id/7/optouts_v2", """{"apps":{"1":null}}""", 400, "zav.request.malformed" },
        // A batch is accepted even if it contains an invalid message.
        { 7, $"POST {MessagingPath}/channel/pn/batchsend", "[null]", 200, null },
    };

    [Theory]
    [MemberData(nameof(Requests))]
    public async Task RequestsMustBeCompleteAndConcernThePlayerWhoSendsThem(
        int? playerId, string methodAndPath, string body, int expectedStatus, string? expectedErrorCategory)
    {
        await using var backend = await TestBackend.Start(Transport.Embedded);
        // Without a token the request carries no authorisation, which the third row expects to be
        // refused as malformed rather than as an unknown user.
        var token = playerId == null ? null : backend.SignIn(playerId.Value);
        // The method and the path share one string to keep the rows short. They are split at the
        // space, so a path with a space in it would be cut off; it must be escaped.
        var method = methodAndPath.Split(' ')[0];
        var path = methodAndPath.Split(' ')[1];

        var response = await backend.Send(method, GatewayUrl + path, body, token);
        Assert.Equal(expectedStatus, response.Status);
        // For the accepted requests the expected category is null, so this also checks that they
        // report no error.
        Assert.Equal(expectedErrorCategory, response.ErrorCategory);
    }

    [Fact]
    public async Task ADeveloperCanAssignAVariantToOnePlayer()
    {
        await using var backend = await TestBackend.Start(Transport.Embedded);
        const string experimentId = "seeds";
        // The experiment and the player are joined by a slash, escaped as %2F so that both stay in
        // one segment of the address. A plain slash would make the 7 a segment of its own.
        const string experimentIdForPlayer7 = "seeds%2F7";
        await SetVariant(experimentId, "usual", price: 5);
        await SetVariant(experimentIdForPlayer7, "cheap", price: 3);

        // Requests of type "app" come from servers, which may request the data of any player.
        backend.Client.DefaultRequestHeaders.Add("auth-type", "app");

        // Both players ask for the same experiment, "seeds". Player 6 has no variant of their own
        // and gets the common price of 5, while player 7 gets 3.
        Assert.Equal(("usual", 5), await FetchAssignment(playerId: 6));
        Assert.Equal(("cheap", 3), await FetchAssignment(playerId: 7));

        // Removing the variant of player 7 must bring back the common one, so the price goes from
        // 3 to 5 instead of the assignment disappearing.
        await backend.Send("DELETE", $"https://world.example/records/experiments/{experimentIdForPlayer7}");
        Assert.Equal(("usual", 5), await FetchAssignment(playerId: 7));

        // Stores an experiment with a single variant, which leaves no choice to the assignment.
        // The status is checked here, so that a failed preparation is not mistaken for a wrong
        // assignment.
        async Task SetVariant(string id, string variant, int price)
        {
            // Three dollar signs make three braces the mark of an inserted value, so the shorter
            // runs of braces stay part of the JSON. With a price of 3, the end becomes
            // {"price":3}}]}.
            var experiment = $$$"""{"variants":[{"name":"{{{variant}}}","variables":{"price":{{{price}}}}}]}""";
            var response = await backend.Send("PUT", $"https://world.example/records/experiments/{id}", experiment);
            Assert.Equal(200, response.Status);
        }

        // Sends no token and therefore relies on the "auth-type" header that was set before the
        // first call. One experiment is requested, so the first element of "data" is its
        // assignment.
        async Task<(string Variant, int Price)> FetchAssignment(int playerId)
        {
            var body = $$"""{"qid":"{{playerId}}","assignments":[{"experiment":"{{experimentId}}"}]}""";
            var response = await backend.Send("POST", $"{GatewayUrl}optimize/v3/assignments", body);
            var assignment = response.Json["data"]![0]!;
            return ((string)assignment["variant"]!, (int)assignment["variables"]!["price"]!);
        }
    }

    /// <summary>The first event of each day deletes the events that are older than a month.</summary>
    [Fact]
    public async Task ANewExperimentEventIsNotDeletedByTheNextGameEvent()
    {
        await using var backend = await TestBackend.Start(Transport.Embedded);
        var token = backend.SignIn(7);
        // The experiment must exist before the assignment is requested, because the assignment
        // supplies the payload for the event below.
        await backend.Send("PUT", "https://world.example/records/experiments/seeds", """{"variants":[{"name":"cheap","variables":{}}]}""");
        var assignments = await backend.Send(
            "POST", $"{GatewayUrl}optimize/v3/assignments", """{"qid":"7","assignments":[{"experiment":"seeds"}]}""", token);
        // The payload is returned to the service as it was received. It is inserted between quotes
        // without escaping, so this works only for text that needs none in JSON.
        var payload = assignments.Json["data"]![0]!["eventPayload"];
        var experimentEvent = $$"""{"experiment":"seeds","type":"view","eventPayload":"{{payload}}"}""";
        await backend.Send("POST", $"{GatewayUrl}optimize/v3/events", $$"""{"qid":"7","events":[{{experimentEvent}}]}""", token);

        // This is the first game event that the new backend receives, so it sets off the deletion.
        // The experiment event was stored just before and must survive it.
        await backend.Send("POST", "https://events.vrelworks.example/", """{"e":"harvest","u":"7"}""");

        // The responses to both events are not examined, so this line also proves that the
        // experiment event was stored in the first place.
        Assert.Single(backend.State.Records<JsonNode>("experiment events").All());
    }

    [Fact]
    public async Task TheStatusOfACampaignIsReturnedOnceIfItsIdIsRepeated()
    {
        await using var backend = await TestBackend.Start(Transport.Embedded);
        // Written directly to the state, under the campaign's ID, since the test concerns only how
        // the status is read.
        backend.State.Records<int>("campaigns").Set("spring", 2);

        var response = await backend.Send(
            "GET", $"{GatewayUrl}{MessagingPath}/campaign/status?ids=spring,unknown,spring", authorization: backend.SignIn(7));

        Assert.Equal(200, response.Status);
        // The exact text is compared: "spring" appears once although it was requested twice, and
        // "unknown" is left out rather than returned as null.
        Assert.Equal("""{"spring":2}""", response.Json["data"]!["campaigns_status"]!.ToJsonString());
    }

    [Fact]
    public async Task ADeviceReceivesAtMostTwentyMessagesPerHour()
    {
        await using var backend = await TestBackend.Start(Transport.Embedded);

        // Requests of type "app" come from servers, and need no session.
        backend.Client.DefaultRequestHeaders.Add("auth-type", "app");
        await backend.Send("PUT", $"{GatewayUrl}{MessagingPath}/channel/pn/id/7", DeviceRegistration);

        // Messages 1 to 20 must all be accepted, so that the refusal below falls exactly on the
        // 21st.
        for (var i = 0; i < 20; i++)
        {
            Assert.Null(await SendMessage());
        }

        const int tooManyMessages = 4047;
        Assert.Equal(tooManyMessages, await SendMessage());

        // Two hours take all earlier messages out of the hour that counts. Only the clock of the
        // backend moves, so the test does not have to wait.
        backend.Clock.Now += TimeSpan.FromHours(2);
        Assert.Null(await SendMessage());

        // Returns the error code, or null if the message was sent.
        async Task<int?> SendMessage()
        {
            // A response without an error, or with an error without a code, gives null. The status
            // is not considered.
            var response = await backend.Send("POST", $"{GatewayUrl}{MessagingPath}/channel/pn/id/7/send", """{"template_id":1}""");
            return (int?)response.Json["error"]?["code"];
        }
    }
}
