using Vrelworks.Framework.Core.Network.UnifiedRestApi.Common;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Request;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Response;

namespace Vrelworks.Framework.Core.Network.UnifiedRestApi.Adapter;

/// <summary>
/// Sends requests and reads their answers. Each call ends in one of its two handlers, on the main thread: in a later frame, or at once when
/// the request is wrong or its answer is remembered.
/// </summary>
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

    /// <summary>Forgets the remembered answers of all clients.</summary>
    void FlushInMemoryCache();
}
