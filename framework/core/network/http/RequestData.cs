namespace Vrelworks.Framework.Core.Network.Http;

public class RequestData
{
    public required HttpMethod Method { get; set; }

    public required string Url { get; set; }

    public byte[]? Body { get; set; }

    public IReadOnlyDictionary<string, string>? Headers { get; set; }

    public HttpResponseHandler? Callback { get; set; }

    /// <summary>Whether the body of a successful response is provided only as bytes, not as text.</summary>
    public bool BinaryResponseOnly { get; set; }

    public bool IgnoreResponseHeaders { get; set; }

    /// <summary>The timeout in seconds.</summary>
    public float Timeout { get; set; }
}
