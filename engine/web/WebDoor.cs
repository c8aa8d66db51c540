using System.Net;

namespace Nexo;

/// <summary>The one way out of the program: whatever is asked of a server goes through its handler, which hosts and tests replace.</summary>
public static class WebDoor
{
    private static volatile HttpClient? _client;

    static WebDoor() => ProcessState.OnReset(static () => Handler = Network.Sockets);

    /// <summary>Sends the requests; from the start the machine's own network. A replaced handler is not disposed, and what it sends goes on.</summary>
    public static HttpMessageHandler Handler
    {
        get => field ??= Network.Sockets;
        set
        {
            field = value;
            _client = null;
        }
    }

    /// <summary>
    /// For callers that need more than <see cref="WebRequest"/>, from any thread. Take it anew for each request and never dispose it.
    /// It has no time-out of its own.
    /// </summary>
    public static HttpClient Client => _client ??= new HttpClient(Handler, disposeHandler: false)
    {
        Timeout = Timeout.InfiniteTimeSpan,
    };

    /// <summary>Made when the first request needs it, and kept with its open connections.</summary>
    private static class Network
    {
        public static readonly SocketsHttpHandler Sockets = new()
        {
            AutomaticDecompression = DecompressionMethods.All,
            PooledConnectionLifetime = TimeSpan.FromMinutes(5),
            UseCookies = false,
        };
    }
}
