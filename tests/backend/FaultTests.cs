using Xunit;

namespace Backend.Tests;

public sealed class FaultTests
{
    private const string Session = "https://api.quenza.example/session";
    private const string Faults = "https://world.example/faults";
    private const string Whole = """{"playerId":7,"networkId":47,"expiration":1772445600}""";

    public static TheoryData<Door> Doors => DoorTests.Doors;

    [Theory]
    [MemberData(nameof(Doors))]
    public async Task MisbehavesAsItIsTold(Door door)
    {
        await using var place = await Place.Open(door);
        var token = place.World.Sessions.SignIn(7, 47, TimeSpan.FromHours(1));
        async Task<TestResponse> Meet(string fault)
        {
            await place.Ask("DELETE", Faults);
            Assert.Equal(200, (await place.Ask("POST", Faults, fault)).Status);
            return await place.Ask("GET", Session, authorization: token);
        }

        var refused = await Meet("""{"kind":"Refusing","status":418,"headers":{"ERROR-CATEGORY":"zav.timeout"},"body":"no"}""");
        Assert.Equal(418, refused.Status);
        Assert.Equal("no", refused.Body);
        Assert.Equal("zav.timeout", refused.Response.Headers.GetValues("ERROR-CATEGORY").Single());
        Assert.Equal(503, (await Meet("""{"kind":"Refusing"}""")).Status);

        var expired = await Meet("""{"kind":"Expired"}""");
        Assert.Equal(403, expired.Status);
        Assert.Equal("zav.auth.expired", expired.Response.Headers.GetValues("ERROR-CATEGORY").Single());
        Assert.Equal(Whole[..(Whole.Length / 2)], (await Meet("""{"kind":"Broken"}""")).Body);

        var start = place.Clock.Now;
        Assert.Equal(Whole, (await Meet("""{"kind":"Slow","seconds":600}""")).Body);
        Assert.Equal(TimeSpan.FromMinutes(10), place.Clock.Now - start);

        await Assert.ThrowsAsync<HttpRequestException>(() => Meet("""{"kind":"Lost"}"""));
        await Assert.ThrowsAsync<TimeoutException>(() => Meet("""{"kind":"Silent"}""").WaitAsync(TimeSpan.FromMilliseconds(300)));
    }

    [Theory]
    [InlineData("""{"kind":"Refusing","address":"quenza.example/session"}""", "503 503 503 503")]
    [InlineData("""{"kind":"Refusing","address":"lookup"}""", "200 200 200 200")]
    [InlineData("""{"kind":"Refusing","times":2}""", "503 503 200 200")]
    [InlineData("""{"kind":"Refusing","owner":"2"}""", "200 503 200 503")]
    public async Task MeetsOnlyTheRequestsThatAreMeant(string fault, string statuses)
    {
        await using var place = await Place.Open(Door.Embedded);
        await place.Ask("POST", Faults, fault);
        var received = new List<int>();
        foreach (var player in new[] { 1, 2, 1, 2 })
        {
            var token = place.World.Sessions.SignIn(player, 47, TimeSpan.FromHours(1));
            received.Add((await place.Ask("GET", Session, authorization: token)).Status);
        }

        Assert.Equal(statuses, string.Join(' ', received));
    }
}
