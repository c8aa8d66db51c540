using Nexo;
using Quenza.Core.Util;
using Quenza.Authentication;
using Quenza.Qdk.Services.Common;
using Vrelworks.Framework.Logging;

namespace Vrelworks.Framework.Services.Qdk;

/// <summary>
/// Gives the publisher's service client a session of the player, and tells all who wait for one. One login runs at a time, and each ends:
/// every request in it has a time-out. Main thread only.
/// </summary>
internal sealed class QdkLogin(Logger logger)
{
    private readonly TaskCompletionSource _begun = new();
    private readonly List<Action<Result<LoginError>>> _waiting = [];
    private ServiceClientBase? _client;
    private QH4ProxyService? _proxy;
    private TaskCompletionSource<Result<LoginError>>? _pending;
    private QJwtToken? _token;
    private bool _hasEnded;
    private bool _isSessionExpired;
    private bool _isRenewed;

    /// <summary>Why the last login failed; none after a success.</summary>
    public LoginError? LastLoginError { get; private set; }

    /// <summary>Whether the first session of this run, or one that took its place before it expired, is still good.</summary>
    public bool IsLoggedIn => !_isSessionExpired && HasSession;

    /// <summary>Whether requests can be made in the player's name.</summary>
    private bool IsReady => HasSession && (!_isSessionExpired || _isRenewed);

    private bool HasSession => _client?.Session != null && _token?.IsExpired == false;

    /// <summary>Starts the first login.</summary>
    /// <param name="client">None when the publisher's services could not be started; then every login fails.</param>
    public void Begin(ServiceClientBase? client, QH4ProxyService proxy)
    {
        (_client, _proxy) = (client, proxy);
        if (client != null)
        {
            client.SessionExpired += (_, _) => Renew();
        }

        _begun.SetResult();
        _ = Login();
    }

    public async Task<Result<LoginError>> Login()
    {
        await _begun.Task;
        if (IsLoggedIn)
        {
            logger.Debug("Qdk is already logged in.");
            return Result<LoginError>.Success();
        }

        if (_pending != null)
        {
            logger.Warn("Login is already in progress. Waiting for original requests to conclude.");
            return await _pending.Task;
        }

        _pending = new TaskCompletionSource<Result<LoginError>>();
        try
        {
            return Complete(await OpenSession());
        }
        catch (Exception e)
        {
            logger.Error("Qdk Session has failed with an exception.", e);
            return Complete(LoginError.Unknown);
        }
    }

    public void Logout()
    {
        logger.Debug("Qdk Service session logged out.");
        _client?.SetSession(null);
    }

    /// <summary>
    /// Calls back when the player is signed in or cannot be: at once when that is known, else at the end of a login. Only the first login of
    /// a run is left to the start of the program; later ones start here if need be.
    /// </summary>
    /// <returns>Whether an answer is there or on its way.</returns>
    public bool WhenLoggedIn(Action<Result<LoginError>>? action, bool invokeImmediatelyOnPreviousLoginError)
    {
        if (IsReady || (invokeImmediatelyOnPreviousLoginError && LastLoginError != null))
        {
            var result = IsReady ? Result<LoginError>.Success() : ResultOf(LastLoginError);
            logger.Debug("Qdk Service has already login result: " + (LastLoginError is { } error ? $"LoginError={error}" : "LoggedIn"));
            action?.Invoke(result);
            return true;
        }

        logger.Debug("Qdk Service is not logged in yet.");
        if (action != null)
        {
            _waiting.Add(action);
        }

        if (_pending == null && _hasEnded)
        {
            _ = Login();
            return true;
        }

        return _pending != null;
    }

    private static Result<LoginError> ResultOf(LoginError? error) => error is { } value ? Result<LoginError>.Error(value) : Result<LoginError>.Success();

    /// <summary>Whether the gateway has looked at the token and does not want it; when nobody has answered, it may still be good.</summary>
    private static bool IsRefused(Result<ServiceClientJwtError> result) =>
        result.ErrorValue == ServiceClientJwtError.Invalid || result.ErrorInfo is { Exception: null, Message: not "Invalid Player ID" };

    private void Renew()
    {
        logger.Warn("QDK Service session has expired.");
        (_isSessionExpired, _isRenewed) = (true, false);
        _ = Login();
    }

    private async Task<LoginError?> OpenSession(bool isSecondTry = false)
    {
        if (_client == null || await _proxy!.GetQJwtTokenAsync() is not { } token)
        {
            logger.Error("Qdk Session has failed because cannot get QJwtToken.");
            return LoginError.Unknown;
        }

        logger.Debug("The publisher's token is there.");
        var previous = _client.Session;
        var result = await _client.SetSessionFromJwt(token.GetAuthorizationHeaderValue());
        if (result.IsSuccessful)
        {
            _token = token;
            logger.Debug("Qdk Session with JWT: {0}", _client.Session?.Snid);
            return null;
        }

        // Somebody else may have signed in meanwhile, which says nothing about the token.
        if (IsRefused(result) && !isSecondTry && _client.Session == previous)
        {
            _proxy.ClearCachedQJwtToken(token);
            return await OpenSession(true);
        }

        logger.Error("Qdk Session has failed: " + result.ErrorValue);
        return LoginError.Unknown;
    }

    private Result<LoginError> Complete(LoginError? error)
    {
        (LastLoginError, _hasEnded, _isRenewed) = (error, true, error == null);
        var (result, pending) = (ResultOf(error), _pending!);
        var waiting = _waiting.ToArray();

        // Whoever wants to try again is told nothing old.
        _pending = null;
        _waiting.Clear();
        Array.ForEach(waiting, action => Guard.Run(action, result));
        pending.SetResult(result);
        return result;
    }
}
