namespace Quenza.Core.Net.NexoWebRequestImplementation;

/// <summary>One request of the engine. It is set up, sent, and then asked once a frame; another one can stand in its place.</summary>
public interface INexoWebRequestProxy : IDisposable
{
    /// <summary>Begins a request; everything else comes after it.</summary>
    /// <param name="method">The method's name in upper case.</param>
    void InitializeNexoWebRequestProxy(string url, string method);

    /// <summary>Takes the answer's body.</summary>
    DownloadBuffer? downloadHandler { get; set; }

    /// <summary>The request's body; none when there is nothing to send.</summary>
    UploadBuffer? uploadHandler { get; set; }

    /// <summary>From 0 to 1.</summary>
    float uploadProgress { get; }

    /// <summary>From 0 to 1.</summary>
    float downloadProgress { get; }

    /// <summary>The HTTP status; 0 when there was no answer.</summary>
    long responseCode { get; }

    /// <summary>What went wrong; none after success.</summary>
    string? error { get; }

    NexoWebRequestError requestError { get; }

    bool isDone { get; }

    IReadOnlyDictionary<string, string>? GetResponseHeaders();

    /// <summary>Sends the request and returns at once.</summary>
    void Send();

    void SetRequestHeader(string name, string value);

    /// <summary>Whole seconds; 0 waits without end.</summary>
    int timeout { get; set; }

    /// <summary>Whether the request ended because its time was over.</summary>
    bool IsTimedOut { get; }
}

/// <summary>The body that a request sends.</summary>
public sealed class UploadBuffer(byte[] bytes)
{
    public byte[] Bytes { get; } = bytes;
}

/// <summary>The body that a request has received.</summary>
public sealed class DownloadBuffer
{
    public byte[]? Bytes { get; set; }

    public string? Text { get; set; }
}
