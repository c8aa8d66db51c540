namespace Vrelworks.Framework.Core.Network.Http;

/// <summary>Takes the answer to one request.</summary>
public delegate void HttpResponseHandler(ResponseData response);

/// <summary>
/// Sends requests from the main thread. Each ends in exactly one call of its handler, on the main thread in a later frame; a failure is an
/// answer too. A missing handler drops the answer.
/// </summary>
public interface IHttpAdapter
{
    /// <param name="onlyBytes">Leaves the text of a successful answer empty.</param>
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
