using Vrelworks.Framework.Core.Json;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Jwt;
using Vrelworks.Framework.Logging;
using Vrelworks.Framework.Services.Persistence;

namespace Vrelworks.Framework.Services.Qdk;

/// <summary>
/// One kind of token: in memory, encrypted on the disk, or on its way. However many ask for it at once, it is fetched once. Main thread only.
/// </summary>
/// <param name="name">Names the kind in the log.</param>
internal sealed class TokenKeeper<TToken>(string name, string key, IPersistencyService store, Logger logger)
    where TToken : JwtTokenAbstract
{
    private readonly string _key = $"{key}_{Util.CreateProxyTarget(VQH4CommonConsts.VApi.DefaultTargets)}";
    private readonly SharedRequest<TToken> _request = new(logger);
    private TToken? _token;

    /// <summary>The token, unless it ends soon.</summary>
    public TToken? Current => ValidateToken(_token) ? _token : GetPersistentToken();

    /// <summary>Gives the current token, that of a request under way, or a new one; null when there is none to be had.</summary>
    /// <param name="fetch">Sends a request that ends by calling back once.</param>
    public void Get(Action<TToken?> callback, Action<Action<TToken?>> fetch)
    {
        if (Current is { } token)
        {
            callback(token);
            return;
        }

        if (_request.IsUnderWay)
        {
            logger.Debug($"A {name} retrieval already in progress. Waiting for the previous task to complete.");
            callback = TellingOfEnd(callback);
        }

        _request.Join(callback, end => fetch(token =>
        {
            if (token != null)
            {
                _token = token;
                SaveToken(token);
            }

            end(token);
        }));
    }

    public void Clear()
    {
        _token = null;
        store.Remove(_key);
    }

    private static bool ValidateToken(TToken? token) =>
        token?.WillExpireWithin(VQH4CommonConsts.Token.ExpirationToleranceInSeconds) == false;

    private Action<TToken?> TellingOfEnd(Action<TToken?> callback) => token =>
    {
        logger.Debug(name + (token != null ? " retrieval result in success for waiting Task." : " retrieval has failed for waiting Task."));
        callback(token);
    };

    private TToken? GetPersistentToken()
    {
        if (store.GetString(_key, null) is not { Length: > 0 } text || text.Deserialize<TToken>() is not { TokenString.Length: > 0 } token)
        {
            return null;
        }

        var isValid = ValidateToken(token);
        logger.Debug((isValid
            ? "The token retrieved from the database: "
            : "The token in database has expired or will be expired within some time: ") + _key);
        return isValid ? token : null;
    }

    private void SaveToken(TToken token)
    {
        if (ValidateToken(token))
        {
            store.SetSecret(_key, token.ToJson(), true);
        }
        else
        {
            logger.Warn("Cannot persist an unvalidated token to database via key: " + _key);
        }
    }
}
