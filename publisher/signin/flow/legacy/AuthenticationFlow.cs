/*
 * Signs players in and out for the legacy API. The public methods check for disposal or null
 * arguments where needed, start a command through the shared AuthenticationFlowContext, and
 * convert the IdentityErrorInfo of its result to the legacy error types. The signed-in account and
 * the last used one are read from the context, so the only state of its own is the disposal flag.
 * Login tries the last used account first and leaves the rest to LoginNew, which chooses between
 * frictionless authentication and a new account.
 */
using Quenza.Core.ErrorHandling;
using Quenza.Core.QLogger;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;
using Quenza.Qdk.Services.Identity;
using Quenza.Qdk.Services.Messaging;

namespace Quenza.Authentication;

/// <inheritdoc/>
public sealed partial class AuthenticationFlow : AuthenticationFlowBase, ISecurityChallengeResolver, IAuthenticationStore
{
    /// <summary>
    /// Created in the constructor with legacyAuthentication set to true, which is what sets it
    /// apart from the context of the current API. This class owns it and disposes of it.
    /// </summary>
    private readonly AuthenticationFlowContext _context;
    /// <summary>
    /// Set once the context has been disposed of. The methods that test it then return a
    /// Preconditions error and start no command.
    /// </summary>
    private bool _isDisposed;

    /// <exception cref="ArgumentException">An argument is null.</exception>
    public AuthenticationFlow(
        AuthenticationFlowSettings settings,
        AccountStoreBase accountStore,
        SingularSsoTokenStoreBase ssoTokenStore,
        AuthenticationFlowTrackingBase tracking,
        IdentityServiceBase identityService,
        MessagingServiceBase messagingService,
        ServiceClientBase serviceClient,
        IReadOnlyList<LoginChannelBase> loginChannels) =>
        _context = AuthenticationFlowContext.Create(
            settings,
            accountStore,
            ssoTokenStore,
            tracking,
            identityService,
            messagingService,
            serviceClient,
            loginChannels,
            legacyAuthentication: true);

    /// <summary>
    /// Copies the list at each read, so a list obtained earlier does not follow later changes in
    /// the context, and callers cannot alter the context's own list through it.
    /// </summary>
    public override IReadOnlyList<LoginChannelBase> LoginChannels => _context.LoginChannels.ToList().AsReadOnly();

    public override AccountDetails? Account => _context.Account;

    public override async Task<Result<AccountDetails, LoginErrorInfo>> Login(bool frictionlessRecover)
    {
        Log<AuthenticationFlow>.Trace("logging in default flow");
        if (!CheckNotDisposed())
        {
            return CreateError();
        }

        // A remembered account takes precedence, in which case frictionlessRecover has no effect.
        // With no such account, the flag is handed to LoginNew.
        var account = _context.GetLastUsedAccount();
        return account == null
            ? await LoginNew(frictionlessRecover)
            : ToLoginResult(await _context.CommandLauncher.LoginAccount(account, securityLoginCredentials: null));
    }

    public override async Task<Result<AccountDetails, LoginErrorInfo>> LoginNew(bool frictionlessRecover)
    {
        if (!CheckNotDisposed())
        {
            return CreateError();
        }

        // Both conditions are needed: the caller must ask for recovery and the application must
        // have supplied a handler. With frictionlessRecover true but no handler, the code goes on
        // to create a new account instead of failing.
        if (frictionlessRecover && _context.Settings.HandleFrictionlessRecovery != null)
        {
            Log<AuthenticationFlow>.Trace("attempting frictionless authentication");
            return ToLoginResult(await _context.CommandLauncher.FrictionlessAuthentication());
        }

        Log<AuthenticationFlow>.Trace("creating new");
        return ToLoginResult(await _context.CommandLauncher.CreateNewAccount(loginCredentials: null, securityLoginCredentials: null));
    }

    public override async Task<Result<AccountDetails, LoginErrorInfo>> LoginExisting()
    {
        Log<AuthenticationFlow>.Trace("logging in existing flow");
        if (!CheckNotDisposed())
        {
            return CreateError();
        }

        var account = _context.GetLastUsedAccount();
        // Never creates an account: without a last used one the result is NoLoginAvailable, which
        // callers can tell from the Preconditions error of a disposed flow.
        return account == null ? CreateError(LoginError.NoLoginAvailable) : await Login(account);
    }

    /// <summary>
    /// A null account is not rejected here but passed to the command, whose parameter allows it.
    /// The overloads for tokens and credentials check for null themselves.
    /// </summary>
    public override async Task<Result<AccountDetails, LoginErrorInfo>> Login(AccountDetails? accountDetails) =>
        CheckNotDisposed()
            ? ToLoginResult(await _context.CommandLauncher.LoginAccount(accountDetails, securityLoginCredentials: null))
            : CreateError();

    /// <summary>
    /// Here the player's login is found by method, such as a channel or e-mail, and
    /// createGameAccountIfNotFound goes to the command unchanged.
    /// </summary>
    public override async Task<Result<AccountDetails, LoginErrorInfo>> Login(
        AuthenticationMethod authenticationMethod, bool createGameAccountIfNotFound) =>
        CheckNotDisposed()
            ? ToLoginResult(await _context.CommandLauncher.Login(authenticationMethod, createGameAccountIfNotFound))
            : CreateError();

    public override async Task<Result<AccountDetails, LoginErrorInfo>> Login(SsoToken? ssoToken, bool createGameAccountIfNotFound)
    {
        Log<AuthenticationFlow>.Trace("logging in user account via sso token");
        if (!CheckPreconditions(ssoToken, "ssoToken"))
        {
            return CreateError();
        }

        // Shares the conversion with the current API, so both turn a token into the same kind of
        // credentials. The check above rules out null.
        var credentials = V2.Impl.AuthenticationFlow.ToCredentials(ssoToken!);
        return ToLoginResult(await _context.CommandLauncher.CreateOrRecoverAccount(credentials, createGameAccountIfNotFound));
    }

    public override async Task<Result<AccountDetails, LoginErrorInfo>> Login(
        LoginCredentials? loginCredentials, bool createGameAccountIfNotFound)
    {
        Log<AuthenticationFlow>.Trace("logging in user account via login credentials");
        // Goes through the context's LoginWith and not directly to one launcher command, unlike
        // the token overload.
        return CheckPreconditions(loginCredentials, "loginCredentials")
            ? ToLoginResult(await _context.LoginWith(loginCredentials!, createGameAccountIfNotFound))
            : CreateError();
    }

    /// <summary>
    /// Has its own conversion because the error type is a bare ImpersonateError and not a
    /// LoginErrorInfo. The argument is passed on even if it is null.
    /// </summary>
    public override async Task<Result<AccountDetails, ImpersonateError>> Impersonate(AccountImpersonated? accountImpersonated) =>
        AuthenticationFlowUtils.ToImpersonateResult(await _context.CommandLauncher.Impersonate(accountImpersonated));

    public override async Task<Result<AccountDetails, LoginErrorInfo>> RecoverWithCredentials(InstallCredentials? installCredentials) =>
        ToLoginResult(await _context.CommandLauncher.RecoverWithCredentials(installCredentials));

    public override async Task<Result<LogoutError>> Logout()
    {
        // The legacy API offers no choice here: the application is notified, and allDevices is
        // false. The current API lets the caller decide on the devices.
        var result = await _context.CommandLauncher.Logout(silent: false, allDevices: false);
        return result.IsSuccessful
            ? Result<LogoutError>.Success()
            : Result<LogoutError>.Error(AuthenticationFlowUtils.ToLogoutError(result.ErrorValue.IdentityError));
    }

    /// <summary>
    /// Implements ISecurityChallengeResolver. A success holds security credentials, so the private
    /// ToLoginResult, which is for accounts, does not fit and the shared utility is called
    /// directly.
    /// </summary>
    public async Task<Result<SecurityLoginCredentials, LoginErrorInfo>> ResolveSecurityChallenge(
        SecurityChallengeInfo? securityChallengeInfo, LoginCredentials? loginCredentials) =>
        CheckNotDisposed()
            ? AuthenticationFlowUtils.ToLoginResult(await _context.ResolveSecurityChallenge(securityChallengeInfo, loginCredentials))
            : Result<SecurityLoginCredentials, LoginErrorInfo>.Error(new LoginErrorInfo(LoginError.Preconditions));

    /// <summary>
    /// Lets other components sign in an account that they have obtained by themselves. It returns
    /// nothing, so callers get no result to inspect.
    /// </summary>
    public void SaveAndSetSession(AccountDetails accountDetails) => _context.SaveAndSetSession(accountDetails);

    protected override void Dispose(bool disposing)
    {
        // The flag makes repeated calls harmless, since the context is disposed of only on the
        // first. It is set after the context's Dispose returns, so it stays false if that throws.
        if (disposing && !_isDisposed)
        {
            _context.Dispose();
            _isDisposed = true;
        }
    }

    private static Result<AccountDetails, LoginErrorInfo> ToLoginResult(Result<AccountDetails, IdentityErrorInfo> result) =>
        AuthenticationFlowUtils.ToLoginResult(result);

    /// <summary>
    /// With no argument the error is Preconditions, the usual answer to a failed check.
    /// LoginExisting passes NoLoginAvailable instead.
    /// </summary>
    private static Result<AccountDetails, LoginErrorInfo> CreateError(LoginError error = LoginError.Preconditions) =>
        Result<AccountDetails, LoginErrorInfo>.Error(new LoginErrorInfo(error));

    /// <summary>
    /// True while the flow is usable: the check passes when the flag is false.
    /// </summary>
    private bool CheckNotDisposed() => Preconditions.False(_isDisposed, "isDisposed");

    private bool CheckPreconditions(object? argument, string name)
    {
        // Runs both checks before reading the outcome, so a disposed flow does not hide a null
        // argument. The name identifies the argument in the check.
        var checks = default(MultiPreconditions);
        checks.False(_isDisposed, "isDisposed");
        checks.NotNull(argument, name);
        return checks.IsSuccessful;
    }
}
