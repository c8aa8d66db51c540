using Xunit;

namespace Backend.Tests;

public sealed class FaultTests
{
    private const string Session = "https://api.quenza.example/session";
    private const string Faults = "https://world.example/faults";
    private const string SessionBody = """{"playerId":7,"networkId":47,"expiration":1772445600}""";

    public static TheoryData<Transport> Transports => TransportTests.Transports;

    [Theory]
    [MemberData(nameof(Transports))]
    public async Task EachFaultIsSimulated(Transport transport)
    {
        await using var backend = await TestBackend.Start(transport);
        var token = backend.SignIn(7);
        async Task<TestResponse> SendWithFault(string fault)
        {
            await backend.Send("DELETE", Faults);
            Assert.Equal(200, (await backend.Send("POST", Faults, fault)).Status);
            return await backend.Send("GET", Session, authorization: token);
        }

        var refused = await SendWithFault("""{"kind":"Refusing","status":418,"headers":{"ERROR-CATEGORY":"zav.timeout"},"body":"no"}""");
        Assert.Equal(418, refused.Status);
        Assert.Equal("no", refused.Body);
        Assert.Equal("zav.timeout", refused.Response.Headers.GetValues("ERROR-CATEGORY").Single());
        Assert.Equal(503, (await SendWithFault("""{"kind":"Refusing"}""")).Status);

        var expired = await SendWithFault("""{"kind":"Expired"}""");
        Assert.Equal(403, expired.Status);
        Assert.Equal("zav.auth.expired", expired.Response.Headers.GetValues("ERROR-CATEGORY").Single());
        Assert.Equal(SessionBody[..(SessionBody.Length / 2)], (await SendWithFault("""{"kind":"Broken"}""")).Body);

        var start = backend.Clock.Now;
        Assert.Equal(SessionBody, (await SendWithFault("""{"kind":"Slow","seconds":600}""")).Body);
        Assert.Equal(TimeSpan.FromMinutes(10), backend.Clock.Now - start);

        await Assert.ThrowsAsync<HttpRequestException>(() => SendWithFault("""{"kind":"Lost"}"""));
        await Assert.ThrowsAsync<TimeoutException>(() => SendWithFault("""{"kind":"Silent"}""").WaitAsync(TimeSpan.FromMilliseconds(300)));
    }

    [Theory]
    [InlineData("""{"kind":"Refusing","address":"quenza.example/session"}""", "503 503 503 503")]
    [InlineData("""{"kind":"Refusing","address":"lookup"}""", "200 200 200 200")]
    [InlineData("""{"kind":"Refusing","times":2}""", "503 503 200 200")]
    [InlineData("""{"kind":"Refusing","owner":"2"}""", "200 503 200 503")]
    public async Task AFaultAffectsOnlyTheSpecifiedRequests(string fault, string statuses)
    {
        await using var backend = await TestBackend.Start(Transport.Embedded);
        await backend.Send("POST", Faults, fault);
        var received = new List<int>();
        foreach (var player in new[] { 1, 2, 1, 2 })
        {
            var token = backend.SignIn(player);
            received.Add((await backend.Send("GET", Session, authorization: token)).Status);
        }

        Assert.Equal(statuses, string.Join(' ', received));
    }
}
