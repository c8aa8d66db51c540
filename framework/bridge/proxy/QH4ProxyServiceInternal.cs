using System.Net;
using Vrelworks.Framework.Core.Chrono;
using Vrelworks.Framework.Core.Exceptions;
using Vrelworks.Framework.Core.Infra;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Common;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Error;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Internal;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Jwt;
using Vrelworks.Framework.Services.Persistence;
using Vrelworks.Framework.Services.User;
using Settings = Vrelworks.Framework.Core.Context.Context;

namespace Vrelworks.Framework.Services.Qdk;

/// <summary>HTTP client for the studio's proxy.</summary>
internal sealed class QH4ProxyServiceInternal : URApiInternalAbstract
{
    private readonly IUserService _userService;
    private readonly TokenCache<VJwtToken> _studioTokenCache;
    private readonly TokenCache<QJwtToken> _publisherTokenCache;

    public QH4ProxyServiceInternal(Settings context, IUserService userService, IPersistencyService persistencyService)
    {
        _userService = userService;
        _studioTokenCache = new TokenCache<VJwtToken>("VJWT", VQH4CommonConsts.VApi.PersistencyVJwtTokenKey, persistencyService, logger);
        _publisherTokenCache = new TokenCache<QJwtToken>("QJWT", VQH4CommonConsts.VApi.PersistencyQJwtTokenKey, persistencyService, logger);
        QuenzaAppId = VQH4ParamManager.GetQAppId(context) ?? throw VXExceptionHelper.CreateException(
            VXCoreErrors.ServiceParametersAreNotSetInContext, nameof(QH4ProxyServiceInternal), [nameof(QuenzaAppId)]);
    }

    public string QuenzaAppId { get; }

    private string UserId => VQH4ParamManager.GetUserId(_userService);

    public QJwtToken? GetCurrentQJwtToken() => _publisherTokenCache.Current;

    /// <summary>
    /// Returns the studio's cached token, or null if there is none. Deletes the token if it was issued for an earlier app ID of this game.
    /// </summary>
    public VJwtToken? GetCurrentVJwtToken()
    {
        var token = _studioTokenCache.Current;
        if (token == null)
        {
            return null;
        }

        var issuingAppId = JwtUtil.TryDecode<JwtPayload>(token.TokenString, out var claims) ? claims.iss : null;
        if (string.IsNullOrEmpty(issuingAppId) || issuingAppId == ApplicationInfo.ApplicationId)
        {
            return token;
        }

        logger.Warn($"ApplicationId has been changed from: {issuingAppId} to: {ApplicationInfo.ApplicationId}. Revoking VJWT Token...");
        _studioTokenCache.Clear();
        return null;
    }

    public void ClearCachedQJwtToken(QJwtToken refusedToken)
    {
        if (_publisherTokenCache.Current?.TokenString == refusedToken.TokenString)
        {
            _publisherTokenCache.Clear();
        }
    }

    public void GetVJwtToken(Action<VJwtToken>? onSuccess, Action? onFail)
    {
        // Deletes a cached token that was issued for another app ID.
        _ = GetCurrentVJwtToken();
        _studioTokenCache.Get(CombineCallbacks(onSuccess, onFail), RequestVJwtToken);
    }

    public void GetQJwtToken(Action<QJwtToken>? onSuccess, Action? onFail) =>
        _publisherTokenCache.Get(CombineCallbacks(onSuccess, onFail), RequestQJwtToken);

    public void GetIAPCatalog(Action<VIAPCatalog?>? onSuccess, Action<URApiError>? onError, string? storeKeyFilter, bool useMemoryCache)
    {
        var requestData = new VIAPCatalogRequestData(UserId) { StoreKey = storeKeyFilter };
        requestData.Sign(storeKeyFilter);
        Post<VPostGetIAPCatalogsRequest, VPostIAPCatalogResponse, VIAPCatalogRequestData>(
            requestData,
            response => onSuccess?.Invoke(response.Data),
            error =>
            {
                logger.Warn("IAP Catalog request has failed: " + error.ErrorMessage);
                onError?.Invoke(error);
            },
            GetCacheOption(useMemoryCache));
    }

    public void PostIAPScreen(string qid, Action<VPostIAPScreenResponse>? onSuccess, Action? onError, bool useMemoryCache) =>
        SendWithVJwtToken<VPostIAPScreenResponse>(
            (token, onResponse, onRequestError) => Post<VPostIAPScreenRequest, VPostIAPScreenResponse, VIAPScreenRequestData>(
                new VIAPScreenRequestData(UserId) { Payload = new VIAPScreenRequestPayload(QuenzaAppId, qid) },
                onResponse,
                onRequestError,
                GetCacheOption(useMemoryCache),
                token),
            response => onSuccess?.Invoke(response),
            error =>
            {
                LogFailure("IAP Screen request has failed: ", error);
                onError?.Invoke();
            });

    private static URRequestOptionsFlags GetCacheOption(bool useMemoryCache) =>
        useMemoryCache ? URRequestOptionsFlags.CacheInMemory : URRequestOptionsFlags.None;

    private static Action<T?> CombineCallbacks<T>(Action<T>? onSuccess, Action? onFail)
        where T : class => token =>
    {
        if (token != null)
        {
            onSuccess?.Invoke(token);
        }
        else
        {
            onFail?.Invoke();
        }
    };

    private void RequestVJwtToken(Action<VJwtToken?> onToken)
    {
        var requestData = new VAuthTokenRequestData(UserId);
        requestData.Sign();
        Post<VPostGetAuthTokenRequest, VPostGetAuthTokenResponse, VAuthTokenRequestData>(
            requestData,
            response => onToken(new VJwtToken(response.AuthToken!, VDateTime.UtcNow)),
            error =>
            {
                logger.Warn("Cannot get VJWT token: " + error.ErrorMessage);
                onToken(null);
            });
    }

    private void RequestQJwtToken(Action<QJwtToken?> onToken) => SendWithVJwtToken<VPostGetIntegrationAuthTokenResponse>(
        (studioToken, onResponse, onError) =>
        {
            var requestData = new VIntegrationAuthTokenRequestData(UserId) { Payload = new QIntegrationPayload(QuenzaAppId) };
            requestData.Sign();
            Post<VPostGetIntegrationAuthTokenRequest, VPostGetIntegrationAuthTokenResponse, VIntegrationAuthTokenRequestData>(
                requestData, onResponse, onError, token: studioToken);
        },
        response => onToken(new QJwtToken(response.IntegrationAuthToken!, VDateTime.UtcNow)),
        error =>
        {
            LogFailure("Cannot get QJWT token: ", error);
            onToken(null);
        });

    /// <summary>
    /// Logs why a request failed. If <paramref name="error"/> is null, the studio's token could not be obtained, which has already been
    /// logged.
    /// </summary>
    private void LogFailure(string messagePrefix, URApiError? error)
    {
        if (error != null)
        {
            logger.Warn(messagePrefix + error.Value.ErrorMessage);
        }
    }

    /// <summary>
    /// Sends a request with the studio's token. If the server rejects the token, sends the request once more with a new token.
    /// </summary>
    private void SendWithVJwtToken<TRes>(
        Action<VJwtToken, Action<TRes>, Action<URApiError>> sendRequest,
        Action<TRes> onSuccess,
        Action<URApiError?> onFail,
        bool isRetry = false) =>
        GetVJwtToken(
            token => sendRequest(token, onSuccess, error =>
            {
                var isTokenRejected = error.StatusCode is (long)HttpStatusCode.Unauthorized or (long)HttpStatusCode.Forbidden;
                if (isRetry || !isTokenRejected)
                {
                    onFail(error);
                    return;
                }

                if (_studioTokenCache.Current?.TokenString == token.TokenString)
                {
                    _studioTokenCache.Clear();
                }

                SendWithVJwtToken(sendRequest, onSuccess, onFail, isRetry: true);
            }),
            () => onFail(null));
}
