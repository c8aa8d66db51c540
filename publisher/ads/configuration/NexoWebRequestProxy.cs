using Nexo;

namespace Quenza.Ads;

/// <summary>A web request that can be initialised and sent repeatedly.</summary>
public interface INexoWebRequestProxy : IDisposable
{
    bool IsDone { get; }

    /// <summary>The timeout, in whole seconds.</summary>
    int Timeout { get; set; }

    byte[]? UploadHandler { get; set; }

    /// <summary>The response text, or null if there is none.</summary>
    string? DownloadHandler { get; }

    WebResult Result { get; }

    string? Error { get; }

    long ResponseCode { get; }

    void Initialize(string url, string method);

    void SetRequestHeader(string name, string value);

    void SendWebRequest();

    void Abort();

    IReadOnlyDictionary<string, string>? GetResponseHeaders();

    string? GetResponseHeader(string name);
}

public sealed class NexoWebRequestProxy : INexoWebRequestProxy
{
    private readonly List<(string Name, string Value)> _headers = [];
    private string _url = "";
    private string _method = "";
    private WebRequest? _request;

    public bool IsDone => _request?.IsDone == true;

    public int Timeout { get; set; }

    public byte[]? UploadHandler { get; set; }

    public string? DownloadHandler => _request?.Text;

    public WebResult Result => _request?.Result ?? WebResult.ConnectionError;

    public string? Error => _request?.Error;

    public long ResponseCode => _request?.StatusCode ?? 0;

    public void Initialize(string url, string method)
    {
        Dispose();
        _url = url;
        _method = method;
        _headers.Clear();
    }

    public void SetRequestHeader(string name, string value) => _headers.Add((name, value));

    public void SendWebRequest()
    {
        _request = new WebRequest(_method, _url, UploadHandler) { Timeout = Timeout };
        foreach (var (name, value) in _headers)
        {
            _request.SetHeader(name, value);
        }

        _request.Send();
    }

    public void Abort() => _request?.Dispose();

    public IReadOnlyDictionary<string, string>? GetResponseHeaders() => _request?.Headers;

    public string? GetResponseHeader(string name) => _request?.Headers.GetValueOrDefault(name);

    public void Dispose()
    {
        _request?.Dispose();
        _request = null;
    }
}
