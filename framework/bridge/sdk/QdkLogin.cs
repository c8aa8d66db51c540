using Nexo;
using Quenza.Authentication;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;
using Quenza.Qdk.Services.Identity;
using Vrelworks.Framework.Logging;

namespace Vrelworks.Framework.Services.Qdk;

/// <summary>Opens the player's session with the publisher's services and notifies all callers that wait for it.</summary>
/// <remarks>
/// Players of the identity service sign in there, all others with a token from the studio. Only one login runs at a time. Each login ends,
/// because all of its requests have timeouts. Must be used on the main thread.
/// </remarks>
internal sealed partial class QdkLogin(Logger logger)
{
    private readonly TaskCompletionSource _begun = new();
    private readonly List<Action<Result<LoginError>>> _waiting = [];
    private ServiceClientBase? _client;
    private QH4ProxyService? _proxy;
    private IQIdentityService? _identity;
    private TaskCompletionSource<Result<LoginError>>? _pending;
    private QJwtToken? _token;
    private bool _hasEnded;
    private bool _isSessionExpired;

    /// <summary>
    /// The session that expired last. Any later session is valid, regardless of who opened it and of failed logins since.
    /// </summary>
    private ServiceSession? _expired;

    /// <summary>The error of the last login, or null if it succeeded.</summary>
    public LoginError? LastLoginError { get; private set; }

    /// <summary>Whether the studio signs the player in, not the identity service.</summary>
    public bool IsLegacy => _identity?.ShouldUseLegacyAuthentication != false;

    public AccountDetails? AccountDetails => _identity?.AccountDetails;

    /// <summary>Whether there is a session and no session has expired in this run.</summary>
    public bool IsLoggedIn => !_isSessionExpired && HasSession;

    /// <summary>Whether requests can be sent on behalf of the player.</summary>
    private bool IsReady => HasSession && _client!.Session != _expired;

    private bool HasSession => _client?.Session != null && (!IsLegacy || _token?.IsExpired == false);

    /// <summary>Sets the services that sign players in.</summary>
    /// <param name="client">Null if the publisher's services could not be started. Every login fails then.</param>
    public void Connect(ServiceClientBase? client, QH4ProxyService proxy, IQIdentityService identity)
    {
        (_client, _proxy, _identity) = (client, proxy, identity);
        if (client != null)
        {
            client.SessionExpired += (_, _) => Renew();
            identity.OnLegacyFlowUsageStateChanged += HandleLegacyFlowUsageStateChanged;
        }
    }

    /// <summary>Starts the first login.</summary>
    public void Begin()
    {
        logger.Debug("Qdk Started");
        _begun.SetResult();
        _ = Login();
    }

    public async Task<Result<LoginError>> Login(AuthenticationMethod? method = null)
    {
        await _begun.Task;
        if (IsLoggedIn)
        {
            logger.Debug("Qdk is already logged in.");
            return Result<LoginError>.Success();
        }

        return await Run(() => OpenSession(method), isRefresh: false);
    }

    public async Task<Result<LoginError>> RefreshLogin()
    {
        await _begun.Task;
        return IsLegacy ? await Login() : await Run(async () => ErrorOf(await _identity!.RefreshLogin()), isRefresh: true);
    }

    public async Task<Result> Logout()
    {
        if (!IsLegacy)
        {
            return await _identity!.Logout();
        }

        logger.Debug("Qdk Service session logged out.");
        _client?.SetSession(null);
        return Result.Success();
    }

    /// <summary>
    /// Calls back when the player has been signed in or the login has failed: immediately if that is known, otherwise after the next login.
    /// </summary>
    /// <remarks>
    /// Starts a login if the session has expired. The first login of a run, and the next login after a failure, must be started by other
    /// code.
    /// </remarks>
    /// <returns>Whether the callback has been called or a login is running.</returns>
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

        if (_pending == null && _hasEnded && LastLoginError == null)
        {
            _ = Login();
            return true;
        }

        return _pending != null;
    }

    private static Result<LoginError> ResultOf(LoginError? error) => error is { } value ? Result<LoginError>.Error(value) : Result<LoginError>.Success();

    private static LoginError? ErrorOf(Result<LoginError> result) => result.IsSuccessful ? null : result.ErrorValue;

    private void Renew()
    {
        logger.Warn("QDK Service session has expired.");
        (_isSessionExpired, _expired) = (true, _client!.Session);
        _ = RefreshLogin();
    }

    /// <summary>
    /// Restarts the login when the player has been migrated to the identity service, where their previous session and login error do not
    /// count. A running login continues there.
    /// </summary>
    private void HandleLegacyFlowUsageStateChanged(object? sender, EventArgs args)
    {
        logger.Debug("LegacyFlowUsageStateChanged with new state: {0}", IsLegacy);
        _identity!.OnLegacyFlowUsageStateChanged -= HandleLegacyFlowUsageStateChanged;
        if (IsLegacy)
        {
            return;
        }

        _client!.SetSession(null);
        LastLoginError = null;
        if (_pending == null)
        {
            _ = Login();
        }
    }

    private async Task<Result<LoginError>> Run(Func<Task<LoginError?>> login, bool isRefresh)
    {
        if (_pending != null)
        {
            logger.Warn("Login is already in progress. Waiting for original requests to conclude.");
            return await _pending.Task;
        }

        _pending = new TaskCompletionSource<Result<LoginError>>();
        LoginError? error;
        try
        {
            error = await login();
        }
        catch (Exception e)
        {
            logger.Error("Qdk Session has failed with an exception.", e);
            error = LoginError.Unknown;
        }

        if (!isRefresh)
        {
            LastLoginError = error;
        }

        return Complete(error);
    }

    private Result<LoginError> Complete(LoginError? error)
    {
        _hasEnded = true;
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
