using System.IO.Compression;
using System.Net;
using System.Net.Sockets;
using System.Text;
using Backend.Host;
using Xunit;

namespace Backend.Tests;

public sealed class TransportTests
{
    private const string Session = "https://api-external.quenza.example/session";
    private const string Lookup = "https://lookup.vrelworks.example/get";

    public static TheoryData<Transport> Transports => [Transport.Embedded, Transport.Http1, Transport.Http2];

    [Theory]
    [MemberData(nameof(Transports))]
    public async Task TheSessionOfASignedInPlayerIsReturned(Transport transport)
    {
        await using var backend = await TestBackend.Start(transport);
        var token = backend.State.Sessions.SignIn(123, 24, TimeSpan.FromHours(1));

        var (status, body, response) = await backend.Send("GET", Session, authorization: token);
        Assert.Equal(200, status);
        Assert.Equal("""{"playerId":123,"networkId":24,"expiration":1772445600}""", body);
        Assert.Equal("application/json", response.Content.Headers.ContentType?.MediaType);
        Assert.Equal(body, (await backend.Send("GET", Session, authorization: $"token {token}")).Body);
    }

    [Theory]
    [MemberData(nameof(Transports))]
    public async Task InvalidSessionsAreRejected(Transport transport)
    {
        await using var backend = await TestBackend.Start(transport);
        await using var otherBackend = await TestBackend.Start(Transport.Embedded);
        var expired = backend.State.Sessions.SignIn(1, 24, TimeSpan.FromHours(1));
        var ended = backend.State.Sessions.SignIn(2, 24, TimeSpan.FromHours(9));
        var deleted = backend.State.Sessions.SignIn(3, 24, TimeSpan.FromHours(9));
        backend.State.Sessions.Expire("2");
        backend.State.DeletePlayerData("3");
        backend.Clock.Now += TimeSpan.FromHours(1);
        foreach (var (token, category) in new[]
        {
            (null, "zav.auth.malformedauth"),
            ("JWT.", "zav.auth.malformedauth"),
            (otherBackend.State.Sessions.SignIn(4, 24, TimeSpan.FromHours(9)), "zav.auth.signatureinvalid"),
            (expired, "zav.auth.expired"),
            (ended, "zav.auth.expired"),
            (deleted, "zav.auth.invalidated"),
        })
        {
            var (status, body, response) = await backend.Send("GET", Session, authorization: token);
            Assert.Equal(403, status);
            Assert.Equal("", body);
            Assert.Equal(category, response.Headers.GetValues("ERROR-CATEGORY").Single());
            Assert.NotEmpty(response.Headers.GetValues("Error-Message").Single());
        }

        backend.Client.DefaultRequestHeaders.Remove("app-id");
        var validToken = backend.State.Sessions.SignIn(5, 24, TimeSpan.FromHours(1));
        var withoutApp = await backend.Send("GET", Session, authorization: validToken);
        Assert.Equal("zav.auth.appnotfound", withoutApp.Response.Headers.GetValues("ERROR-CATEGORY").Single());
    }

    [Theory]
    [MemberData(nameof(Transports))]
    public async Task LookupReturnsSignedValues(Transport transport)
    {
        await using var backend = await TestBackend.Start(transport);
        await backend.Send("PUT", "https://world.example/records/lookup/farm%2Fdefault%2Fwelcome", """{"text":"Grüße"}""");

        var records = await backend.Send("GET", "https://world.example/records/lookup");
        Assert.Equal("""[{"id":"farm/default/welcome","owner":"","value":{"text":"Grüße"}}]""", records.Body);

        // Both signatures were calculated independently of this code.
        const string expected = """
            {"status":"ok","responseTimestamp":1772442000,"header":"YTE2NjM3MTNmNmZhNzk2NTk2NjI2MGYxMDY4YTBiYjQ=","value":{"text":"Grüße"}}
            """;
        var posted = await backend.Send("POST", Lookup, """{"namespace":"farm","variantKey":"default","key":"welcome","userId":"7"}""");
        Assert.Equal(200, posted.Status);
        Assert.Equal(expected, posted.Body);

        const string farm = Lookup + "/farm";
        const string signature = "h=ZDQwMWYxMmZkYmViNTQ4OGM5MGIxMGMzMzQxZGQ2MWI%3D&u=7";
        var fetched = await backend.Send("GET", $"{farm}/welcome/default?{signature}");
        Assert.Equal(200, fetched.Status);
        Assert.Equal(expected, fetched.Body);
        Assert.Equal(403, (await backend.Send("GET", $"{farm}/welcome/other?{signature}")).Status);

        var missing = await backend.Send("POST", Lookup, """{"namespace":"farm","variantKey":"x","key":"y"}""");
        Assert.Contains("\"errorCode\":10000001", missing.Body, StringComparison.Ordinal);
    }

    [Theory]
    [MemberData(nameof(Transports))]
    public async Task CompressedBodiesAreAcceptedAndInvalidBodiesRejected(Transport transport)
    {
        await using var backend = await TestBackend.Start(transport);
        backend.State.Records<object>("lookup").Set("a/b/c", new { found = true });
        var query = """{"namespace":"a","variantKey":"b","key":"c"}"""u8.ToArray();
        foreach (var (body, encoding, status) in new[]
        {
            (Compress(query), "gzip", 200),
            (query, "gzip", 400),
            (Compress(query), "br", 400),
            (query[..^3], null, 400),
            ("""{"namespace":"a"}"""u8.ToArray(), null, 400),
            ("""{"namespace":null,"variantKey":"b","key":"c"}"""u8.ToArray(), null, 400),
            ([], null, 400),
        })
        {
            using var content = new ByteArrayContent(body);
            if (encoding != null)
            {
                content.Headers.ContentEncoding.Add(encoding);
            }

            using var response = await backend.Client.PostAsync(Lookup, content, TestContext.Current.CancellationToken);
            Assert.Equal(status, (int)response.StatusCode);
        }
    }

    [Theory]
    [InlineData("OPTIONS * HTTP/1.1\r\nHost: 127.0.0.1")]
    [InlineData("GET /session HTTP/1.0")]
    public async Task ARequestWithoutAUrlIsRejected(string head)
    {
        using var state = new BackendState(new BackendSettings { AppIds = [TestBackend.AppId] }, Routes.Create);
        await using var server = await BackendServer.Start(state);
        using var connection = new TcpClient();
        await connection.ConnectAsync(IPAddress.Loopback, server.Address.Port, TestContext.Current.CancellationToken);

        var request = Encoding.ASCII.GetBytes($"{head}\r\nConnection: close\r\n\r\n");
        await connection.GetStream().WriteAsync(request, TestContext.Current.CancellationToken);

        using var response = new StreamReader(connection.GetStream());
        Assert.Equal("HTTP/1.1 400 Bad Request", await response.ReadLineAsync(TestContext.Current.CancellationToken));
    }

    private static byte[] Compress(byte[] body)
    {
        using var compressed = new MemoryStream();
        using (var gzip = new GZipStream(compressed, CompressionLevel.Fastest))
        {
            gzip.Write(body);
        }

        return compressed.ToArray();
    }
}
