using Vrelworks.Framework.Core.Network.UnifiedRestApi.Error;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Internal;
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Services.Persistence;
using Vrelworks.Framework.Services.User;
using Settings = Vrelworks.Framework.Core.Context.Context;

namespace Vrelworks.Framework.Services.Qdk;

public class QH4ProxyService : AbstractService, IQH4ProxyService
{
    [ServiceDependency(typeof(IUserService))]
    private readonly IUserService? _userService = null;

    [ServiceDependency(typeof(IPersistencyService))]
    private readonly IPersistencyService? _persistencyService = null;

    private QH4ProxyServiceInternal? _internal;

    public string? QuenzaAppId => _internal?.QuenzaAppId;

    private QH4ProxyServiceInternal Internal => _internal ?? throw new InvalidOperationException("The proxy service has not started.");

    public void Awake()
    {
    }

    public void Start() => _internal = new QH4ProxyServiceInternal(Settings.GetInstance(), _userService!, _persistencyService!);

    public void Destroy()
    {
    }

    public void GetQJwtToken(Action<QJwtToken>? onSuccess, Action? onFail) => Internal.GetQJwtToken(onSuccess, onFail);

    public Task<QJwtToken?> GetQJwtTokenAsync() => TaskCallbacks.AsTask<QJwtToken>(Internal.GetQJwtToken);

    public void GetVJwtToken(Action<VJwtToken>? onSuccess, Action? onFail) => Internal.GetVJwtToken(onSuccess, onFail);

    public Task<VJwtToken?> GetVJwtTokenAsync() => TaskCallbacks.AsTask<VJwtToken>(Internal.GetVJwtToken);

    public QJwtToken? GetCurrentQJwtToken() => Internal.GetCurrentQJwtToken();

    public VJwtToken? GetCurrentVJwtToken() => Internal.GetCurrentVJwtToken();

    /// <summary>Deletes a token that the publisher rejected, so that the next call requests a new one.</summary>
    public void ClearCachedQJwtToken(QJwtToken refusedToken) => Internal.ClearCachedQJwtToken(refusedToken);

    public void GetIAPCatalog(Action<VIAPCatalog?>? onSuccess, Action<URApiError>? onError, string? storeKeyFilter, bool useMemoryCache) =>
        Internal.GetIAPCatalog(onSuccess, onError, storeKeyFilter, useMemoryCache);

    public Task<VIAPCatalog?> GetIAPCatalogAsync(string? storeKeyFilter, bool useMemoryCache) => URApiInternalAbstract.ToTask<VIAPCatalog?>(
        (onSuccess, onError) => Internal.GetIAPCatalog(onSuccess, onError, storeKeyFilter, useMemoryCache));

    /// <summary>Asks the server whether the player is allowed to buy. Identical requests can be answered from the memory cache.</summary>
    /// <param name="qid">The player's publisher ID (QID).</param>
    /// <param name="ipOverride">Ignored, because the proxy determines the player's IP address itself.</param>
    public void PostIAPScreen(
        string qid, Action<VPostIAPScreenResponse>? onSuccess, Action? onError, bool useMemoryCache, string? ipOverride = null) =>
        Internal.PostIAPScreen(qid, onSuccess, onError, useMemoryCache);

    /// <summary>Asks the server whether the player is allowed to buy. Returns null if the request failed.</summary>
    public Task<VPostIAPScreenResponse?> PostIAPScreenAsync(string qid, bool useMemoryCache) =>
        TaskCallbacks.AsTask<VPostIAPScreenResponse>(
            (onSuccess, onError) => Internal.PostIAPScreen(qid, onSuccess, onError, useMemoryCache));
}
