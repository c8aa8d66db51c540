using System.Net;

namespace Nexo;

/// <summary>Sends a request and receives its response outside the main thread.</summary>
internal sealed class WebExchange(string method, string url, byte[]? body, List<KeyValuePair<string, string>> headers, int largestAnswer)
{
    private const int PieceLength = 16 << 10;

    // The client is stored when the request is created, so that later changes of the gateway do not affect this request.
    private readonly Lazy<HttpClient> _client = WebGateway.CurrentClient;
    private volatile WebAnswer? _head;

    public float UploadProgress { get; private set; }

    public float DownloadProgress { get; private set; }

    public async Task<WebAnswer> Run(CancellationToken end)
    {
        try
        {
            using var message = CreateMessage();
            using var response = await _client.Value.SendAsync(message, HttpCompletionOption.ResponseHeadersRead, end);
            UploadProgress = 1;
            var head = WebAnswer.Of(response);
            _head = head;
            var content = await Receive(response.Content, end);
            return content != null ? head with { Bytes = content } : head.With(WebFailure.AnswerTooLarge);
        }
        catch (Exception e)
        {
            return BreakOff(FailureOf(e));
        }
    }

    /// <summary>Returns the result of a request that failed, including the status and headers if they were received.</summary>
    public WebAnswer BreakOff(WebFailure failure) => _head?.With(failure) ?? WebAnswer.Failed(failure);

    private static WebFailure FailureOf(Exception exception) => exception switch
    {
        OperationCanceledException => WebFailure.Timeout,
        FormatException or NotSupportedException or ArgumentException or InvalidOperationException => WebFailure.InvalidRequest,
        InvalidDataException => WebFailure.InvalidAnswer,
        HttpRequestException { HttpRequestError: var error } => error switch
        {
            HttpRequestError.NameResolutionError => WebFailure.CannotResolveHost,
            HttpRequestError.ConnectionError or HttpRequestError.ProxyTunnelError => WebFailure.CannotConnect,
            HttpRequestError.SecureConnectionError => WebFailure.NotSecure,
            HttpRequestError.InvalidResponse or HttpRequestError.ConfigurationLimitExceeded => WebFailure.InvalidAnswer,
            _ => WebFailure.ConnectionLost,
        },
        _ => WebFailure.ConnectionLost,
    };

    private HttpRequestMessage CreateMessage()
    {
        var message = new HttpRequestMessage(new HttpMethod(method), new Uri(url, UriKind.Absolute));
        if (body != null || method is "POST" or "PUT")
        {
            message.Content = new Upload(body ?? [], sent => UploadProgress = sent);
        }

        foreach (var (name, value) in headers)
        {
            message.AddHeader(name, value);
        }

        return message;
    }

    /// <summary>Receives the content of a response. Returns null if it is too large.</summary>
    private async Task<byte[]?> Receive(HttpContent content, CancellationToken end)
    {
        var expectedLength = content.Headers.ContentLength;
        if (expectedLength > largestAnswer)
        {
            return null;
        }

        using var received = new MemoryStream();
        using var stream = await content.ReadAsStreamAsync(end);
        var chunk = new byte[PieceLength];
        while (true)
        {
            var length = await stream.ReadAsync(chunk, end);
            if (length == 0)
            {
                break;
            }

            if (received.Length + length > largestAnswer)
            {
                return null;
            }

            received.Write(chunk, 0, length);
            DownloadProgress = received.Length / (float)(expectedLength ?? (received.Length + PieceLength));
        }

        DownloadProgress = 1;
        return received.ToArray();
    }

    /// <summary>Sends bytes in chunks and reports the progress.</summary>
    private sealed class Upload(byte[] bytes, Action<float> progress) : HttpContent
    {
        protected override Task SerializeToStreamAsync(Stream stream, TransportContext? context) =>
            SerializeToStreamAsync(stream, context, CancellationToken.None);

        protected override async Task SerializeToStreamAsync(Stream stream, TransportContext? context, CancellationToken cancellationToken)
        {
            for (var sent = 0; sent < bytes.Length; sent += PieceLength)
            {
                var length = Math.Min(PieceLength, bytes.Length - sent);
                await stream.WriteAsync(bytes.AsMemory(sent, length), cancellationToken);
                progress(sent / (float)bytes.Length);
            }
        }

        protected override bool TryComputeLength(out long length)
        {
            length = bytes.Length;
            return true;
        }
    }
}
