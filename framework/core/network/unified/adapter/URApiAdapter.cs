/*
 * Turns a request object into an HTTP call and hands the answer to the URApiCall made for it. Get,
 * Post and Put differ only in the request type they pass to SendRequest, which checks the request,
 * fills in its URL and then chooses between Send and SendUnlessCached. A failed check ends in the
 * error handler before the public method returns. Responses are cached as raw ResponseData, so a
 * cached one runs through the same checks and deserialization as a new one. The API clients share
 * one instance, and hence one cache, through Shared.
 */
using System.Diagnostics;
using Nexo;
using Vrelworks.Framework.Core.Coroutine;
using Vrelworks.Framework.Core.Network.Http;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Common;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Http;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Request;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Response;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Utils;
using Vrelworks.Framework.Logging;

namespace Vrelworks.Framework.Core.Network.UnifiedRestApi.Adapter;

/// <summary>Sends the requests of all of the studio's API clients. Must be used on the main thread.</summary>
public class URApiAdapter(IURWebRequestHttpAdapter? httpAdapter = null) : IURApiAdapter
{
    private static URApiAdapter? _instance;

    private readonly Logger _logger = Logger.Factory.Create<URApiAdapter>();
    private readonly IURWebRequestHttpAdapter _httpAdapter =
        httpAdapter ?? new URWebRequestHttpAdapter(new CoroutineController(), URCommonConsts.HttpTimeout);
    /// <summary>
    /// Entries have no expiry or size limit: they stay until FlushInMemoryCache replaces the
    /// dictionary. The key holds neither token nor headers, so requests that differ only in these
    /// share an entry.
    /// </summary>
    private Dictionary<CacheKey, ResponseData> _cachedResponse = [];

    /// <summary>
    /// Clients read Shared once, into a field, so after a reset existing clients keep the old
    /// adapter and its cache, while new clients get a fresh one.
    /// </summary>
    static URApiAdapter() => StaticState.OnReset(static () => _instance = null);

    public static URApiAdapter Shared => _instance ??= new URApiAdapter();

    public void Get<TReq, TRes>(
        TReq request,
        URApiHandlers.OnSuccess<TRes>? successResponseHandler,
        URApiHandlers.OnError? errorResponseHandler,
        IURApiLifecycle? lifecycleHandler = null)
        where TReq : URBaseRequest
        where TRes : URBaseResponse, new() =>
        SendRequest(URRequestType.Get, new URApiCall<TRes>(request, successResponseHandler, errorResponseHandler, lifecycleHandler));

    public void Post<TReq, TRes>(
        TReq request,
        URApiHandlers.OnSuccess<TRes>? successResponseHandler,
        URApiHandlers.OnError? errorResponseHandler,
        IURApiLifecycle? lifecycleHandler = null)
        where TReq : URBaseRequest
        where TRes : URBaseResponse, new() =>
        SendRequest(URRequestType.Post, new URApiCall<TRes>(request, successResponseHandler, errorResponseHandler, lifecycleHandler));

    public void Put<TReq, TRes>(
        TReq request,
        URApiHandlers.OnSuccess<TRes>? successResponseHandler,
        URApiHandlers.OnError? errorResponseHandler,
        IURApiLifecycle? lifecycleHandler = null)
        where TReq : URBaseRequest
        where TRes : URBaseResponse, new() =>
        SendRequest(URRequestType.Put, new URApiCall<TRes>(request, successResponseHandler, errorResponseHandler, lifecycleHandler));

    /// <summary>
    /// Deletes all cached responses. Must be called whenever the player changes, because some requests identify the player only by their
    /// token.
    /// </summary>
    public void FlushInMemoryCache()
    {
        // Replaced instead of cleared, because pending responses for the previous player will still be added to the old cache.
        _cachedResponse = [];
    }

    /// <summary>
    /// Calls are compiled only where ADHOC is defined for the calling code; elsewhere their
    /// arguments are not evaluated either.
    /// </summary>
    [Conditional("ADHOC")]
    public void LogInfo(string message, params object?[] parameters) => _logger.Info(message, parameters);

    /// <summary>Returns the reason why a URL is invalid, or null if it is valid.</summary>
    private static string? FindUrlError(string url)
    {
        try
        {
            // This constructor accepts absolute URLs only: "players/5" has no scheme and throws,
            // which yields the error text. Null would throw another type of exception, so
            // SendRequest rules it out first.
            _ = new Uri(url);
            return null;
        }
        catch (UriFormatException e)
        {
            return e.Message;
        }
    }

    private static Dictionary<string, string> CreateHeaders(URBaseRequest request)
    {
        // Copied, because the request can be sent again and must keep its own headers.
        var headers = new Dictionary<string, string>(request.Headers ?? []);
        URApiUtils.SetHeaderParameters(request, headers);
        if (request.Token != null)
        {
            // Add throws if the name is already present, so a request with a token must not also
            // bring its own Authorization header. The same goes for ContentType and a Content-Type
            // header.
            headers.Add("Authorization", request.Token.GetAuthorizationHeaderValue());
        }

        if (request.ContentType != null)
        {
            headers.Add("Content-Type", request.ContentType);
        }

        return headers;
    }

    private void SendRequest<TRes>(URRequestType type, URApiCall<TRes> call)
        where TRes : URBaseResponse, new()
    {
        var request = call.Request;
        if (!request.Validate())
        {
            call.ReportInvalidRequest("Request cannot be validated.");
            return;
        }

        var url = URApiUtils.InjectParametersToUrl(request, request.Url);
        if (url == null)
        {
            call.ReportInvalidRequest("URL variable injection has failed. No need to make a request at this point.");
            return;
        }

        var urlError = FindUrlError(url);
        if (urlError != null)
        {
            call.ReportInvalidRequest("Invalid URL. Cannot make a request: " + urlError);
            return;
        }

        if (request.Options.HasFlag(URRequestOptionsFlags.CacheInMemory))
        {
            SendUnlessCached(type, url, call);
        }
        else
        {
            Send(type, url, call, responseData => call.HandleResponse(responseData));
        }
    }

    private void SendUnlessCached<TRes>(URRequestType type, string url, URApiCall<TRes> call)
        where TRes : URBaseResponse, new()
    {
        var request = call.Request;

        // If the cache is flushed before the response arrives, the response must not be added to the new cache.
        var cache = _cachedResponse;
        // Both the response type and the request type count, so a Post and a Put with the same URL
        // and body have separate entries. The body is the one from before OnSentRequest.
        var key = new CacheKey(typeof(TRes), type, url, request.Body);
        if (cache.TryGetValue(key, out var cachedResponse))
        {
            // Deserialized again for each caller, so callers do not share a response object. No
            // caching callback is passed, because the entry already exists.
            call.HandleResponse(cachedResponse);
            return;
        }

        Send(type, url, call, responseData =>
        {
            // ForcedCache stores a response before it is checked, so neither validation nor
            // IsCacheable can keep it out; only an ErrorType other than None does. The flag has no
            // effect without CacheInMemory, since this method is reached only with that one.
            if (responseData.ErrorType == HttpError.None && request.Options.HasFlag(URRequestOptionsFlags.ForcedCache))
            {
                cache[key] = responseData;
            }

            // Otherwise, only valid responses are cached. The login page of a public network is a successful response as well.
            call.HandleResponse(responseData, () => cache[key] = responseData);
        });
    }

    private void Send<TRes>(URRequestType type, string url, URApiCall<TRes> call, HttpResponseHandler callback)
        where TRes : URBaseResponse, new()
    {
        var request = call.Request;
        var headers = CreateHeaders(request);
        var withHeaders = request.Options.HasFlag(URRequestOptionsFlags.IncludeHeadersInResponse);
        // URL and headers are already fixed here, so a change that the lifecycle handler makes to
        // them on the request is not sent. Body and timeout are read afterwards, so changes to
        // those are.
        call.Lifecycle?.OnSentRequest(request);
        switch (type)
        {
            case URRequestType.Get:
                _httpAdapter.Get(url, callback, onlyBytes: false, withHeaders, headers, request.Timeout);
                break;
            case URRequestType.Post:
                _httpAdapter.Post(url, request.Body, callback, withHeaders, headers, request.Timeout);
                break;
            case URRequestType.Put:
                _httpAdapter.Put(url, request.Body, callback, withHeaders, headers, request.Timeout);
                break;
            default:
                throw new NotImplementedException($"Request type is not implemented yet: {type}");
        }
    }
}
