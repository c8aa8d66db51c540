namespace Vrelworks.Framework.Core.Network.Http;

/// <summary>How one request ended.</summary>
public class ResponseData
{
    public string? Body { get; set; }

    public byte[]? RawBody { get; set; }

    public IReadOnlyDictionary<string, string>? Headers { get; set; }

    /// <summary>The HTTP status; 0 when there was no answer.</summary>
    public long StatusCode { get; set; }

    public HttpError ErrorType { get; set; }

    /// <summary>Null after success.</summary>
    public string? ErrorMessage { get; set; }

    public static ResponseData TimeoutResponse() => new()
    {
        Body = nameof(HttpError.Timeout),
        ErrorType = HttpError.Timeout,
        ErrorMessage = nameof(HttpError.Timeout),
    };
}
