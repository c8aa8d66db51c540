using System.Text;
using System.Text.Json.Nodes;
using Backend.Host;
using Xunit;

namespace Backend.Tests;

/// <summary>How a test sends requests to the backend. The responses must be the same for every transport.</summary>
public enum Transport
{
    /// <summary>Without a network connection, as in the game.</summary>
    Embedded,

    /// <summary>Over a network connection with HTTP/1.1.</summary>
    Http1,

    /// <summary>Over a network connection with HTTP/2.</summary>
    Http2,
}

/// <summary>The response of the backend to a request.</summary>
internal sealed record TestResponse(int Status, string Body, HttpResponseMessage Message)
{
    /// <summary>The body as JSON.</summary>
    public JsonNode Json => JsonNode.Parse(Body)!;

    /// <summary>The error category that the publisher's gateway sends in a header, or null if there is no such header.</summary>
    public string? ErrorCategory => Message.Headers.TryGetValues("ERROR-CATEGORY", out var values) ? values.Single() : null;
}

/// <summary>A backend with a client that sends requests to it.</summary>
internal sealed class TestBackend : IAsyncDisposable
{
    public const string AppId = "5120347";
    private const int NetworkId = 47;

    private readonly BackendServer? _server;

    private TestBackend(BackendState state, NoDelayClock clock, BackendServer? server, HttpMessageHandler handler, Version version)
    {
        State = state;
        Clock = clock;
        _server = server;
        Client = new HttpClient(handler) { DefaultRequestVersion = version, DefaultVersionPolicy = HttpVersionPolicy.RequestVersionExact };
        Client.DefaultRequestHeaders.Add("app-id", AppId);
    }

    public BackendState State { get; }

    public NoDelayClock Clock { get; }

    public HttpClient Client { get; }

    /// <summary>Starts a backend.</summary>
    /// <param name="transport">How the test sends its requests.</param>
    /// <param name="databaseFile">The path of the database, or null to store everything in memory.</param>
    /// <param name="createRoutes">Creates the services, or null for all services of the backend.</param>
    /// <param name="hasControls">Whether the backend has the controls for developers.</param>
    public static async Task<TestBackend> Start(
        Transport transport, string? databaseFile = null, Func<BackendState, Route[]>? createRoutes = null, bool hasControls = true)
    {
        var clock = new NoDelayClock();
        var settings = new BackendSettings
        {
            File = databaseFile,
            Clock = clock,
            Random = new Random(1),
            AppIds = [AppId],
            GetSecret = static name => $"the {name}",
            HasDeveloperAccess = hasControls,
        };
        var state = new BackendState(settings, createRoutes ?? Routes.Create);
        var http1 = new Version(1, 1);
        var http2 = new Version(2, 0);
        if (transport == Transport.Embedded)
        {
            return new TestBackend(state, clock, server: null, state.CreateHandler(), http1);
        }

        var server = await BackendServer.Start(state);
        return transport == Transport.Http2
            ? new TestBackend(state, clock, server, CreateNetworkHandler(server.Http2Address), http2)
            : new TestBackend(state, clock, server, CreateNetworkHandler(server.Address), http1);

        static HttpMessageHandler CreateNetworkHandler(Uri address) => new RemoteBackendHandler(address, new SocketsHttpHandler());
    }

    /// <summary>Signs a player in for one hour and returns their session token.</summary>
    public string SignIn(long player) => State.Sessions.SignIn(player, NetworkId, TimeSpan.FromHours(1));

    /// <summary>Sends a request and returns its response.</summary>
    /// <param name="method">The HTTP method.</param>
    /// <param name="url">The URL.</param>
    /// <param name="body">The JSON text to send, or null for an empty request.</param>
    /// <param name="authorization">The value of the Authorization header, or null to send the request without it.</param>
    public async Task<TestResponse> Send(string method, string url, string? body = null, string? authorization = null)
    {
        using var request = new HttpRequestMessage(new HttpMethod(method), url)
        {
            Version = Client.DefaultRequestVersion,
            VersionPolicy = Client.DefaultVersionPolicy,
            Content = body == null ? null : new StringContent(body, Encoding.UTF8, "application/json"),
        };
        if (authorization != null)
        {
            request.Headers.TryAddWithoutValidation("Authorization", authorization);
        }

        var message = await Client.SendAsync(request, TestContext.Current.CancellationToken);
        var responseBody = await message.Content.ReadAsStringAsync(TestContext.Current.CancellationToken);
        return new TestResponse((int)message.StatusCode, responseBody, message);
    }

    public async ValueTask DisposeAsync()
    {
        Client.Dispose();
        if (_server != null)
        {
            await _server.DisposeAsync();
        }

        State.Dispose();
    }
}
