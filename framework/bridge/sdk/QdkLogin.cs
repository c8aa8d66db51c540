using Nexo;
using Quenza.Authentication;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;
using Quenza.Qdk.Services.Identity;
using Vrelworks.Framework.Logging;

namespace Vrelworks.Framework.Services.Qdk;

/// <summary>
/// Gives the publisher's service client a session of the player, and tells all who wait for one. A player of the identity service signs in there,
/// any other with a token that the studio gives him. One login runs at a time, and each ends: every request in it has a time-out. Main thread only.
/// </summary>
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

    /// <summary>The last session that has expired. One in its place is good, whoever signed in, and whatever login has failed since.</summary>
    private ServiceSession? _expired;

    /// <summary>Why the last login failed; none after a success.</summary>
    public LoginError? LastLoginError { get; private set; }

    /// <summary>Whether the studio signs the player in.</summary>
    public bool IsLegacy => _identity?.ShouldUseLegacyAuthentication != false;

    public AccountDetails? AccountDetails => _identity?.AccountDetails;

    /// <summary>Whether the first session of this run, or one that took its place before it expired, is still good.</summary>
    public bool IsLoggedIn => !_isSessionExpired && HasSession;

    /// <summary>Whether requests can be made in the player's name.</summary>
    private bool IsReady => HasSession && _client!.Session != _expired;

    private bool HasSession => _client?.Session != null && (!IsLegacy || _token?.IsExpired == false);

    /// <summary>Gives it those through whom players sign in.</summary>
    /// <param name="client">None when the publisher's services could not be started; then every login fails.</param>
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
    /// Calls back when the player is signed in or cannot be: at once when that is known, else at the end of a login. A session that is gone is
    /// replaced at once; the first login of a run, and the next one after a failure, are left to others.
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

    /// <summary>The player was brought over, and neither session nor error of the old road counts on the new one. A login that is under way goes on there.</summary>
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
