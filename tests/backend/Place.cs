/*
 * Runs a backend world for a test and gives it an HTTP client that reaches it in one of three
 * ways. Open builds the world with fixed settings, starts a server unless the door is embedded,
 * and picks the handler and HTTP version. Ask then sends requests through that client, and
 * disposal releases client, server and world.
 */
using System.Text;
using Backend.Host;
using Xunit;

namespace Backend.Tests;

/// <summary>The ways to ask the world; all must be answered alike.</summary>
public enum Door
{
    /// <summary>
    /// Requests go straight to the handler of the world, with no server started.
    /// </summary>
    Embedded,
    /// <summary>
    /// HTTP/1.1 to the server's main address.
    /// </summary>
    Connection,
    /// <summary>
    /// HTTP/2 to the server's separate address.
    /// </summary>
    SecondConnection,
}

/// <summary>A world and a client at one of its doors.</summary>
internal sealed class Place : IAsyncDisposable
{
    public const string App = "5120347";

    /// <summary>
    /// Null behind the embedded door.
    /// </summary>
    private readonly BackendServer? _server;

    private Place(BackendState world, HastyClock clock, BackendServer? server, HttpMessageHandler handler, Version version)
    {
        (World, Clock, _server) = (world, clock, server);
        // The exact policy forbids a fallback to another version, so a door cannot silently test
        // the wrong protocol.
        Client = new HttpClient(handler) { DefaultRequestVersion = version, DefaultVersionPolicy = HttpVersionPolicy.RequestVersionExact };
        Client.DefaultRequestHeaders.Add("app-id", App);
    }

    public BackendState World { get; }

    public HastyClock Clock { get; }

    public HttpClient Client { get; }

    public static async Task<Place> Open(Door door, string? file = null, Func<BackendState, Route[]>? routes = null, bool hasControls = true)
    {
        var clock = new HastyClock();
        var world = new BackendState(new BackendSettings
        {
            File = file,
            Clock = clock,
            Random = new Random(1),
            AppIds = [App],
            Secret = static name => $"the {name}",
            HasControls = hasControls,
        }, routes ?? Routes.Create);
        if (door == Door.Embedded)
        {
            return new Place(world, clock, null, world.CreateHandler(), new Version(1, 1));
        }

        var server = await BackendServer.Start(world);
        var (address, version) = door == Door.Connection ? (server.Address, new Version(1, 1)) : (server.Http2Address, new Version(2, 0));
        return new Place(world, clock, server, new RemoteBackendHandler(address, new SocketsHttpHandler()), version);
    }

    public async Task<(int Status, string Body, HttpResponseMessage Response)> Ask(string method, string address, string? body = null, string? authorization = null)
    {
        // The client's default version does not apply to messages passed to SendAsync, so it is
        // copied here.
        using var request = new HttpRequestMessage(new HttpMethod(method), address) { Version = Client.DefaultRequestVersion, VersionPolicy = Client.DefaultVersionPolicy };
        request.Content = body == null ? null : new StringContent(body, Encoding.UTF8, "application/json");
        if (authorization != null)
        {
            // Skipping validation lets a test send values that are not well-formed headers.
            request.Headers.TryAddWithoutValidation("Authorization", authorization);
        }

        var response = await Client.SendAsync(request, TestContext.Current.CancellationToken);
        return ((int)response.StatusCode, await response.Content.ReadAsStringAsync(TestContext.Current.CancellationToken), response);
    }

    public async ValueTask DisposeAsync()
    {
        // The server uses the world, so the world goes last.
        Client.Dispose();
        if (_server != null)
        {
            await _server.DisposeAsync();
        }

        World.Dispose();
    }
}
