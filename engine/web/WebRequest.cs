namespace Nexo;

/// <summary>An HTTP request that is processed on other threads. A coroutine can wait for the request with <c>yield return</c>.</summary>
/// <remarks>Failures are reported as a <see cref="Result"/> and never as an exception.</remarks>
public sealed class WebRequest(string method, string url, byte[]? body = null) : IWaitable, IDisposable
{
    private readonly List<KeyValuePair<string, string>> _headers = [];
    private readonly CancellationTokenSource _cancellation = new();
    private readonly Lock _gate = new();
    private WebExchange? _exchange;
    private WebJournalEntry? _journalEntry;
    private ITimer? _timeoutTimer;
    private volatile WebResponse? _response;

    /// <summary>The time in seconds after which the request fails with "Request timeout", or 0 for no limit.</summary>
    public int Timeout { get; set; }

    /// <summary>The maximum size of the response in bytes. The request fails if the response is larger.</summary>
    public int MaxResponseSize { get; set; } = SharedHttp.MaxResponseSize;

    public bool IsDone => _response != null;

    public WebResult Result => _response?.Result ?? WebResult.InProgress;

    public WebFailure Failure => _response?.Failure ?? WebFailure.None;

    /// <summary>The error message, or null if there is no error. The texts must not change, because some callers compare them.</summary>
    public string? Error => _response?.Error;

    /// <summary>The HTTP status, or 0 if there was no response.</summary>
    public int StatusCode => _response?.StatusCode ?? 0;

    public byte[] Bytes => _response?.Bytes ?? [];

    public string Text => _response?.Text ?? "";

    /// <summary>The headers of the response. The case of their names is ignored.</summary>
    public IReadOnlyDictionary<string, string> Headers => _response?.Headers ?? WebResponse.NoHeaders;

    /// <summary>The uploaded fraction of the request, from 0 to 1.</summary>
    public float UploadProgress => _exchange?.UploadProgress ?? 0;

    /// <summary>The downloaded fraction of the response, from 0 to 1.</summary>
    public float DownloadProgress => _exchange?.DownloadProgress ?? 0;

    /// <summary>Reads the response as a PNG image. Returns null and an error message if this is not possible.</summary>
    public Texture? ReadImage(out string error)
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

    /// <summary>Adds a header. Headers are sent in the order of these calls, but those that describe the content are sent last.</summary>
    public void SetHeader(string name, string value) => _headers.Add(new(name, value));

    public void Send()
    {
        if (_exchange != null)
        {
            throw new InvalidOperationException($"The request to {url} has already been sent.");
        }

        _exchange = new WebExchange(method, url, body, _headers, MaxResponseSize);
        _journalEntry = new WebJournalEntry(method, url, _headers, body);
        WebJournal.Add(_journalEntry);
        if (Timeout > 0)
        {
            var timeout = TimeSpan.FromSeconds(Timeout);
            _timeoutTimer = Clock.Source.CreateTimer(
                _ => OnTimeout(), state: null, timeout, period: System.Threading.Timeout.InfiniteTimeSpan);
        }

        Task.Run(async () => Complete(await _exchange.SendRequest(_cancellation.Token)));
    }

    /// <summary>Cancels the request if it is still running.</summary>
    public void Dispose()
    {
        Complete(WebResponse.FromFailure(WebFailure.Aborted));
        _cancellation.Cancel();
    }

    private void OnTimeout()
    {
        Complete(_exchange!.CreateFailedResponse(WebFailure.Timeout));
        _cancellation.Cancel();
    }

    private void Complete(WebResponse response)
    {
        lock (_gate)
        {
            // The response of a request that was cancelled or has timed out arrives too late.
            if (_response != null)
            {
                return;
            }

            // The journal is updated last, because tests use it to find out whether a request is done.
            _timeoutTimer?.Dispose();
            _response = response;
            _journalEntry?.SetResponse(response);
        }
    }
}
