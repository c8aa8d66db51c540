/*
 * Holds how a web request ended: the failure, its message, and the status, headers and bytes that
 * arrived. FromResponse judges the status and copies the headers but leaves Bytes empty, while
 * FromFailure gives a result with none of these. WithFailure changes the verdict and keeps what
 * was already received. Result is worked out from Failure, and Text from Bytes and Charset.
 */
using System.Net.Http.Headers;
using System.Text;

namespace Nexo;

/// <summary>The result of a completed request.</summary>
internal sealed record WebResponse(WebFailure Failure, string? Error)
{
    public static readonly IReadOnlyDictionary<string, string> NoHeaders = new Dictionary<string, string>();

    /// <summary>
    /// A copy made with a with expression takes this cached text along, so Bytes and Charset must
    /// be in place before Text is first read.
    /// </summary>
    private string? _text;

    public int StatusCode { get; init; }

    public IReadOnlyDictionary<string, string> Headers { get; init; } = NoHeaders;

    public byte[] Bytes { get; init; } = [];

    public string? Charset { get; init; }

    /// <summary>
    /// Timeout, Aborted and InvalidRequest reach the last case, so they too count as connection
    /// errors.
    /// </summary>
    public WebResult Result => Failure switch
    {
        WebFailure.None => WebResult.Success,
        WebFailure.ErrorStatus => WebResult.ProtocolError,
        WebFailure.InvalidResponse or WebFailure.ResponseTooLarge => WebResult.DataProcessingError,
        _ => WebResult.ConnectionError,
    };

    public string Text => _text ??= Decode();

    public static WebResponse FromFailure(WebFailure failure) => new(failure, GetMessage(failure));

    /// <summary>Creates a result from the status and headers of a response, without its content.</summary>
    public static WebResponse FromResponse(HttpResponseMessage response)
    {
        var status = (int)response.StatusCode;
        // Statuses below 400, such as 304, count as success. A 404 over HTTP/1.1 gives the error
        // HTTP/1.1 404 Not Found.
        var isError = status >= 400;
        return new WebResponse(
            isError ? WebFailure.ErrorStatus : WebFailure.None,
            isError ? $"HTTP/{response.Version} {status} {response.ReasonPhrase}" : null)
        {
            StatusCode = status,
            Charset = response.Content.Headers.ContentType?.CharSet,
            Headers = JoinHeaders(response.Headers, response.Content.Headers),
        };
    }

    /// <summary>Returns a copy of this result with a failure that occurred while the response was received.</summary>
    public WebResponse WithFailure(WebFailure failure) => this with { Failure = failure, Error = GetMessage(failure) };

    /// <summary>
    /// ErrorStatus has no case here and would get the last text, so FromResponse builds its message
    /// from the status itself.
    /// </summary>
    private static string GetMessage(WebFailure failure) => failure switch
    {
        WebFailure.Timeout => "Request timeout",
        WebFailure.CannotResolveHost => "Cannot resolve destination host",
        WebFailure.CannotConnect => "Cannot connect to destination host.",
        WebFailure.NotSecure => "An SSL error has occurred and a secure connection to the server cannot be made.",
        WebFailure.ConnectionLost => "The network connection was lost.",
        WebFailure.Aborted => "Request aborted",
        WebFailure.InvalidRequest => "The request cannot be sent because its URL, its method or one of its headers is invalid.",
        WebFailure.ResponseTooLarge => "The response is too large.",
        _ => "The response is invalid.",
    };

    private static Dictionary<string, string> JoinHeaders(params ReadOnlySpan<HttpHeaders> headerGroups)
    {
        var joined = new Dictionary<string, string>(StringComparer.OrdinalIgnoreCase);
        foreach (var headers in headerGroups)
        {
            // The raw values are read without parsing, so a malformed header cannot make this loop
            // fail.
            foreach (var (name, values) in headers.NonValidated)
            {
                // Content headers come second and replace a response header of the same name.
                joined[name] = string.Join(", ", values);
            }
        }

        return joined;
    }

    private string Decode()
    {
        // The charset may arrive in quotes, which are not part of the encoding's name.
        var encoding = Charset == null ? Encoding.UTF8 : Encoding.GetEncoding(Charset.Trim('"'));
        // A byte order mark at the start takes precedence over the encoding and is left out of the
        // text.
        using var reader = new StreamReader(new MemoryStream(Bytes), encoding);
        return reader.ReadToEnd();
    }
}
