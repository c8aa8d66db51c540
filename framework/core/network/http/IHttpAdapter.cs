namespace Vrelworks.Framework.Core.Network.Http;

/// <summary>Handles the response to a request.</summary>
public delegate void HttpResponseHandler(ResponseData response);

/// <summary>Sends HTTP requests. Must be used on the main thread.</summary>
/// <remarks>
/// Each request calls its callback exactly once, on the main thread in a later frame, even if the request fails. The callback can be null
/// if the response is not needed.
/// </remarks>
public interface IHttpAdapter
{
    /// <param name="onlyBytes">Whether to omit the text of a successful response.</param>
    void Get(
        string url,
        HttpResponseHandler? callback,
        bool onlyBytes = false,
        bool includeHttpHeadersInCallback = false,
        IReadOnlyDictionary<string, string>? headers = null,
        float? timeoutOverride = null);

    void Post(
        string url,
        byte[]? payload,
        HttpResponseHandler? callback,
        bool includeHttpHeadersInCallback = false,
        IReadOnlyDictionary<string, string>? headers = null,
        float? timeoutOverride = null);

    void Post(
        string url,
        string? payload,
        HttpResponseHandler? callback,
        bool includeHttpHeadersInCallback = false,
        IReadOnlyDictionary<string, string>? headers = null,
        float? timeoutOverride = null);

    void Put(
        string url,
        byte[]? payload,
        HttpResponseHandler? callback,
        bool includeHttpHeadersInCallback = false,
        IReadOnlyDictionary<string, string>? headers = null,
        float? timeoutOverride = null);

    void Put(
        string url,
        string? payload,
        HttpResponseHandler? callback,
        bool includeHttpHeadersInCallback = false,
        IReadOnlyDictionary<string, string>? headers = null,
        float? timeoutOverride = null);
}
