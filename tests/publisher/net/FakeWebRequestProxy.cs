/*
 * Takes the place of an engine request: the client fills in the URL, headers and handlers and
 * calls Send, and the test then plays the engine through Complete or by setting the state
 * directly. Disposal ends the readable state, but what was sent, such as Url, Headers, SentBody
 * and timeout, stays readable so that tests can check finished attempts.
 */
using Quenza.Core.Net.NexoWebRequestImplementation;

namespace Publisher.Tests.Net;

/// <summary>
/// Simulates one request of the engine, which the test completes. Reading the request's state after its disposal throws an exception.
/// </summary>
public sealed class FakeWebRequestProxy : INexoWebRequestProxy
{
    private bool _isDisposed;

    public string Url { get; private set; } = "";

    public string Method { get; private set; } = "";

    public Dictionary<string, string> Headers { get; } = [];

    public byte[]? SentBody { get; private set; }

    public bool IsSent { get; private set; }

    public bool IsDisposed => _isDisposed;

    public Dictionary<string, string> ResponseHeaders { get; } = [];

    /// <summary>
    /// Only assigning is guarded; the handler can still be read after disposal.
    /// </summary>
    public DownloadBuffer? downloadHandler { get; set => field = RequireNotDisposed(value); }

    public UploadBuffer? uploadHandler { get; set => field = RequireNotDisposed(value); }

    public float uploadProgress => RequireNotDisposed(0f);

    /// <summary>
    /// Only reading is guarded, so setting the value after disposal does not throw.
    /// </summary>
    public float downloadProgress { get => RequireNotDisposed(field); set; }

    public long responseCode { get => RequireNotDisposed(field); set; }

    public string? error { get => RequireNotDisposed(field); set; }

    public NexoWebRequestError requestError { get => RequireNotDisposed(field); set; }

    public bool isDone { get => RequireNotDisposed(field); set; }

    public int timeout { get; set; }

    public bool IsTimedOut { get => RequireNotDisposed(field); set; }

    /// <summary>Ends the request with a response or an error message.</summary>
    public void Complete(int status, string? text = null, string? errorMessage = null)
    {
        // The client must have assigned downloadHandler by now, or the lines below throw. A null
        // text leaves Bytes null, while "" gives an empty array.
        responseCode = status;
        error = errorMessage;
        downloadHandler!.Text = text;
        downloadHandler.Bytes = text == null ? null : System.Text.Encoding.UTF8.GetBytes(text);
        isDone = true;
    }

    public void InitializeNexoWebRequestProxy(string url, string method)
    {
        Url = url;
        Method = method;
    }

    public IReadOnlyDictionary<string, string>? GetResponseHeaders() => RequireNotDisposed(ResponseHeaders);

    public void Send()
    {
        IsSent = true;
        // Captured at this moment, so later changes to the handler's Bytes property do not show;
        // null without an upload handler.
        SentBody = uploadHandler?.Bytes;
    }

    public void SetRequestHeader(string name, string value) => Headers[name] = value;

    public void Dispose() => _isDisposed = true;

    /// <summary>
    /// Returns the value unchanged, so that a property can check and return in one expression.
    /// </summary>
    private T RequireNotDisposed<T>(T value) => _isDisposed ? throw new ObjectDisposedException(nameof(FakeWebRequestProxy)) : value;
}
