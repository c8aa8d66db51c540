using System.Collections;
using System.Text;
using Vrelworks.Framework.Core.Coroutine;
using Vrelworks.Framework.Services.Compliance;

namespace Vrelworks.Framework.Core.Network.Http;

/// <summary>
/// Sends each request in a coroutine. After the game's online services have been shut down (sunset phase 2), requests fail without being
/// sent.
/// </summary>
public abstract class AbstractHttpAdapter(ICoroutineController coroutineController, float timeoutSeconds) : IHttpAdapter
{
    public virtual void Get(
        string url,
        HttpResponseHandler? callback,
        bool onlyBytes = false,
        bool includeHttpHeadersInCallback = false,
        IReadOnlyDictionary<string, string>? headers = null,
        float? timeoutOverride = null) =>
        StartRequest(HttpMethod.Get, url, body: null, callback, onlyBytes, includeHttpHeadersInCallback, headers, timeoutOverride);

    public virtual void Post(
        string url,
        byte[]? payload,
        HttpResponseHandler? callback,
        bool includeHttpHeadersInCallback = false,
        IReadOnlyDictionary<string, string>? headers = null,
        float? timeoutOverride = null) =>
        StartRequest(HttpMethod.Post, url, payload, callback, onlyBytes: false, includeHttpHeadersInCallback, headers, timeoutOverride);

    public virtual void Post(
        string url,
        string? payload,
        HttpResponseHandler? callback,
        bool includeHttpHeadersInCallback = false,
        IReadOnlyDictionary<string, string>? headers = null,
        float? timeoutOverride = null) =>
        Post(url, ToBytes(payload), callback, includeHttpHeadersInCallback, headers, timeoutOverride);

    public virtual void Put(
        string url,
        byte[]? payload,
        HttpResponseHandler? callback,
        bool includeHttpHeadersInCallback = false,
        IReadOnlyDictionary<string, string>? headers = null,
        float? timeoutOverride = null) =>
        StartRequest(HttpMethod.Put, url, payload, callback, onlyBytes: false, includeHttpHeadersInCallback, headers, timeoutOverride);

    public virtual void Put(
        string url,
        string? payload,
        HttpResponseHandler? callback,
        bool includeHttpHeadersInCallback = false,
        IReadOnlyDictionary<string, string>? headers = null,
        float? timeoutOverride = null) =>
        Put(url, ToBytes(payload), callback, includeHttpHeadersInCallback, headers, timeoutOverride);

    /// <summary>Sends the request, waits for at least one frame, and passes the response to <see cref="ProcessResponse"/>.</summary>
    protected abstract IEnumerator ProcessRequest(RequestData request);

    protected static void ProcessResponse(RequestData request, ResponseData response) => request.Callback?.Invoke(response);

    private static byte[]? ToBytes(string? text) => string.IsNullOrEmpty(text) ? null : Encoding.UTF8.GetBytes(text);

    private static IEnumerator RejectRequest(RequestData request)
    {
        yield return null;
        ProcessResponse(request, new ResponseData { ErrorType = HttpError.Client, ErrorMessage = nameof(HttpError.Sunset) });
    }

    private void StartRequest(
        HttpMethod method,
        string url,
        byte[]? body,
        HttpResponseHandler? callback,
        bool onlyBytes,
        bool withHeaders,
        IReadOnlyDictionary<string, string>? headers,
        float? timeout)
    {
        var request = new RequestData
        {
            Method = method,
            Url = url,
            Body = body,
            Headers = headers,
            Callback = callback,
            BinaryResponseOnly = onlyBytes,
            IgnoreResponseHeaders = !withHeaders,
            Timeout = timeout ?? timeoutSeconds,
        };
        coroutineController.Start(SunsetActivation.IsPhase2 ? RejectRequest(request) : ProcessRequest(request));
    }
}
