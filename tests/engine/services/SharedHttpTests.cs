/*
 * Exercises the HTTP layer without a network: a test installs a FakeServer as SharedHttp.Handler
 * and then sends WebRequests or uses the shared clients. The handler must be in place before the
 * request is sent. Responses arrive on other threads, so tests either advance the game time of the
 * host or spin until a field changes. The journal tests read back what was recorded, and the ping
 * test needs only the simulated connection.
 */
using System.IO.Compression;
using System.Net;
using System.Net.Http.Json;
using System.Security.Cryptography;
using System.Text;
using Xunit;

namespace Nexo.Tests.Services;

public sealed class SharedHttpTests : IDisposable
{
    /// <summary>
    /// xUnit creates a new instance of the class for each test case, so every case has its own
    /// host.
    /// </summary>
    private readonly HeadlessHost _host = new();

    public void Dispose() => _host.Dispose();

    [Fact]
    public void ARequestToASilentServerTimesOutInGameTime()
    {
        SharedHttp.Handler = new FakeServer(static async cancellationToken =>
        {
            // Only the cancellation token can end this delay, so the request finishes just when
            // its timeout cancels it.
            await Task.Delay(Timeout.Infinite, cancellationToken);
            return new HttpResponseMessage();
        });
        using var request = new WebRequest("GET", "https://farm.example/") { Timeout = 30 };
        request.Send();

        // 29 is still below the timeout of 30; the 2 that follow make 31 and exceed it.
        _host.Run(29);
        Assert.False(request.IsDone);

        _host.Run(2);
        Assert.True(request.IsDone);
        Assert.Equal("Request timeout", request.Error);
    }

    [Fact]
    public void TheJournalRecordsRequestsWithoutSecrets()
    {
        SharedHttp.Handler = new FakeServer(static _ => Task.FromResult(new HttpResponseMessage(HttpStatusCode.Forbidden)
        {
            Headers = { { "Set-Cookie", "s3cret" } },
            Content = new StringContent("""{"token":"s3cret","code":5}"""),
        }));
        // This is 15 bytes long and no JSON. The journal therefore shows only the length, as its
        // content cannot be masked by key.
        var body = Encoding.UTF8.GetBytes("password=s3cret");
        using var request = new WebRequest("POST", "https://farm.example/login?token=s3cret&a=1", body);
        request.SetHeader("Authorization", "token s3cret");
        request.Send();

        var entry = Assert.Single(WebJournal.Read());
        // The entry exists as soon as the request is sent, but its status is filled in later. If
        // that never happens, the wait ends after 20 seconds and the check for 403 fails.
        SpinWait.SpinUntil(() => entry.StatusCode > 0, TimeSpan.FromSeconds(20));
        Assert.Equal("POST", entry.Method);
        Assert.Equal("https://farm.example/login?token=[Redacted]&a=1", entry.Address);
        Assert.Equal(403, entry.StatusCode);
        Assert.Equal("Authorization: [Redacted]\n(15 bytes)", entry.Request);
        Assert.Contains("""{"token":"[Redacted]","code":5}""", entry.Response, StringComparison.Ordinal);
        Assert.DoesNotContain("s3cret", entry.Response, StringComparison.Ordinal);
    }

    /// <param name="charset">The name in the header of the response.</param>
    /// <param name="actualEncoding">The encoding of its content.</param>
    [Theory]
    [InlineData("utf8", "utf-8")]
    [InlineData("\"UTF8\"", "utf-8")]
    [InlineData("\"\"", "utf-8")]
    [InlineData("utf-7", "utf-8")]
    [InlineData("moo", "utf-8")]
    [InlineData("iso-8859-1", "latin1")]
    [InlineData("windows-1252", "latin1")]
    public async Task AResponseWithAnUnusualCharsetNameCanBeRead(string charset, string actualEncoding)
    {
        SharedHttp.Handler = new FakeServer(_ =>
        {
            // In Latin-1 "ü" is one byte, in UTF-8 it is two, so decoding with the wrong encoding
            // changes the text.
            var content = new ByteArrayContent(Encoding.GetEncoding(actualEncoding).GetBytes("\"grün\""));
            content.Headers.Add("Content-Type", $"text/plain; charset={charset}");
            return Task.FromResult(new HttpResponseMessage { Content = content });
        });
        var url = new Uri("https://farm.example/");
        using var request = new WebRequest("GET", url.AbsoluteUri);
        request.Send();
        using var client = SharedHttp.CreateClient(TimeSpan.FromSeconds(20));

        Assert.Equal("\"grün\"", await SharedHttp.Client.GetStringAsync(url, TestContext.Current.CancellationToken));
        // The quotes belong to the content, which is thus a JSON string. Reading it as JSON
        // removes them; reading it as text keeps them.
        Assert.Equal("grün", await client.GetFromJsonAsync<string>(url, TestContext.Current.CancellationToken));
        Assert.True(SpinWait.SpinUntil(() => request.IsDone, TimeSpan.FromSeconds(20)));
        Assert.Equal("\"grün\"", request.Text);
    }

    /// <summary>The journal contains only the beginning of a long body.</summary>
    [Theory]
    [InlineData(10)]
    [InlineData(100_000)]
    public void TheJournalDecompressesRequestBodies(int byteCount)
    {
        SharedHttp.Handler = new FakeServer(static _ => Task.FromResult(new HttpResponseMessage()));
        // Random digits compress badly, so the long case stays long even when compressed: 100,000
        // bytes give 200,000 hexadecimal characters.
        var randomText = Convert.ToHexString(RandomNumberGenerator.GetBytes(byteCount));
        using var compressed = new MemoryStream();
        // The stream must be closed before the bytes are taken, because GZipStream writes its last
        // block only then.
        using (var gzip = new GZipStream(compressed, CompressionLevel.Fastest, leaveOpen: true))
        {
            gzip.Write(Encoding.UTF8.GetBytes($$"""{"token":"s3cret","eggs":"{{randomText}}"}"""));
        }

        using var request = new WebRequest("POST", "https://farm.example/", compressed.ToArray());
        request.Send();

        var entry = Assert.Single(WebJournal.Read());
        // Comparing only the start suits both lengths, since a long body is cut in the journal.
        Assert.StartsWith("""{"token":"[Redacted]","eggs":""", entry.Request, StringComparison.Ordinal);
    }

    [Theory]
    [InlineData(NetworkKind.LocalNetwork, false, true)]
    [InlineData(NetworkKind.LocalNetwork, true, false)]
    [InlineData(NetworkKind.None, false, false)]
    public void APingAgreesWithTheSimulatedNetwork(NetworkKind network, bool isForcedOffline, bool isOnline)
    {
        Reachability.SimulatedConnection = network;
        Reachability.IsForcedOffline = isForcedOffline;

        // The address is from a range reserved for documentation, and the result is read at once.
        // It can only come from the simulated state, in which being forced offline outweighs a
        // connection.
        Assert.Equal(isOnline, new PingRequest("192.0.2.1").IsDone);
        Assert.Equal(isOnline, Reachability.IsOnline);
    }

    /// <summary>Responds to every request with the result of a function.</summary>
    private sealed class FakeServer(Func<CancellationToken, Task<HttpResponseMessage>> respond) : HttpMessageHandler
    {
        /// <summary>
        /// Passing on the token lets a response that never comes be cancelled. The request itself
        /// has no influence on the answer.
        /// </summary>
        protected override Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellationToken) =>
            respond(cancellationToken);
    }
}
