/*
 * Puts a task in front of each callback method: every request method here passes ToTask a lambda
 * that calls its counterpart without Async, using the two callbacks that ToTask supplies. ToTask
 * completes the task with the response, or fails it with a URApiException that wraps the
 * URApiError. If a callback is called at once, as for a cached response or an invalid request, the
 * returned task is already complete.
 */
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Adapter;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Common;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Error;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Jwt;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Objects;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Request;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Response;

namespace Vrelworks.Framework.Core.Network.UnifiedRestApi.Internal;

/// <content>Requests that return a task, which completes on the main thread. Errors are always reported through the task.</content>
public abstract partial class URApiInternalAbstract
{
    protected Task<TRes> GetAsync<TReq, TRes>(TReq request, IURApiLifecycle? lifecycleHandler = null)
        where TReq : URBaseRequest
        where TRes : URBaseResponse, new() =>
        ToTask<TRes>((onSuccess, onFail) => Get(request, onSuccess, onFail, lifecycleHandler));

    /// <summary>
    /// The type arguments of Get are spelled out because none of its parameters mentions TReq, so
    /// it cannot be inferred.
    /// </summary>
    protected Task<TRes> GetAsync<TReq, TRes>(
        URRequestOptionsFlags options = URRequestOptionsFlags.None,
        JwtTokenAbstract? token = null,
        float? timeout = null,
        IURApiLifecycle? lifecycleHandler = null)
        where TReq : URBaseRequest, new()
        where TRes : URBaseResponse, new() =>
        ToTask<TRes>((onSuccess, onFail) => Get<TReq, TRes>(onSuccess, onFail, options, token, timeout, lifecycleHandler));

    protected Task<TRes> PostAsync<TReq, TRes>(TReq request, IURApiLifecycle? lifecycleHandler = null)
        where TReq : URBaseRequest
        where TRes : URBaseResponse, new() =>
        ToTask<TRes>((onSuccess, onFail) => Post(request, onSuccess, onFail, lifecycleHandler));

    protected Task<TRes> PostAsync<TReq, TRes>(
        byte[] data,
        URRequestOptionsFlags options = URRequestOptionsFlags.None,
        JwtTokenAbstract? token = null,
        float? timeout = null,
        IURApiLifecycle? lifecycleHandler = null)
        where TReq : URBaseRequest, new()
        where TRes : URBaseResponse, new() =>
        ToTask<TRes>((onSuccess, onFail) => Post<TReq, TRes>(data, onSuccess, onFail, options, token, timeout, lifecycleHandler));

    /// <summary>
    /// Invalid data gives a task that has already failed, because ValidateBaseObject calls onFail
    /// before Post returns.
    /// </summary>
    protected Task<TRes> PostAsync<TReq, TRes, TData>(
        TData data,
        URRequestOptionsFlags options = URRequestOptionsFlags.None,
        JwtTokenAbstract? token = null,
        float? timeout = null,
        IURApiLifecycle? lifecycleHandler = null)
        where TReq : URBaseRequest, new()
        where TRes : URBaseResponse, new()
        where TData : URBaseObject =>
        ToTask<TRes>((onSuccess, onFail) => Post<TReq, TRes, TData>(data, onSuccess, onFail, options, token, timeout, lifecycleHandler));

    protected Task<TRes> PutAsync<TReq, TRes>(TReq request, IURApiLifecycle? lifecycleHandler = null)
        where TReq : URBaseRequest
        where TRes : URBaseResponse, new() =>
        ToTask<TRes>((onSuccess, onFail) => Put(request, onSuccess, onFail, lifecycleHandler));

    protected Task<TRes> PutAsync<TReq, TRes>(
        byte[] data,
        URRequestOptionsFlags options = URRequestOptionsFlags.None,
        JwtTokenAbstract? token = null,
        float? timeout = null,
        IURApiLifecycle? lifecycleHandler = null)
        where TReq : URBaseRequest, new()
        where TRes : URBaseResponse, new() =>
        ToTask<TRes>((onSuccess, onFail) => Put<TReq, TRes>(data, onSuccess, onFail, options, token, timeout, lifecycleHandler));

    /// <summary>
    /// Creating the request, OnSetBody and validation all run before the task is returned; only the
    /// HTTP exchange is left for later frames.
    /// </summary>
    protected Task<TRes> PutAsync<TReq, TRes, TData>(
        TData data,
        URRequestOptionsFlags options = URRequestOptionsFlags.None,
        JwtTokenAbstract? token = null,
        float? timeout = null,
        IURApiLifecycle? lifecycleHandler = null)
        where TReq : URBaseRequest, new()
        where TRes : URBaseResponse, new()
        where TData : URBaseObject =>
        ToTask<TRes>((onSuccess, onFail) => Put<TReq, TRes, TData>(data, onSuccess, onFail, options, token, timeout, lifecycleHandler));

    /// <summary>
    /// The delegate must call one of its two callbacks, and only once: without a call the task
    /// never completes, and a second call throws, because SetResult and SetException accept just
    /// one outcome.
    /// </summary>
    internal static Task<TRes> ToTask<TRes>(Action<Action<TRes>, Action<URApiError>> sendRequest)
    {
        // Created without RunContinuationsAsynchronously, so that continuations run within the response handler, in the order in which they
        // were added.
        var completion = new TaskCompletionSource<TRes>();
        // Catches exceptions from creating or sending the request, so that the caller finds them
        // in the task instead of having them thrown by the method itself.
        try
        {
            sendRequest(completion.SetResult, error => completion.SetException(new URApiException(error)));
        }
        catch (Exception e)
        {
            // TrySetException, because a callback may have completed the task before the exception
            // was thrown. The first outcome then stays, where SetException would throw.
            completion.TrySetException(e);
        }

        return completion.Task;
    }
}
