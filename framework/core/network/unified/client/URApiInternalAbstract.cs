using Vrelworks.Framework.Core.Infra;
using Vrelworks.Framework.Core.Network.Http;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Adapter;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Common;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Error;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Jwt;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Objects;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Request;
using Vrelworks.Framework.Logging;

namespace Vrelworks.Framework.Core.Network.UnifiedRestApi.Internal;

/// <summary>The base class of the studio's API clients, which creates and sends requests. Must be used on the main thread.</summary>
/// <remarks>Every failure is reported as a <see cref="URApiError"/>, or as a <see cref="URApiException"/> in a task.</remarks>
public abstract partial class URApiInternalAbstract
{
    private readonly URApiAdapter _adapter = URApiAdapter.Shared;

    protected URApiInternalAbstract() => logger = Logger.Factory.Create(GetType());

    protected Logger logger { get; }

    /// <summary>Deletes the cached responses of all clients.</summary>
    public void FlushInMemoryCache() => _adapter.FlushInMemoryCache();

    /// <summary>
    /// Returns the handler for request bodies, which is used if the caller does not pass a handler. Only its
    /// <see cref="IURApiLifecycle.OnSetBody"/> method is called.
    /// </summary>
    protected virtual IURApiLifecycle? GetDefaultApiLifecycle() => null;

    protected virtual TReq CreateRequest<TReq>(
        URRequestOptionsFlags options = URRequestOptionsFlags.None,
        JwtTokenAbstract? token = null,
        float? timeout = null,
        IURApiLifecycle? lifecycleHandler = null)
        where TReq : URBaseRequest, new() =>
        SetupRequest(new TReq(), options, token, timeout, null, lifecycleHandler);

    protected virtual TReq CreateRequest<TReq>(
        byte[] data, URRequestOptionsFlags options, JwtTokenAbstract? token, float? timeout, IURApiLifecycle? lifecycleHandler)
        where TReq : URBaseRequest, new()
    {
        var request = CreateRequest<TReq>(options, token, timeout, lifecycleHandler);
        request.SetBody(data);
        return request;
    }

    protected virtual TReq CreateRequest<TReq, TData>(
        TData data, URRequestOptionsFlags options, JwtTokenAbstract? token, float? timeout, IURApiLifecycle? lifecycleHandler)
        where TReq : URBaseRequest, new()
        where TData : URBaseObject =>
        SetupRequest(new TReq(), options, token, timeout, data, lifecycleHandler);

    /// <summary>Configures a request. If <paramref name="timeout"/> is null, the request keeps its own timeout.</summary>
    protected virtual TReq SetupRequest<TReq>(
        TReq request,
        URRequestOptionsFlags options = URRequestOptionsFlags.None,
        JwtTokenAbstract? token = null,
        float? timeout = null,
        SerializableBaseObject? body = null,
        IURApiLifecycle? lifecycleHandler = null)
        where TReq : URBaseRequest
    {
        request.SetOptions(options);
        request.SetJwtToken(token);
        if (body != null)
        {
            var lifecycle = lifecycleHandler ?? GetDefaultApiLifecycle();
            lifecycle?.OnSetBody(request, body);
            request.SetBody(body);
        }

        if (timeout != null)
        {
            request.SetTimeout(timeout);
        }

        return request;
    }

    /// <summary>Returns whether a record is valid. If it is not, the error is reported to the caller.</summary>
    protected bool ValidateBaseObject(URBaseObject data, Action<URApiError>? onFail)
    {
        if (data.Validate(out var errorMessage))
        {
            return true;
        }

        logger.Error($"BaseObject of '{data.GetType().Name}' request data could NOT validated with following error: {errorMessage}");
        onFail?.Invoke(new URApiError(HttpError.InvalidRequest, errorMessage, null));
        return false;
    }
}
