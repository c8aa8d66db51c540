namespace Nexo;

/// <summary>The one way out of the program: whatever is asked of a server goes through its handler, which hosts and tests replace.</summary>
public static class WebGateway
{
    /// <summary>So many bytes an answer may have once it is unpacked, so that no server can fill the memory. Who expects more says so.</summary>
    public const int MaxResponseSize = 4 << 20;

    /// <summary>Set in the options of a request, it has the network ask whether the server's certificate has been revoked.</summary>
    public static readonly HttpRequestOptionsKey<bool> ChecksRevocation = new(nameof(ChecksRevocation));

    private static Lazy<HttpMessageHandler> _sockets = SocketsWith(TimeSpan.FromSeconds(10));
    private static HttpMessageHandler? _handler;
    private static volatile Lazy<HttpClient> _client = ClientOver(null);

    static WebGateway() => ProcessState.OnReset(static () => (_handler, _client) = (null, ClientOver(null)));

    /// <summary>The network of the machine, made when it is first needed.</summary>
    public static HttpMessageHandler Network => _sockets.Value;

    /// <summary>How long a server may take to answer a ping over a connection that it shares among requests; holds for new connections.</summary>
    public static TimeSpan PingTimeout
    {
        get;
        set
        {
            if (value != field)
            {
                (field, _sockets) = (value, SocketsWith(value));
                if (_handler == null)
                {
                    _client = ClientOver(null);
                }
            }
        }
    } = TimeSpan.FromSeconds(10);

    /// <summary>Sends the requests; from the start <see cref="Network"/>. A replaced handler is not disposed, and what it sends goes on.</summary>
    public static HttpMessageHandler Handler
    {
        get => _handler ?? Network;
        set => (_handler, _client) = (value, ClientOver(value));
    }

    /// <summary>
    /// For callers that need more than <see cref="WebRequest"/>, from any thread. Take it anew for each request and never dispose it.
    /// It has no time-out of its own, and a larger answer than <see cref="MaxResponseSize"/> is an exception.
    /// </summary>
    public static HttpClient Client => _client.Value;

    /// <summary>The client of this moment, which is made on the thread that first needs it.</summary>
    internal static Lazy<HttpClient> CurrentClient => _client;

    /// <summary>A client with settings of its own, which goes on through the door of this moment.</summary>
    public static HttpClient CreateClient(TimeSpan timeout) => CreateClient(Handler, timeout);

    private static Lazy<HttpMessageHandler> SocketsWith(TimeSpan pingTimeout) => new(() => new NetworkHandler(pingTimeout));

    private static Lazy<HttpClient> ClientOver(HttpMessageHandler? handler) =>
        new(() => CreateClient(handler ?? Network, Timeout.InfiniteTimeSpan));

    private static HttpClient CreateClient(HttpMessageHandler handler, TimeSpan timeout) => new(new CharsetHandler(handler), disposeHandler: false)
    {
        MaxResponseContentBufferSize = MaxResponseSize,
        Timeout = timeout,
    };
}
