/*
 * Checks that the backend gives the same responses in memory, over HTTP/1.1 and over HTTP/2. Tests
 * that take a Transport pass it to TestBackend.Start, which chooses the handler and the HTTP
 * version, and then compare statuses, headers and bodies with fixed values. Two tests create a
 * BackendState themselves: one needs its own clock, and the other writes raw text to a TCP
 * connection. Expected times come from the clock of the backend, so a test must change that clock
 * before the request that depends on it.
 */
using System.IO.Compression;
using System.Net;
using System.Net.Sockets;
using System.Text;
using Backend.Host;
using Xunit;

namespace Backend.Tests;

public sealed class TransportTests
{
    private const string SessionUrl = "https://api-external.quenza.example/session";
    private const string LookupUrl = "https://lookup.vrelworks.example/get";

    /// <summary>
    /// MemberData needs a public static member. UnauthorisedRequestTests uses this list too, so a
    /// new transport also runs there.
    /// </summary>
    public static TheoryData<Transport> Transports => [Transport.Embedded, Transport.Http1, Transport.Http2];

    [Theory]
    [MemberData(nameof(Transports))]
    public async Task TheSessionOfASignedInPlayerIsReturned(Transport transport)
    {
        await using var backend = await TestBackend.Start(transport);
        var token = backend.State.Sessions.SignIn(playerId: 123, network: 24, TimeSpan.FromHours(1));
        // The expiry is derived from the clock of the backend, not from the system clock, and is
        // sent in whole Unix seconds.
        var expiry = (backend.Clock.Now + TimeSpan.FromHours(1)).ToUnixTimeSeconds();

        var response = await backend.Send("GET", SessionUrl, authorization: token);
        Assert.Equal(200, response.Status);
        Assert.Equal($$"""{"playerId":123,"networkId":24,"expiration":{{expiry}}}""", response.Body);
        Assert.Equal("application/json", response.Message.Content.Headers.ContentType?.MediaType);

        // Some clients put a scheme before the token.
        Assert.Equal(response.Body, (await backend.Send("GET", SessionUrl, authorization: $"token {token}")).Body);
    }

    [Theory]
    [MemberData(nameof(Transports))]
    public async Task InvalidSessionsAreRejected(Transport transport)
    {
        await using var backend = await TestBackend.Start(transport);
        // Its token is well formed, but the backend under test does not know the session.
        await using var otherBackend = await TestBackend.Start(Transport.Embedded);
        var oneHourToken = backend.SignIn(1);
        var expiredToken = SignInForNineHours(backend, player: 2);
        // This ends the session early, although eight hours of it would remain when the requests
        // are sent.
        backend.State.Sessions.Expire("2");
        var tokenOfDeletedPlayer = SignInForNineHours(backend, player: 3);
        // Deleting a player also removes their session, so the token is reported as invalidated
        // and not as expired.
        backend.State.DeletePlayerData("3");
        var tokenOfOtherBackend = SignInForNineHours(otherBackend, player: 4);
        // The clock advances by the whole lifetime of oneHourToken, which is enough for it to
        // expire. The other tokens are valid for nine hours, so time alone cannot explain their
        // rejection.
        backend.Clock.Now += TimeSpan.FromHours(1);

        // A null token sends no Authorization header. The clock and the sessions must be prepared
        // before this loop, because all rows use the same state.
        foreach (var (token, expectedCategory) in new[]
        {
            (null, "zav.auth.malformedauth"),
            ("JWT.", "zav.auth.malformedauth"),
            (tokenOfOtherBackend, "zav.auth.invalidated"),
            (oneHourToken, "zav.auth.expired"),
            (expiredToken, "zav.auth.expired"),
            (tokenOfDeletedPlayer, "zav.auth.invalidated"),
        })
        {
            var response = await backend.Send("GET", SessionUrl, authorization: token);
            Assert.Equal(403, response.Status);
            // The reason for the rejection is sent only in headers, so the body stays empty.
            Assert.Equal("", response.Body);
            Assert.Equal(expectedCategory, response.ErrorCategory);
            Assert.NotEmpty(response.Message.Headers.GetValues("Error-Message").Single());
        }

        static string SignInForNineHours(TestBackend backend, long player) =>
            backend.State.Sessions.SignIn(player, network: 24, TimeSpan.FromHours(9));
    }

    [Theory]
    [MemberData(nameof(Transports))]
    public async Task RequestsWithoutAnAppAreRejected(Transport transport)
    {
        await using var backend = await TestBackend.Start(transport);
        // The constructor of TestBackend adds this header to each request. The session below is
        // valid, so only the missing app can cause the error.
        backend.Client.DefaultRequestHeaders.Remove("app-id");
        var response = await backend.Send("GET", SessionUrl, authorization: backend.SignIn(5));
        Assert.Equal("zav.auth.appnotfound", response.ErrorCategory);
    }

    [Theory]
    [MemberData(nameof(Transports))]
    public async Task LookupReturnsSignedValues(Transport transport)
    {
        await using var backend = await TestBackend.Start(transport);
        // The escaped slashes keep the ID in one path segment. It consists of namespace, variant
        // and key, in this order, whereas the GET URL below has the key before the variant.
        await backend.Send("PUT", "https://world.example/records/lookup/farm%2Fdefault%2Fwelcome", """{"text":"Grüße"}""");

        // The signatures of the response and of the GET request were calculated independently of this code.
        const string expectedResponse = """
            {"status":"ok","responseTimestamp":1772442000,"header":"YTE2NjM3MTNmNmZhNzk2NTk2NjI2MGYxMDY4YTBiYjQ=","value":{"text":"Grüße"}}
            """;
        const string signature = "h=ZDQwMWYxMmZkYmViNTQ4OGM5MGIxMGMzMzQxZGQ2MWI%3D&u=7";

        // Both requests must return the same text, including the timestamp, so the clock must show
        // the same second for both.
        var postResponse = await backend.Send(
            "POST", LookupUrl, """{"namespace":"farm","variantKey":"default","key":"welcome","userId":"7"}""");
        Assert.Equal(200, postResponse.Status);
        Assert.Equal(expectedResponse, postResponse.Body);

        var getResponse = await backend.Send("GET", $"{LookupUrl}/farm/welcome/default?{signature}");
        Assert.Equal(200, getResponse.Status);
        Assert.Equal(expectedResponse, getResponse.Body);

        // The signature is valid only for the variant "default".
        Assert.Equal(403, (await backend.Send("GET", $"{LookupUrl}/farm/welcome/other?{signature}")).Status);
    }

    /// <summary>The clock advances by a second each time it is read. The signature was calculated independently of this code.</summary>
    [Fact]
    public async Task TheServerTimeMatchesItsSignature()
    {
        // The expected timestamp is the first value of the clock. The service must therefore read
        // the time once and use it for both the timestamp and the signature, because a second
        // reading would be one second later.
        using var state = new BackendState(new BackendSettings { Clock = new TickingClock() });
        using var client = new HttpClient(state.CreateHandler());
        var body = await client.GetStringAsync(new Uri("https://time.vrelworks.example/"), TestContext.Current.CancellationToken);
        Assert.Equal("""{"status":"ok","responseTimestamp":1772442000,"header":"OWYwYTVlYmRiZmIxZjRjOTkzNDg1ZGMyYWVjZTM4NTk="}""", body);
    }

    [Theory]
    [MemberData(nameof(Transports))]
    public async Task AMissingLookupValueReturnsAnErrorCode(Transport transport)
    {
        await using var backend = await TestBackend.Start(transport);
        // No record was stored under this ID, and the query omits userId, which the successful
        // query in LookupReturnsSignedValues contains.
        var response = await backend.Send("POST", LookupUrl, """{"namespace":"farm","variantKey":"x","key":"y"}""");
        const int valueNotFound = 10000001;
        Assert.Contains($"\"errorCode\":{valueNotFound}", response.Body, StringComparison.Ordinal);
    }

    [Theory]
    [MemberData(nameof(Transports))]
    public async Task StoredRecordsCanBeListed(Transport transport)
    {
        await using var backend = await TestBackend.Start(transport);
        await backend.Send("PUT", "https://world.example/records/lookup/farm%2Fwelcome", """{"text":"Grüße"}""");
        var records = await backend.Send("GET", "https://world.example/records/lookup");
        // The ID is listed with its slash unescaped. The owner is empty because the record was
        // stored without a session.
        Assert.Equal("""[{"id":"farm/welcome","owner":"","value":{"text":"Grüße"}}]""", records.Body);
    }

    [Theory]
    [MemberData(nameof(Transports))]
    public async Task CompressedBodiesAreAcceptedAndInvalidBodiesRejected(Transport transport)
    {
        await using var backend = await TestBackend.Start(transport);
        // The ID matches the namespace, variant and key of the query below, so a body that is read
        // correctly finds a value and returns 200.
        backend.State.Records<object>("lookup").Set("a/b/c", new { found = true });
        var query = """{"namespace":"a","variantKey":"b","key":"c"}"""u8.ToArray();
        // Without its last three bytes, the query ends inside the string of the last field and is
        // no longer valid JSON.
        var truncatedQuery = query[..^3];
        // The first row is the only valid one. The next two declare an encoding that does not
        // match the bytes, and the others are incomplete JSON, lack fields, contain null or are
        // empty.
        foreach (var (body, encoding, expectedStatus) in new[]
        {
            (Compress(query), "gzip", 200),
            (query, "gzip", 400),
            (Compress(query), "br", 400),
            (truncatedQuery, null, 400),
            ("""{"namespace":"a"}"""u8.ToArray(), null, 400),
            ("""{"namespace":null,"variantKey":"b","key":"c"}"""u8.ToArray(), null, 400),
            ([], null, 400),
        })
        {
            // Send accepts only text and sets a JSON content type, so this test posts the bytes
            // directly. They have no content type, and the backend still reads them.
            using var content = new ByteArrayContent(body);
            if (encoding != null)
            {
                content.Headers.ContentEncoding.Add(encoding);
            }

            using var response = await backend.Client.PostAsync(LookupUrl, content, TestContext.Current.CancellationToken);
            Assert.Equal(expectedStatus, (int)response.StatusCode);
        }
    }

    /// <summary>The first request has "*" instead of a path. The second one names no host, which HTTP/1.0 allows.</summary>
    [Theory]
    [InlineData("OPTIONS * HTTP/1.1\r\nHost: 127.0.0.1")]
    [InlineData("GET /session HTTP/1.0")]
    public async Task ARequestWithoutACompleteUrlIsRejected(string requestHead)
    {
        using var state = new BackendState(new BackendSettings { AppIds = [TestBackend.AppId] }, Routes.Create);
        await using var server = await BackendServer.Start(state);
        using var connection = new TcpClient();
        await connection.ConnectAsync(IPAddress.Loopback, server.Address.Port, TestContext.Current.CancellationToken);

        // HttpClient always sends a complete request, so the text is written by hand. The empty
        // line ends the headers.
        var request = Encoding.ASCII.GetBytes($"{requestHead}\r\nConnection: close\r\n\r\n");
        await connection.GetStream().WriteAsync(request, TestContext.Current.CancellationToken);

        using var responseReader = new StreamReader(connection.GetStream());
        // The status line names HTTP/1.1 even if the request used HTTP/1.0.
        Assert.Equal("HTTP/1.1 400 Bad Request", await responseReader.ReadLineAsync(TestContext.Current.CancellationToken));
    }

    private static byte[] Compress(byte[] body)
    {
        using var compressed = new MemoryStream();
        using (var gzip = new GZipStream(compressed, CompressionLevel.Fastest))
        {
            gzip.Write(body);
        }

        // GZipStream writes the end of its data when it is disposed, so the bytes may be read only
        // after the inner block. ToArray still works although the memory stream is closed by then.
        return compressed.ToArray();
    }

    private sealed class TickingClock : TimeProvider
    {
        private long _seconds = 1_772_442_000;

        /// <summary>
        /// Returns the current second and then advances, so the first two calls return 1772442000
        /// and 1772442001.
        /// </summary>
        public override DateTimeOffset GetUtcNow() => DateTimeOffset.FromUnixTimeSeconds(_seconds++);
    }
}
