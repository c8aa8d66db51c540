using System.Net;

namespace Nexo;

/// <summary>Sends a request and takes its answer, away from the main thread.</summary>
internal sealed class WebExchange(string method, string url, byte[]? body, List<KeyValuePair<string, string>> headers, int largestAnswer)
{
    private const int PieceLength = 16 << 10;

    // Whatever takes the door's place before another thread comes to it, a request goes where it was sent.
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
            var head = _head = WebAnswer.Of(response);
            var content = await Receive(response.Content, end);
            return content != null ? head with { Bytes = content } : head.With(WebFailure.AnswerTooLarge);
        }
        catch (Exception e)
        {
            return BreakOff(FailureOf(e));
        }
    }

    /// <summary>What is known when the answer ends too early.</summary>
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

    private async Task<byte[]?> Receive(HttpContent content, CancellationToken end)
    {
        var expected = content.Headers.ContentLength;
        if (expected > largestAnswer)
        {
            return null;
        }

        using var received = new MemoryStream();
        using var stream = await content.ReadAsStreamAsync(end);
        var piece = new byte[PieceLength];
        while (await stream.ReadAsync(piece, end) is var length and > 0)
        {
            if (received.Length + length > largestAnswer)
            {
                return null;
            }

            received.Write(piece, 0, length);
            DownloadProgress = received.Length / (float)(expected ?? (received.Length + PieceLength));
        }

        DownloadProgress = 1;
        return received.ToArray();
    }

    /// <summary>Sends bytes piece by piece and tells how far it is.</summary>
    private sealed class Upload(byte[] bytes, Action<float> progress) : HttpContent
    {
        protected override Task SerializeToStreamAsync(Stream stream, TransportContext? context) =>
            SerializeToStreamAsync(stream, context, CancellationToken.None);

        protected override async Task SerializeToStreamAsync(Stream stream, TransportContext? context, CancellationToken cancellationToken)
        {
            for (var sent = 0; sent < bytes.Length; sent += PieceLength)
            {
                await stream.WriteAsync(bytes.AsMemory(sent, Math.Min(PieceLength, bytes.Length - sent)), cancellationToken);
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
