namespace Nexo;

/// <summary>
/// One HTTP request. It is set up, sent, and asked once a frame whether it is done; a routine can simply yield it. The work is
/// done on other threads, and a failure is a result, never an exception.
/// </summary>
public sealed class WebRequest(string method, string url, byte[]? body = null) : IOperation, IDisposable
{
    private readonly List<KeyValuePair<string, string>> _headers = [];
    private readonly CancellationTokenSource _end = new();
    private WebExchange? _exchange;
    private WebRecord? _record;
    private ITimer? _limit;
    private volatile WebAnswer? _answer;

    /// <summary>Whole seconds of <see cref="Clock"/> until the request fails with "Request timeout"; 0 waits without end.</summary>
    public int Timeout { get; set; }

    /// <summary>A longer answer is a failure.</summary>
    public int MaxResponseSize { get; set; } = WebGateway.MaxResponseSize;

    public bool IsDone => _answer != null;

    public WebResult Result => _answer?.Result ?? WebResult.InProgress;

    public WebFailure Failure => _answer?.Failure ?? WebFailure.None;

    /// <summary>What went wrong, for logs and for callers that tell failures apart by text; null after success.</summary>
    public string? Error => _answer?.Error;

    /// <summary>The HTTP status; 0 when there was no answer.</summary>
    public int StatusCode => _answer?.StatusCode ?? 0;

    public byte[] Bytes => _answer?.Bytes ?? [];

    public string Text => _answer?.Text ?? "";

    /// <summary>Headers of the answer, found without regard to case.</summary>
    public IReadOnlyDictionary<string, string> Headers => _answer?.Headers ?? WebAnswer.NoHeaders;

    /// <summary>From 0 to 1; grows with every piece that is sent.</summary>
    public float UploadProgress => _exchange?.UploadProgress ?? 0;

    /// <summary>From 0 to 1; grows with every piece that arrives.</summary>
    public float DownloadProgress => _exchange?.DownloadProgress ?? 0;

    /// <summary>The answer as a picture, or none with what went wrong.</summary>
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

    /// <summary>Adds a header; they are sent in the order of these calls.</summary>
    public void SetHeader(string name, string value) => _headers.Add(new(name, value));

    public void Send()
    {
        if (_exchange != null)
        {
            throw new InvalidOperationException($"The request to {url} has been sent already.");
        }

        _exchange = new WebExchange(method, url, body, _headers, MaxResponseSize);
        WebJournal.Add(_record = new WebRecord(method, url, _headers, body));
        if (Timeout > 0)
        {
            _limit = Clock.Source.CreateTimer(_ => BreakOff(), null, TimeSpan.FromSeconds(Timeout), System.Threading.Timeout.InfiniteTimeSpan);
        }

        Task.Run(async () => Finish(await _exchange.Run(_end.Token)));
    }

    /// <summary>Ends a request that still runs.</summary>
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
            if (_answer == null)
            {
                _record?.Finish(answer);
                _limit?.Dispose();
                _answer = answer;
            }
        }
    }
}
