namespace Nexo;

/// <summary>The old, plain way to fetch something: started when created, a GET without a body and a POST with one. It knows no status and no time-out.</summary>
public sealed class WebDownload : IOperation, IDisposable
{
    private readonly WebRequest _request;

    public WebDownload(string url, byte[]? body = null, IReadOnlyDictionary<string, string>? headers = null)
    {
        _request = new WebRequest(body == null ? "GET" : "POST", url, body);
        foreach (var (name, value) in headers ?? WebAnswer.NoHeaders)
        {
            _request.SetHeader(name, value);
        }

        _request.Send();
    }

    public bool IsDone => _request.IsDone;

    public string Text => _request.Text;

    public byte[] Bytes => _request.Bytes;

    public IReadOnlyDictionary<string, string> Headers => _request.Headers;

    /// <summary>Null when all went well.</summary>
    public string? Error => _request.Error;

    public void Dispose() => _request.Dispose();
}
