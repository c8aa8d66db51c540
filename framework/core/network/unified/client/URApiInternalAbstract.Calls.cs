/*
 * Offers Get, Post and Put in up to three forms that lead to the same adapter call: with a
 * finished request, with options or raw bytes from which a request is created, and with a record
 * that is also validated. The forms that create a request delegate to the one that takes it, which
 * wraps the two callbacks in adapter handlers and calls _adapter. The lifecycle handler is passed
 * on twice, first to CreateRequest for OnSetBody, then to the adapter for its other methods.
 */
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Adapter;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Common;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Error;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Jwt;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Objects;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Request;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Response;

namespace Vrelworks.Framework.Core.Network.UnifiedRestApi.Internal;

/// <content>Requests that report their result to callbacks. Both callbacks can be null.</content>
public abstract partial class URApiInternalAbstract
{
    /// <summary>
    /// Sends the request with the options, token and timeout it already has, so they must be set
    /// before this call.
    /// </summary>
    protected void Get<TReq, TRes>(
        TReq request, Action<TRes>? onSuccess, Action<URApiError>? onFail, IURApiLifecycle? lifecycleHandler = null)
        where TReq : URBaseRequest
        where TRes : URBaseResponse, new() =>
        _adapter.Get(request, CreateSuccessHandler(onSuccess), CreateErrorHandler(onFail), lifecycleHandler);

    /// <summary>
    /// CreateRequest passes no body to SetupRequest here, so OnSetBody is not called, not even on
    /// the default lifecycle handler.
    /// </summary>
    protected void Get<TReq, TRes>(
        Action<TRes>? onSuccess,
        Action<URApiError>? onFail,
        URRequestOptionsFlags options = URRequestOptionsFlags.None,
        JwtTokenAbstract? token = null,
        float? timeout = null,
        IURApiLifecycle? lifecycleHandler = null)
        where TReq : URBaseRequest, new()
        where TRes : URBaseResponse, new() =>
        Get(CreateRequest<TReq>(options, token, timeout, lifecycleHandler), onSuccess, onFail, lifecycleHandler);

    protected void Post<TReq, TRes>(
        TReq request, Action<TRes>? onSuccess, Action<URApiError>? onFail, IURApiLifecycle? lifecycleHandler = null)
        where TReq : URBaseRequest
        where TRes : URBaseResponse, new() =>
        _adapter.Post(request, CreateSuccessHandler(onSuccess), CreateErrorHandler(onFail), lifecycleHandler);

    /// <summary>
    /// The bytes go to SetBody as they are: OnSetBody is not called and ValidateBaseObject is not
    /// run, so they must be complete and valid already.
    /// </summary>
    protected void Post<TReq, TRes>(
        byte[] data,
        Action<TRes>? onSuccess,
        Action<URApiError>? onFail,
        URRequestOptionsFlags options = URRequestOptionsFlags.None,
        JwtTokenAbstract? token = null,
        float? timeout = null,
        IURApiLifecycle? lifecycleHandler = null)
        where TReq : URBaseRequest, new()
        where TRes : URBaseResponse, new() =>
        Post(CreateRequest<TReq>(data, options, token, timeout, lifecycleHandler), onSuccess, onFail, lifecycleHandler);

    /// <summary>
    /// If the data is invalid, nothing is sent: onFail is called before this method returns, with
    /// HttpError.InvalidRequest and no status code.
    /// </summary>
    protected void Post<TReq, TRes, TData>(
        TData data,
        Action<TRes>? onSuccess,
        Action<URApiError>? onFail,
        URRequestOptionsFlags options = URRequestOptionsFlags.None,
        JwtTokenAbstract? token = null,
        float? timeout = null,
        IURApiLifecycle? lifecycleHandler = null)
        where TReq : URBaseRequest, new()
        where TRes : URBaseResponse, new()
        where TData : URBaseObject
    {
        var request = CreateRequest<TReq, TData>(data, options, token, timeout, lifecycleHandler);

        // Validated only now, because the lifecycle handler may have changed the data.
        if (ValidateBaseObject(data, onFail))
        {
            Post(request, onSuccess, onFail, lifecycleHandler);
        }
    }

    protected void Put<TReq, TRes>(
        TReq request, Action<TRes>? onSuccess, Action<URApiError>? onFail, IURApiLifecycle? lifecycleHandler = null)
        where TReq : URBaseRequest
        where TRes : URBaseResponse, new() =>
        _adapter.Put(request, CreateSuccessHandler(onSuccess), CreateErrorHandler(onFail), lifecycleHandler);

    /// <summary>
    /// Neither OnSetBody nor ValidateBaseObject sees the bytes.
    /// </summary>
    protected void Put<TReq, TRes>(
        byte[] data,
        Action<TRes>? onSuccess,
        Action<URApiError>? onFail,
        URRequestOptionsFlags options = URRequestOptionsFlags.None,
        JwtTokenAbstract? token = null,
        float? timeout = null,
        IURApiLifecycle? lifecycleHandler = null)
        where TReq : URBaseRequest, new()
        where TRes : URBaseResponse, new() =>
        Put(CreateRequest<TReq>(data, options, token, timeout, lifecycleHandler), onSuccess, onFail, lifecycleHandler);

    protected void Put<TReq, TRes, TData>(
        TData data,
        Action<TRes>? onSuccess,
        Action<URApiError>? onFail,
        URRequestOptionsFlags options = URRequestOptionsFlags.None,
        JwtTokenAbstract? token = null,
        float? timeout = null,
        IURApiLifecycle? lifecycleHandler = null)
        where TReq : URBaseRequest, new()
        where TRes : URBaseResponse, new()
        where TData : URBaseObject
    {
        // The body is already set on the request here, before validation. If the data turns out to
        // be invalid, the request is dropped unsent.
        var request = CreateRequest<TReq, TData>(data, options, token, timeout, lifecycleHandler);

        // Validated only now, because the lifecycle handler may have changed the data.
        if (ValidateBaseObject(data, onFail))
        {
            Put(request, onSuccess, onFail, lifecycleHandler);
        }
    }

    /// <summary>
    /// The adapter gets a handler even if onSuccess is null; the null check happens when it is
    /// called. The response text is dropped here.
    /// </summary>
    private static URApiHandlers.OnSuccess<TRes> CreateSuccessHandler<TRes>(Action<TRes>? onSuccess) =>
        (response, _) => onSuccess?.Invoke(response);

    /// <summary>
    /// The response text is dropped. The status is null if the request was invalid and never sent,
    /// and it is the code from the body if the response failed its second validation.
    /// </summary>
    private static URApiHandlers.OnError CreateErrorHandler(Action<URApiError>? onFail) =>
        (error, _, status) => onFail?.Invoke(new URApiError(error.ErrorType, error.ErrorMessage, status));
}
