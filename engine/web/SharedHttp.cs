namespace Nexo;

/// <summary>The HTTP client of the whole program. All requests are sent through its handler, which hosts and tests can replace.</summary>
public static class SharedHttp
{
    /// <summary>The default maximum size of a response after decompression, in bytes. Prevents servers from filling the memory.</summary>
    public const int MaxResponseSize = 4 << 20;

    /// <summary>The request option that enables checking whether the server's certificate has been revoked.</summary>
    public static readonly HttpRequestOptionsKey<bool> ChecksRevocation = new(nameof(ChecksRevocation));

    private static Lazy<HttpMessageHandler> _network = CreateLazyNetwork(TimeSpan.FromSeconds(10));
    private static HttpMessageHandler? _handler;
    private static volatile Lazy<HttpClient> _client = CreateLazyClient(null);

    static SharedHttp() => StaticState.OnReset(static () =>
    {
        _handler = null;
        _client = CreateLazyClient(null);
    });

    /// <summary>The handler that sends requests over the real network. It is created when it is first needed.</summary>
    public static HttpMessageHandler Network => _network.Value;

    /// <summary>How long to wait for the response to a ping on an idle connection. A change does not affect open connections.</summary>
    public static TimeSpan PingTimeout
    {
        get;
        set
        {
            if (value == field)
            {
                return;
            }

            field = value;
            _network = CreateLazyNetwork(value);
            if (_handler == null)
            {
                _client = CreateLazyClient(null);
            }
        }
    } = TimeSpan.FromSeconds(10);

    /// <summary>
    /// The handler that sends all requests, by default <see cref="Network"/>. A replaced handler is not disposed, and its requests
    /// continue.
    /// </summary>
    public static HttpMessageHandler Handler
    {
        get => _handler ?? Network;
        set
        {
            _handler = value;
            _client = CreateLazyClient(value);
        }
    }

    /// <summary>The HTTP client for callers that need more than <see cref="WebRequest"/>. Can be called from any thread.</summary>
    /// <remarks>
    /// Read this property again for each request and never dispose the client. The client has no timeout, and throws an exception if a
    /// buffered response is larger than <see cref="MaxResponseSize"/>. Callers that read a response as a stream must limit its size.
    /// </remarks>
    public static HttpClient Client => _client.Value;

    /// <summary>The current client. It is created on the thread that first uses it.</summary>
    internal static Lazy<HttpClient> CurrentClient => _client;

    /// <summary>Creates a client with its own timeout that uses the current <see cref="Handler"/>.</summary>
    public static HttpClient CreateClient(TimeSpan timeout) => CreateClient(Handler, timeout);

    private static Lazy<HttpMessageHandler> CreateLazyNetwork(TimeSpan pingTimeout) => new(() => new NetworkHandler(pingTimeout));

    private static Lazy<HttpClient> CreateLazyClient(HttpMessageHandler? handler) =>
        new(() => CreateClient(handler ?? Network, Timeout.InfiniteTimeSpan));

    private static HttpClient CreateClient(HttpMessageHandler handler, TimeSpan timeout) =>
        new(new CharsetHandler(handler), disposeHandler: false)
        {
            MaxResponseContentBufferSize = MaxResponseSize,
            Timeout = timeout,
        };
}
