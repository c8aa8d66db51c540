namespace Vrelworks.Framework.Core.Network.Http;

/// <summary>One request as an adapter works on it.</summary>
public class RequestData
{
    public required HttpMethod Method { get; set; }

    public required string Url { get; set; }

    public byte[]? Body { get; set; }

    public IReadOnlyDictionary<string, string>? Headers { get; set; }

    public HttpResponseHandler? Callback { get; set; }

    /// <summary>A successful answer comes without its text.</summary>
    public bool BinaryResponseOnly { get; set; }

    public bool IgnoreResponseHeaders { get; set; }

    /// <summary>In seconds.</summary>
    public float Timeout { get; set; }
}
