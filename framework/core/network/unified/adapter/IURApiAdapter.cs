using Vrelworks.Framework.Core.Network.UnifiedRestApi.Common;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Request;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Response;

namespace Vrelworks.Framework.Core.Network.UnifiedRestApi.Adapter;

/// <summary>Sends requests and deserializes their responses.</summary>
/// <remarks>
/// Each request calls one of its two handlers on the main thread: in a later frame, or immediately if the request is invalid or its
/// response is cached.
/// </remarks>
public interface IURApiAdapter
{
    void Get<TReq, TRes>(
        TReq request,
        URApiHandlers.OnSuccess<TRes>? successResponseHandler,
        URApiHandlers.OnError? errorResponseHandler,
        IURApiLifecycle? lifecycleHandler = null)
        where TReq : URBaseRequest
        where TRes : URBaseResponse, new();

    void Post<TReq, TRes>(
        TReq request,
        URApiHandlers.OnSuccess<TRes>? successResponseHandler,
        URApiHandlers.OnError? errorResponseHandler,
        IURApiLifecycle? lifecycleHandler = null)
        where TReq : URBaseRequest
        where TRes : URBaseResponse, new();

    void Put<TReq, TRes>(
        TReq request,
        URApiHandlers.OnSuccess<TRes>? successResponseHandler,
        URApiHandlers.OnError? errorResponseHandler,
        IURApiLifecycle? lifecycleHandler = null)
        where TReq : URBaseRequest
        where TRes : URBaseResponse, new();

    /// <summary>Deletes the cached responses of all clients.</summary>
    void FlushInMemoryCache();
}
