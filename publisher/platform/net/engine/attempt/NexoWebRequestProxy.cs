/*
 * Adapts the engine's WebRequest to the interface that attempts poll. The URL, method, headers,
 * body and timeout are only stored until Send creates the engine request from them, so they must
 * be set before that. Until then, the polled properties return defaults such as 0, null or false;
 * afterwards they read from the engine request.
 */
using Nexo;

namespace Quenza.Core.Net.NexoWebRequestImplementation;

/// <summary>Sends a request with the engine's <see cref="WebRequest"/>.</summary>
public class NexoWebRequestProxy : INexoWebRequestProxy
{
    /// <summary>
    /// Must equal the engine's message exactly, or IsTimedOut stays false.
    /// </summary>
    private const string TimeoutMessage = "Request timeout";

    /// <summary>
    /// A list keeps the order of the calls and repeated names.
    /// </summary>
    private readonly List<KeyValuePair<string, string>> _headers = [];
    private string _url = "";
    private string _method = "";
    private WebRequest? _request;
    private long _sentTimestamp;

    public bool IsSent { get; private set; }

    public DateTime SendDateTime { get; private set; }

    /// <summary>The buffer that contains the response body when the request is complete.</summary>
    public DownloadBuffer? downloadHandler
    {
        get
        {
            // The body is copied on the first read after completion, and null bytes mark a buffer
            // that is still unfilled. Without an assigned buffer, the result is null.
            if (isDone && field is { Bytes: null } buffer)
            {
                buffer.Bytes = _request!.Bytes;
                buffer.Text = _request.Text;
            }

            return field;
        }
        set;
    }

    public UploadBuffer? uploadHandler { get; set; }

    public float uploadProgress => _request?.UploadProgress ?? 0;

    public float downloadProgress => _request?.DownloadProgress ?? 0;

    public long responseCode => _request?.StatusCode ?? 0;

    public string? error => _request?.Error;

    /// <summary>
    /// The null case covers a request that has not been sent. CannotConnectToHost and
    /// SSLCannotConnect make a failed attempt eligible for a retry, so changing their mapping
    /// changes the retry behavior.
    /// </summary>
    public NexoWebRequestError requestError => _request?.Failure switch
    {
        null or WebFailure.None => NexoWebRequestError.OK,
        WebFailure.InvalidRequest => NexoWebRequestError.MalformattedUrl,
        WebFailure.CannotResolveHost => NexoWebRequestError.CannotResolveHost,
        WebFailure.CannotConnect => NexoWebRequestError.CannotConnectToHost,
        WebFailure.ErrorStatus => NexoWebRequestError.GenericHttpError,
        WebFailure.Timeout => NexoWebRequestError.Timeout,
        WebFailure.NotSecure => NexoWebRequestError.SSLCannotConnect,
        WebFailure.Aborted => NexoWebRequestError.Aborted,
        WebFailure.ConnectionLost => NexoWebRequestError.FailedToReceiveData,
        WebFailure.InvalidResponse or WebFailure.ResponseTooLarge => NexoWebRequestError.DataProcessingError,
        _ => NexoWebRequestError.Unknown,
    };

    public bool isDone => _request?.IsDone == true;

    public int timeout { get; set; }

    /// <summary>
    /// The message alone is not enough: with a timeout of 10 seconds, the same message read after 4
    /// seconds does not count.
    /// </summary>
    public bool IsTimedOut =>
        isDone && timeout > 0 && error == TimeoutMessage && Clock.Source.GetElapsedTime(_sentTimestamp) >= TimeSpan.FromSeconds(timeout);

    public static INexoWebRequestProxy CreateProxy() => new NexoWebRequestProxy();

    public void InitializeNexoWebRequestProxy(string url, string method)
    {
        _url = url;
        _method = method;
    }

    public IReadOnlyDictionary<string, string>? GetResponseHeaders() => _request?.Headers;

    public void SetRequestHeader(string name, string value) => _headers.Add(new(name, value));

    public void Send()
    {
        // A missing upload buffer is passed on as a null body.
        _request = new WebRequest(_method, _url, uploadHandler?.Bytes) { Timeout = timeout };
        foreach (var (name, value) in _headers)
        {
            _request.SetHeader(name, value);
        }

        IsSent = true;
        SendDateTime = Clock.Now;

        // Unlike the date, the timestamp still measures the elapsed time correctly if the system clock is changed.
        _sentTimestamp = Clock.Source.GetTimestamp();
        _request.Send();
    }

    /// <summary>
    /// Does nothing to the engine if the request was never sent.
    /// </summary>
    public void Dispose()
    {
        _request?.Dispose();
        GC.SuppressFinalize(this);
    }
}
