namespace Vrelworks.Framework.Core.Network.Http;

/// <summary>The result of one HTTP request.</summary>
public class ResponseData
{
    public string? Body { get; set; }

    public byte[]? RawBody { get; set; }

    public IReadOnlyDictionary<string, string>? Headers { get; set; }

    /// <summary>The HTTP status code, or 0 if there was no response or its code is unknown.</summary>
    public long StatusCode { get; set; }

    public HttpError ErrorType { get; set; }

    /// <summary>The error message, or null if the request succeeded.</summary>
    public string? ErrorMessage { get; set; }

    public static ResponseData TimeoutResponse() => new()
    {
        Body = nameof(HttpError.Timeout),
        ErrorType = HttpError.Timeout,
        ErrorMessage = nameof(HttpError.Timeout),
    };
}
