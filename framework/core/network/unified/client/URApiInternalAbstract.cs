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

/// <summary>
/// The base of the studio's clients. It builds requests and sends them; every failure is a <see cref="URApiError"/>, or a
/// <see cref="URApiException"/> in a task. Main thread only.
/// </summary>
public abstract partial class URApiInternalAbstract
{
    private readonly URApiAdapter _adapter = URApiAdapter.Shared;

    protected URApiInternalAbstract() => logger = Logger.Factory.Create(GetType());

    protected Logger logger { get; }

    /// <summary>Forgets the remembered answers of all clients.</summary>
    public void FlushInMemoryCache() => _adapter.FlushInMemoryCache();

    /// <summary>Sees the bodies of requests that are made without a life-cycle of their own; sending takes only the one that it is given.</summary>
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

    /// <summary>Without a time-out the request keeps its own.</summary>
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
            (lifecycleHandler ?? GetDefaultApiLifecycle())?.OnSetBody(request, body);
            request.SetBody(body);
        }

        if (timeout != null)
        {
            request.SetTimeout(timeout);
        }

        return request;
    }

    /// <summary>Whether a record may be sent; if not, the caller is told.</summary>
    protected bool ValidateBaseObject(URBaseObject data, Action<URApiError>? onFail)
    {
        if (data.Validate(out var fault))
        {
            return true;
        }

        logger.Error($"BaseObject of '{data.GetType().Name}' request data could NOT validated with following error: {fault}");
        onFail?.Invoke(new URApiError(HttpError.InvalidRequest, fault, null));
        return false;
    }
}
