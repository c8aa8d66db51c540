using Vrelworks.Framework.Core.Json;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Jwt;
using Vrelworks.Framework.Logging;
using Vrelworks.Framework.Services.Persistence;

namespace Vrelworks.Framework.Services.Qdk;

/// <summary>Caches one type of token in memory and, encrypted, on disk. Simultaneous callers share one request for a new token.</summary>
/// <remarks>Must be used on the main thread.</remarks>
/// <param name="tokenName">The name of the token type in the log.</param>
internal sealed class TokenCache<TToken>(string tokenName, string key, IPersistencyService persistencyService, Logger logger)
    where TToken : JwtTokenAbstract
{
    private readonly string _storageKey = $"{key}_{Util.CreateProxyTarget(VQH4CommonConsts.VApi.DefaultTargets)}";
    private readonly SharedRequest<TToken> _request = new(logger);
    private TToken? _token;

    /// <summary>The cached token, or null if there is none or it expires soon.</summary>
    public TToken? Current => ValidateToken(_token) ? _token : GetPersistentToken();

    /// <summary>Calls back with the cached token or a new one, or with null if no token is available.</summary>
    /// <param name="requestToken">Requests a new token. Must call the function that it receives exactly once, with the token or null.</param>
    public void Get(Action<TToken?> callback, Action<Action<TToken?>> requestToken)
    {
        if (Current is { } token)
        {
            callback(token);
            return;
        }

        if (_request.IsRunning)
        {
            logger.Debug($"A {tokenName} retrieval already in progress. Waiting for the previous task to complete.");
            callback = WithResultLogging(callback);
        }

        _request.SendOrJoin(callback, RequestAndSaveToken);

        void RequestAndSaveToken(Action<TToken?> complete) => requestToken(newToken =>
        {
            if (newToken != null)
            {
                _token = newToken;
                SaveToken(newToken);
            }

            complete(newToken);
        });
    }

    public void Clear()
    {
        _token = null;
        persistencyService.Remove(_storageKey);
    }

    private static bool ValidateToken(TToken? token) =>
        token?.WillExpireWithin(VQH4CommonConsts.Token.ExpirationToleranceInSeconds) == false;

    private Action<TToken?> WithResultLogging(Action<TToken?> callback) => token =>
    {
        logger.Debug(tokenName + (token != null ? " retrieval result in success for waiting Task." : " retrieval has failed for waiting Task."));
        callback(token);
    };

    private TToken? GetPersistentToken()
    {
        var json = persistencyService.GetString(_storageKey, null);
        var token = string.IsNullOrEmpty(json) ? null : json.Deserialize<TToken>();
        if (string.IsNullOrEmpty(token?.TokenString))
        {
            return null;
        }

        if (!ValidateToken(token))
        {
            logger.Debug("The token in database has expired or will be expired within some time: " + _storageKey);
            return null;
        }

        logger.Debug("The token retrieved from the database: " + _storageKey);
        return token;
    }

    private void SaveToken(TToken token)
    {
        if (ValidateToken(token))
        {
            persistencyService.SetSecret(_storageKey, token.ToJson(), flush: true);
        }
        else
        {
            logger.Warn("Cannot persist an unvalidated token to database via key: " + _storageKey);
        }
    }
}
