/*
 * Checks how ServerRoutingHandler uses a JSON table to choose between the embedded backend, the
 * original server and a local one. The first test puts a RecordingHandler in the place of the
 * network, so the request that reaches it, or the lack of one, reveals the choice. The offline
 * test installs the handler, starts a headless host and sends WebRequests instead. Every test
 * instance has its own temporary folder, which Dispose deletes.
 */
using Nexo;
using Xunit;

namespace Orchado.Tests;

public sealed class ServerRoutingHandlerTests : IDisposable
{
    /// <summary>
    /// Expected when no request reached the RecordingHandler, whose LastRequest is then null. It
    /// cannot be confused with a recorded request, because those begin with a URL.
    /// </summary>
    private const string EmbeddedBackend = "not sent to the network";

    /// <summary>
    /// Sends requests for one URL to their original server, those for another URL to a local server, and all others to the embedded
    /// backend.
    /// </summary>
    private const string RoutingTable =
        """{"*":"embedded","quenza.example/session":"unchanged","lookup.vrelworks.example":"http://127.0.0.1:4799"}""";

    private readonly string _folder = Directory.CreateTempSubdirectory("orchado-").FullName;

    public void Dispose() => Directory.Delete(_folder, recursive: true);

    /// <param name="replacementServer">The server that replaces the backend inside the program, or null.</param>
    /// <param name="expected">The request that is sent to the network, with its Host header if it differs from the URL.</param>
    [Theory]
    [InlineData("https://api.quenza.example/", null, EmbeddedBackend)]
    [InlineData("https://api.quenza.example/session", null, "https://api.quenza.example/session")]
    [InlineData("https://api.quenza.example/sessions", null, EmbeddedBackend)]
    [InlineData("https://lookup.vrelworks.example/get?a=1", null, "http://127.0.0.1:4799/get?a=1 lookup.vrelworks.example")]
    [InlineData("https://api.quenza.example/", "http://127.0.0.1:4700", "http://127.0.0.1:4700/ api.quenza.example")]
    public async Task RequestsAreRoutedByTheTable(string url, string? replacementServer, string expected)
    {
        using var network = new RecordingHandler();
        using var handler = new ServerRoutingHandler(RoutingTable, replacementServer, _folder, () => network);
        using var client = new HttpClient(handler);

        using var response = await client.GetAsync(new Uri(url), TestContext.Current.CancellationToken);

        Assert.Equal(expected, network.LastRequest ?? EmbeddedBackend);
        // The recorder answers with the request as it was rewritten, so the handler has to put the
        // caller's URL back into the response.
        Assert.Equal(new Uri(url), response.RequestMessage!.RequestUri);
    }

    /// <summary>The table has no row for the last URL.</summary>
    [Theory]
    [InlineData("https://quenza.example/session", true)]
    [InlineData("https://quenza.example/", false)]
    [InlineData("https://lookup.vrelworks.example/", false)]
    public void OnlyUnchangedRoutesUseTheRealNetwork(string url, bool usesRealNetwork)
    {
        // The URL that ends in "/session" matches both rows, and the more specific one must win
        // although it comes second.
        const string Table = """{"quenza.example":"embedded","quenza.example/session":"unchanged"}""";
        using var handler = new ServerRoutingHandler(Table, replacementServer: null, _folder, static () => null!);
        Assert.Equal(usesRealNetwork, handler.UsesRealNetwork(new Uri(url)));
    }

    [Fact]
    public void DisconnectingTakesTheProgramOffline()
    {
        using var host = new HeadlessHost();
        using var handler = ServerRoutingHandler.Install(_folder);
        var success = (Status: 200, Error: (string?)null);
        Assert.True(Reachability.IsOnline);
        Assert.Equal(success, SendRequest());

        Reachability.IsForcedOffline = true;
        Assert.False(Reachability.IsOnline);
        Assert.Equal((0, "Cannot resolve destination host"), SendRequest());

        Reachability.IsForcedOffline = false;
        Assert.Equal(success, SendRequest());
    }

    [Fact]
    public void AnErrorNamesTheInvalidServer()
    {
        // Uri accepts this text as an absolute URL whose scheme is "localhost", so checking only
        // for an absolute URL would not reject it.
        const string UrlWithoutScheme = "localhost:80";
        var error = Assert.Throws<UserFacingException>(() => new ServerRoutingHandler("{}", UrlWithoutScheme, "", static () => null!));
        Assert.Contains($"'{UrlWithoutScheme}'", error.Message, StringComparison.Ordinal);
    }

    private static (int Status, string? Error) SendRequest()
    {
        using var request = new WebRequest("GET", "https://api.quenza.example/");
        request.Send();
        // Send does not wait for the response, so this polls until the request is done. A request
        // that never ends fails the test after 20 seconds.
        Assert.True(SpinWait.SpinUntil(() => request.IsDone, TimeSpan.FromSeconds(20)));
        return (request.StatusCode, request.Error);
    }

    /// <summary>Records the last request that was sent to the network.</summary>
    private sealed class RecordingHandler : HttpMessageHandler
    {
        public string? LastRequest { get; private set; }

        protected override Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellationToken)
        {
            // Without a Host header, the text would end with a space, which TrimEnd removes.
            LastRequest = $"{request.RequestUri} {request.Headers.Host}".TrimEnd();
            return Task.FromResult(new HttpResponseMessage(System.Net.HttpStatusCode.OK) { RequestMessage = request });
        }
    }
}
