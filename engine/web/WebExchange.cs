using System.Net;

namespace Nexo;

/// <summary>Sends a request and receives its response on other threads.</summary>
internal sealed class WebExchange(string method, string url, byte[]? body, List<KeyValuePair<string, string>> headers, int maxResponseSize)
{
    private const int ChunkLength = 16 << 10;

    // The client is stored when the request is sent, so that later changes of the shared client do not affect this request.
    private readonly Lazy<HttpClient> _client = SharedHttp.CurrentClient;
    private volatile WebResponse? _responseHead;

    public float UploadProgress { get; private set; }

    public float DownloadProgress { get; private set; }

    public async Task<WebResponse> SendRequest(CancellationToken cancellationToken)
    {
        try
        {
            using var message = CreateMessage();
            using var response = await _client.Value.SendAsync(message, HttpCompletionOption.ResponseHeadersRead, cancellationToken);
            UploadProgress = 1;
            var head = WebResponse.FromResponse(response);
            _responseHead = head;
            var content = await ReceiveContent(response.Content, cancellationToken);
            return content != null ? head with { Bytes = content } : head.WithFailure(WebFailure.ResponseTooLarge);
        }
        catch (Exception e)
        {
            return CreateFailedResponse(GetFailure(e));
        }
    }

    /// <summary>Returns the result of a request that failed, including the status and headers if they were received.</summary>
    public WebResponse CreateFailedResponse(WebFailure failure) => _responseHead?.WithFailure(failure) ?? WebResponse.FromFailure(failure);

    private static WebFailure GetFailure(Exception exception) => exception switch
    {
        OperationCanceledException => WebFailure.Timeout,
        FormatException or NotSupportedException or ArgumentException or InvalidOperationException => WebFailure.InvalidRequest,
        InvalidDataException => WebFailure.InvalidResponse,
        HttpRequestException { HttpRequestError: var error } => error switch
        {
            HttpRequestError.NameResolutionError => WebFailure.CannotResolveHost,
            HttpRequestError.ConnectionError or HttpRequestError.ProxyTunnelError => WebFailure.CannotConnect,
            HttpRequestError.SecureConnectionError => WebFailure.NotSecure,
            HttpRequestError.InvalidResponse or HttpRequestError.ConfigurationLimitExceeded => WebFailure.InvalidResponse,
            _ => WebFailure.ConnectionLost,
        },
        _ => WebFailure.ConnectionLost,
    };

    private HttpRequestMessage CreateMessage()
    {
        var message = new HttpRequestMessage(new HttpMethod(method), new Uri(url, UriKind.Absolute));

        // Servers expect a Content-Length header in POST and PUT requests, even if there is no body.
        if (body != null || method is "POST" or "PUT")
        {
            message.Content = new Upload(body ?? [], progress => UploadProgress = progress);
        }

        foreach (var (name, value) in headers)
        {
            message.AddHeader(name, value);
        }

        return message;
    }

    /// <summary>Receives the content of a response. Returns null if it is too large.</summary>
    private async Task<byte[]?> ReceiveContent(HttpContent content, CancellationToken cancellationToken)
    {
        var expectedLength = content.Headers.ContentLength;
        if (expectedLength > maxResponseSize)
        {
            return null;
        }

        using var received = new MemoryStream();
        using var stream = await content.ReadAsStreamAsync(cancellationToken);
        var chunk = new byte[ChunkLength];
        while (true)
        {
            var chunkLength = await stream.ReadAsync(chunk, cancellationToken);
            if (chunkLength == 0)
            {
                break;
            }

            if (received.Length + chunkLength > maxResponseSize)
            {
                return null;
            }

            received.Write(chunk, 0, chunkLength);

            // If the length is unknown, assumes that one more chunk follows.
            DownloadProgress = received.Length / (float)(expectedLength ?? (received.Length + ChunkLength));
        }

        DownloadProgress = 1;
        return received.ToArray();
    }

    /// <summary>Sends bytes in chunks and reports the progress.</summary>
    private sealed class Upload(byte[] bytes, Action<float> onProgress) : HttpContent
    {
        protected override Task SerializeToStreamAsync(Stream stream, TransportContext? context) =>
            SerializeToStreamAsync(stream, context, CancellationToken.None);

        protected override async Task SerializeToStreamAsync(Stream stream, TransportContext? context, CancellationToken cancellationToken)
        {
            for (var sentLength = 0; sentLength < bytes.Length; sentLength += ChunkLength)
            {
                var chunkLength = Math.Min(ChunkLength, bytes.Length - sentLength);
                await stream.WriteAsync(bytes.AsMemory(sentLength, chunkLength), cancellationToken);
                onProgress(sentLength / (float)bytes.Length);
            }
        }

        protected override bool TryComputeLength(out long length)
        {
            length = bytes.Length;
            return true;
        }
    }
}
