namespace Nexo;

/// <summary>Sends a simple request immediately: GET without a body, or POST with a body.</summary>
/// <remarks>The status code is not available, and there is no timeout.</remarks>
public sealed class WebDownload : IWaitable, IDisposable
{
    private readonly WebRequest _request;

    public WebDownload(string url, byte[]? body = null, IReadOnlyDictionary<string, string>? headers = null)
    {
        _request = new WebRequest(body == null ? "GET" : "POST", url, body);
        foreach (var (name, value) in headers ?? WebResponse.NoHeaders)
        {
            _request.SetHeader(name, value);
        }

        _request.Send();
    }

    public bool IsDone => _request.IsDone;

    public string Text => _request.Text;

    public byte[] Bytes => _request.Bytes;

    public IReadOnlyDictionary<string, string> Headers => _request.Headers;

    /// <summary>The error message, or null if the request succeeded.</summary>
    public string? Error => _request.Error;

    public void Dispose() => _request.Dispose();
}
