namespace Quenza.Core.Net.NexoWebRequestImplementation;

/// <summary>Wraps an engine web request, so that it can be replaced. It is configured, sent, and then polled once per frame.</summary>
public interface INexoWebRequestProxy : IDisposable
{
    /// <summary>Sets the URL and the method. Must be called before all other members.</summary>
    /// <param name="method">The name of the HTTP method in upper case.</param>
    void InitializeNexoWebRequestProxy(string url, string method);

    /// <summary>The buffer that receives the response body.</summary>
    DownloadBuffer? downloadHandler { get; set; }

    /// <summary>The request body, or null if there is none.</summary>
    UploadBuffer? uploadHandler { get; set; }

    /// <summary>The fraction of the request body that has been sent, from 0 to 1.</summary>
    float uploadProgress { get; }

    /// <summary>The fraction of the response that has been received, from 0 to 1.</summary>
    float downloadProgress { get; }

    /// <summary>The HTTP status, or 0 if no response was received.</summary>
    long responseCode { get; }

    /// <summary>The error message, or null if the request succeeded.</summary>
    string? error { get; }

    NexoWebRequestError requestError { get; }

    bool isDone { get; }

    IReadOnlyDictionary<string, string>? GetResponseHeaders();

    /// <summary>Starts sending the request and returns immediately.</summary>
    void Send();

    void SetRequestHeader(string name, string value);

    /// <summary>The timeout in whole seconds, or 0 for no timeout.</summary>
    int timeout { get; set; }

    /// <summary>Whether the request ended because of its timeout.</summary>
    bool IsTimedOut { get; }
}

/// <summary>The body of a web request.</summary>
public sealed class UploadBuffer(byte[] bytes)
{
    public byte[] Bytes { get; } = bytes;
}

/// <summary>The body of a web response, as bytes and as text.</summary>
public sealed class DownloadBuffer
{
    public byte[]? Bytes { get; set; }

    public string? Text { get; set; }
}
