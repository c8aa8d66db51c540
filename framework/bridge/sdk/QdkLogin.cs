using Nexo;
using Quenza.Authentication;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;
using Quenza.Qdk.Services.Identity;
using Vrelworks.Framework.Logging;

namespace Vrelworks.Framework.Services.Qdk;

/// <summary>Opens the player's session with the publisher's services and notifies all callers that wait for it.</summary>
/// <remarks>
/// Players who have an account with the identity service sign in there. All others sign in with a token from the studio. Only one login
/// runs at a time. A login ends even if a server does not respond, because all requests have timeouts. Must be used on the main thread.
/// </remarks>
internal sealed partial class QdkLogin(Logger logger)
{
    private readonly TaskCompletionSource _startSignal = new();
    private readonly List<Action<Result<LoginError>>> _callbacks = [];
    private ServiceClientBase? _client;
    private QH4ProxyService? _proxyService;
    private IQIdentityService? _identityService;
    private TaskCompletionSource<Result<LoginError>>? _currentLogin;
    private QJwtToken? _token;
    private bool _hasCompletedLogin;
    private bool _isSessionExpired;

    /// <summary>The session that expired most recently. Any other session counts as valid, even if a login has failed since.</summary>
    private ServiceSession? _expiredSession;

    /// <summary>Raised when a login has failed, before its callers are notified, so that listeners can still wait for the result.</summary>
    public event Action? LoginFailed;

    /// <summary>The error of the last login, or null if it succeeded.</summary>
    public LoginError? LastLoginError { get; private set; }

    /// <summary>Whether the player signs in with a token from the studio instead of an account with the identity service.</summary>
    public bool UsesLegacyAuthentication => _identityService?.ShouldUseLegacyAuthentication != false;

    public AccountDetails? AccountDetails => _identityService?.AccountDetails;

    /// <summary>Whether the player is signed in. Always false after a session has expired, until the game restarts.</summary>
    public bool IsLoggedIn => !_isSessionExpired && HasSession;

    /// <summary>Whether requests can be sent on behalf of the player.</summary>
    private bool IsReady => HasSession && _client!.Session != _expiredSession;

    private bool HasSession => _client?.Session != null && (!UsesLegacyAuthentication || _token?.IsExpired == false);

    /// <summary>Sets the services that sign players in.</summary>
    /// <param name="client">Null if the publisher's services could not be started. Every login fails then.</param>
    public void Connect(ServiceClientBase? client, QH4ProxyService proxyService, IQIdentityService identityService)
    {
        _client = client;
        _proxyService = proxyService;
        _identityService = identityService;
        if (client != null)
        {
            client.SessionExpired += (_, _) => HandleSessionExpired();
            identityService.OnLegacyFlowUsageStateChanged += HandleLegacyFlowUsageStateChanged;
        }
    }

    /// <summary>Starts the first login.</summary>
    public void Start()
    {
        logger.Debug("Qdk Started");
        _startSignal.SetResult();
        _ = Login();
    }

    public async Task<Result<LoginError>> Login(AuthenticationMethod? method = null)
    {
        await _startSignal.Task;
        if (IsLoggedIn)
        {
            logger.Debug("Qdk is already logged in.");
            return Result<LoginError>.Success();
        }

        return await RunLogin(() => OpenSession(method), isRefresh: false);
    }

    public async Task<Result<LoginError>> RefreshLogin()
    {
        await _startSignal.Task;
        if (UsesLegacyAuthentication)
        {
            return await Login();
        }

        return await RunLogin(async () => FindError(await _identityService!.RefreshLogin()), isRefresh: true);
    }

    public async Task<Result> Logout()
    {
        if (!UsesLegacyAuthentication)
        {
            return await _identityService!.Logout();
        }

        logger.Debug("Qdk Service session logged out.");
        _client?.SetSession(null);
        return Result.Success();
    }

    /// <summary>
    /// Calls the action when a login has succeeded or failed, or immediately if the result is already known. Returns false if the action
    /// must wait for a login that has not started yet.
    /// </summary>
    /// <remarks>
    /// Starts a login if the session has ended, for example because it has expired or the player has signed out. The first login of a run,
    /// and the next login after a failure, must be started by other code.
    /// </remarks>
    public bool WhenLoggedIn(Action<Result<LoginError>>? action, bool invokeImmediatelyOnPreviousLoginError)
    {
        var isFailureReported = invokeImmediatelyOnPreviousLoginError && LastLoginError != null;
        if (IsReady || isFailureReported)
        {
            var loginResult = IsReady ? Result<LoginError>.Success() : ToResult(LastLoginError);
            logger.Debug("Qdk Service has already login result: " + (LastLoginError is { } error ? $"LoginError={error}" : "LoggedIn"));
            action?.Invoke(loginResult);
            return true;
        }

        logger.Debug("Qdk Service is not logged in yet.");
        if (action != null)
        {
            _callbacks.Add(action);
        }

        var hasSessionEnded = _hasCompletedLogin && LastLoginError == null;
        if (_currentLogin == null && hasSessionEnded)
        {
            _ = Login();
            return true;
        }

        return _currentLogin != null;
    }

    private static Result<LoginError> ToResult(LoginError? error) =>
        error is { } value ? Result<LoginError>.Error(value) : Result<LoginError>.Success();

    private static LoginError? FindError(Result<LoginError> loginResult) => loginResult.IsSuccessful ? null : loginResult.ErrorValue;

    private void HandleSessionExpired()
    {
        logger.Warn("QDK Service session has expired.");
        _isSessionExpired = true;
        _expiredSession = _client!.Session;
        _ = RefreshLogin();
    }

    /// <summary>
    /// Signs the player in again after their account has been migrated, because the old session does not belong to the new account.
    /// </summary>
    /// <remarks>If a login is already running, it continues with the identity service.</remarks>
    private void HandleLegacyFlowUsageStateChanged(object? sender, EventArgs args)
    {
        logger.Debug("LegacyFlowUsageStateChanged with new state: {0}", UsesLegacyAuthentication);

        // A player is migrated only once.
        _identityService!.OnLegacyFlowUsageStateChanged -= HandleLegacyFlowUsageStateChanged;
        if (UsesLegacyAuthentication)
        {
            return;
        }

        _client!.SetSession(null);
        LastLoginError = null;
        if (_currentLogin == null)
        {
            _ = Login();
        }
    }

    /// <summary>Runs a login, or waits for the result of the login that is already running.</summary>
    /// <param name="login">Signs the player in, and returns the error or null.</param>
    /// <param name="isRefresh">
    /// Whether the login only renews the session. If so, its error is not stored in <see cref="LastLoginError"/>.
    /// </param>
    private async Task<Result<LoginError>> RunLogin(Func<Task<LoginError?>> login, bool isRefresh)
    {
        if (_currentLogin != null)
        {
            logger.Warn("Login is already in progress. Waiting for original requests to conclude.");
            return await _currentLogin.Task;
        }

        _currentLogin = new TaskCompletionSource<Result<LoginError>>();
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

        if (error != null)
        {
            SafeInvoker.Raise(LoginFailed);
        }

        return CompleteLogin(error);
    }

    /// <summary>Completes the current login attempt, and passes its result to all waiting callers.</summary>
    private Result<LoginError> CompleteLogin(LoginError? error)
    {
        _hasCompletedLogin = true;
        var loginResult = ToResult(error);
        var currentLogin = _currentLogin!;
        var callbacks = _callbacks.ToArray();

        // Cleared first, so that callbacks can start a new login.
        _currentLogin = null;
        _callbacks.Clear();
        Array.ForEach(callbacks, callback => SafeInvoker.Run(callback, loginResult));
        currentLogin.SetResult(loginResult);
        return loginResult;
    }
}
