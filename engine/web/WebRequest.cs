namespace Nexo;

/// <summary>An HTTP request that is processed on other threads. A routine can wait for the request with <c>yield return</c>.</summary>
/// <remarks>Failures are reported as a <see cref="Result"/> and never as an exception.</remarks>
public sealed class WebRequest(string method, string url, byte[]? body = null) : IOperation, IDisposable
{
    private readonly List<KeyValuePair<string, string>> _headers = [];
    private readonly CancellationTokenSource _end = new();
    private WebExchange? _exchange;
    private WebRecord? _record;
    private ITimer? _limit;
    private volatile WebAnswer? _answer;

    /// <summary>The time in seconds after which the request fails with "Request timeout", or 0 for no limit.</summary>
    public int Timeout { get; set; }

    /// <summary>The maximum size of the response in bytes. The request fails if the response is larger.</summary>
    public int MaxResponseSize { get; set; } = WebGateway.MaxResponseSize;

    public bool IsDone => _answer != null;

    public WebResult Result => _answer?.Result ?? WebResult.InProgress;

    public WebFailure Failure => _answer?.Failure ?? WebFailure.None;

    /// <summary>The error message, or null if the request succeeded. Some callers compare this text.</summary>
    public string? Error => _answer?.Error;

    /// <summary>The HTTP status, or 0 if there was no response.</summary>
    public int StatusCode => _answer?.StatusCode ?? 0;

    public byte[] Bytes => _answer?.Bytes ?? [];

    public string Text => _answer?.Text ?? "";

    /// <summary>The headers of the response. The case of their names is ignored.</summary>
    public IReadOnlyDictionary<string, string> Headers => _answer?.Headers ?? WebAnswer.NoHeaders;

    /// <summary>The uploaded share of the request, from 0 to 1.</summary>
    public float UploadProgress => _exchange?.UploadProgress ?? 0;

    /// <summary>The downloaded share of the response, from 0 to 1.</summary>
    public float DownloadProgress => _exchange?.DownloadProgress ?? 0;

    /// <summary>Reads the response as a PNG image. Returns null and an error message if this is not possible.</summary>
    public Texture? ReadPicture(out string error)
    {
        error = Error ?? "";
        if (Result != WebResult.Success)
        {
            return null;
        }

        try
        {
            return Texture.FromPng(Bytes);
        }
        catch (InvalidDataException e)
        {
            error = e.Message;
            return null;
        }
    }

    /// <summary>Adds a header. Headers are sent in the order of these calls.</summary>
    public void SetHeader(string name, string value) => _headers.Add(new(name, value));

    public void Send()
    {
        if (_exchange != null)
        {
            throw new InvalidOperationException($"The request to {url} has already been sent.");
        }

        _exchange = new WebExchange(method, url, body, _headers, MaxResponseSize);
        _record = new WebRecord(method, url, _headers, body);
        WebJournal.Add(_record);
        if (Timeout > 0)
        {
            var timeout = TimeSpan.FromSeconds(Timeout);
            _limit = Clock.Source.CreateTimer(_ => BreakOff(), state: null, timeout, period: System.Threading.Timeout.InfiniteTimeSpan);
        }

        Task.Run(async () => Finish(await _exchange.Run(_end.Token)));
    }

    /// <summary>Cancels the request if it is still running.</summary>
    public void Dispose()
    {
        Finish(WebAnswer.Failed(WebFailure.Aborted));
        _end.Cancel();
    }

    private void BreakOff()
    {
        Finish(_exchange!.BreakOff(WebFailure.Timeout));
        _end.Cancel();
    }

    private void Finish(WebAnswer answer)
    {
        lock (_end)
        {
            if (_answer != null)
            {
                return;
            }

            _record?.Finish(answer);
            _limit?.Dispose();
            _answer = answer;
        }
    }
}
