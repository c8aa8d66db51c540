/*
 * Tests that the backend can be told to misbehave, so that clients can be tested against failures.
 * A fault is a JSON object that is posted to a control address, and it then changes the responses
 * to ordinary requests, here those for a session. Most checks go through FetchSessionWithFault,
 * which replaces the previous fault, so several faults can be tried one after another on the same
 * backend.
 */
using Xunit;

namespace Backend.Tests;

public sealed class FaultTests
{
    private const string SessionUrl = "https://api.quenza.example/session";
    private const string FaultsUrl = "https://world.example/faults";
    private const string SessionBody = """{"playerId":7,"networkId":47,"expiration":1772445600}""";

    public static TheoryData<Transport> Transports => TransportTests.Transports;

    [Theory]
    [MemberData(nameof(Transports))]
    public async Task AFaultCanReplaceTheResponse(Transport transport)
    {
        await using var backend = await TestBackend.Start(transport);

        // The status, header and body all come from the fault. The next request omits them and
        // gets the default status 503.
        var refusal = await FetchSessionWithFault(
            backend, """{"kind":"Refusing","status":418,"headers":{"ERROR-CATEGORY":"zav.timeout"},"body":"no"}""");
        Assert.Equal(418, refusal.Status);
        Assert.Equal("no", refusal.Body);
        Assert.Equal("zav.timeout", refusal.ErrorCategory);

        var defaultRefusal = await FetchSessionWithFault(backend, """{"kind":"Refusing"}""");
        Assert.Equal(503, defaultRefusal.Status);

        var expiry = await FetchSessionWithFault(backend, """{"kind":"Expired"}""");
        Assert.Equal(403, expiry.Status);
        Assert.Equal("zav.auth.expired", expiry.ErrorCategory);

        var truncatedResponse = await FetchSessionWithFault(backend, """{"kind":"Broken"}""");
        // The body has 53 characters, so the first 26 are expected, which end directly after
        // "networkId" and its colon.
        var firstHalf = SessionBody[..(SessionBody.Length / 2)];
        Assert.Equal(firstHalf, truncatedResponse.Body);
    }

    [Theory]
    [MemberData(nameof(Transports))]
    public async Task AFaultCanDelayOrSuppressTheResponse(Transport transport)
    {
        await using var backend = await TestBackend.Start(transport);

        var start = backend.Clock.Now;
        var slowResponse = await FetchSessionWithFault(backend, """{"kind":"Slow","seconds":600}""");
        Assert.Equal(SessionBody, slowResponse.Body);
        // The delay takes place on the backend's own clock, which must advance by exactly 600
        // seconds.
        Assert.Equal(TimeSpan.FromMinutes(10), backend.Clock.Now - start);

        // "Lost" closes the connection. "Silent" keeps it open, so the client would wait forever.
        await Assert.ThrowsAsync<HttpRequestException>(() => FetchSessionWithFault(backend, """{"kind":"Lost"}"""));
        var silentRequest = FetchSessionWithFault(backend, """{"kind":"Silent"}""");
        // WaitAsync ends only the waiting after 300 real milliseconds. It does not cancel the
        // request.
        await Assert.ThrowsAsync<TimeoutException>(() => silentRequest.WaitAsync(TimeSpan.FromMilliseconds(300)));
    }

    /// <summary>Players 1 and 2 take turns sending four requests. A fault with an owner affects only the requests of this player.</summary>
    [Theory]
    [InlineData("""{"kind":"Refusing","address":"quenza.example/session"}""", "503 503 503 503")]
    [InlineData("""{"kind":"Refusing","address":"lookup"}""", "200 200 200 200")]
    [InlineData("""{"kind":"Refusing","times":2}""", "503 503 200 200")]
    [InlineData("""{"kind":"Refusing","owner":"2"}""", "200 503 200 503")]
    public async Task AFaultAffectsOnlyTheSpecifiedRequests(string fault, string expectedStatuses)
    {
        await using var backend = await TestBackend.Start(Transport.Embedded);
        await backend.Send("POST", FaultsUrl, fault);

        var statuses = new List<int>();
        // The requests differ only in their token, so the backend must derive the owner from it.
        // With two uses and no owner, the first request of each player fails. With owner 2, the
        // second and fourth requests fail.
        foreach (var playerId in new[] { 1, 2, 1, 2 })
        {
            var token = backend.SignIn(playerId);
            statuses.Add((await backend.Send("GET", SessionUrl, authorization: token)).Status);
        }

        Assert.Equal(expectedStatuses, string.Join(' ', statuses));
    }

    /// <summary>Replaces all faults with the given one, and requests the session of player 7.</summary>
    private static async Task<TestResponse> FetchSessionWithFault(TestBackend backend, string fault)
    {
        // This must work even while a fault without an address is active, or the fault could not
        // be removed.
        await backend.Send("DELETE", FaultsUrl);
        // A fault that the backend did not accept would otherwise look like one without effect.
        Assert.Equal(200, (await backend.Send("POST", FaultsUrl, fault)).Status);
        return await backend.Send("GET", SessionUrl, authorization: backend.SignIn(7));
    }
}
