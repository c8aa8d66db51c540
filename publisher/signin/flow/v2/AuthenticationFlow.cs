/*
 * Signs players in and out for the current API. The methods check for disposal or null arguments
 * where needed and then return the task of a launcher command or of the context, without
 * converting its IdentityErrorInfo. The account and the last used one are kept by the shared
 * AuthenticationFlowContext, while this class adds only the disposal flag. Login prefers the last
 * used account, then frictionless authentication if allowed, then a new anonymous account. The
 * methods here are not async, so their checks run before the caller receives a task.
 */
using Quenza.Core.ErrorHandling;
using Quenza.Core.QLogger;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;
using Quenza.Qdk.Services.Identity;
using Quenza.Qdk.Services.Messaging;

namespace Quenza.Authentication.V2.Impl;

/// <inheritdoc/>
public sealed partial class AuthenticationFlow : AuthenticationFlowBase, ISecurityChallengeResolver, IAuthenticationStore
{
    /// <summary>
    /// Created with legacyAuthentication set to false. This class owns it and disposes of it, and
    /// the other part of the class works on the same instance.
    /// </summary>
    private readonly AuthenticationFlowContext _context;
    /// <summary>
    /// Read by CheckNotDisposed and CheckPreconditions, and set only after the context's Dispose
    /// has returned.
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
            legacyAuthentication: false);

    /// <summary>
    /// Makes a new copy at each read. A caller that keeps the list therefore holds a snapshot, and
    /// cannot change the context's list through it.
    /// </summary>
    public override IReadOnlyList<LoginChannelBase> LoginChannels => _context.LoginChannels.ToList().AsReadOnly();

    public override AccountDetails? Account => _context.Account;

    public override Task<Result<AccountDetails, IdentityErrorInfo>> Login(bool frictionlessRecoveryEnabled)
    {
        Log<AuthenticationFlow>.Trace("logging in default flow");
        if (!CheckNotDisposed())
        {
            return CreateError(IdentityErrorCategory.Login);
        }

        // The last used account wins over both other ways, so frictionlessRecoveryEnabled matters
        // only if there is none.
        if (_context.GetLastUsedAccount() is { } account)
        {
            return _context.CommandLauncher.LoginAccount(account, securityLoginCredentials: null);
        }

        // With no last used account, false leads to a new anonymous account and true to the
        // frictionless command. Unlike the legacy flow, this does not look at
        // HandleFrictionlessRecovery first.
        if (!frictionlessRecoveryEnabled)
        {
            return CreateAnonymousAccount();
        }

        Log<AuthenticationFlow>.Trace("attempting frictionless authentication");
        return _context.CommandLauncher.FrictionlessAuthentication();
    }

    /// <summary>
    /// Login also ends up here when there is no account to reuse and recovery is disabled, so a
    /// change affects both entry points.
    /// </summary>
    public override Task<Result<AccountDetails, IdentityErrorInfo>> CreateAnonymousAccount()
    {
        if (!CheckNotDisposed())
        {
            return CreateError(IdentityErrorCategory.Login);
        }

        Log<AuthenticationFlow>.Trace("Creating New Anonymous Account");
        // Null for both arguments means that the account is created without a login or an answer
        // to a security challenge.
        return _context.CommandLauncher.CreateNewAccount(loginCredentials: null, securityLoginCredentials: null);
    }

    public override Task<Result<AccountDetails, IdentityErrorInfo>> RefreshLogin()
    {
        Log<AuthenticationFlow>.Trace("logging in existing flow");
        if (!CheckNotDisposed())
        {
            return CreateError(IdentityErrorCategory.Login);
        }

        var account = _context.GetLastUsedAccount();
        // Does not fall back to a new account. A missing last used account gives
        // LoginNotAvailable, and a disposed flow gives Preconditions, so callers can tell the two
        // apart.
        return account == null ? CreateError(IdentityErrorCategory.Login, IdentityError.LoginNotAvailable) : LoginWith(account);
    }

    public override Task<Result<AccountDetails, IdentityErrorInfo>> LoginWith(
        AuthenticationMethod authenticationMethod, bool createGameAccountIfNotFound)
    {
        // Must come before the warning below, so that a disposed flow is refused without a
        // misleading message about the current account.
        if (!CheckNotDisposed())
        {
            return CreateError(IdentityErrorCategory.Login);
        }

        if (Account != null)
        {
            // This only warns the developers. The login continues, and replaces the current account.
            Log<AuthenticationFlow>.Error(
                "LoginWith({0}): Account exists and is currently being used. Use Attach(..) instead.", authenticationMethod);
        }

        return _context.CommandLauncher.Login(authenticationMethod, createGameAccountIfNotFound);
    }

    /// <summary>
    /// Accepts null and leaves it to the command. RefreshLogin uses this overload too, so the
    /// disposal check runs twice on that path.
    /// </summary>
    public override Task<Result<AccountDetails, IdentityErrorInfo>> LoginWith(AccountDetails? accountDetails) =>
        CheckNotDisposed()
            ? _context.CommandLauncher.LoginAccount(accountDetails, securityLoginCredentials: null)
            : CreateError(IdentityErrorCategory.Login);

    public override Task<Result<AccountDetails, IdentityErrorInfo>> LoginWith(SsoToken? ssoToken, bool createGameAccountIfNotFound)
    {
        Log<AuthenticationFlow>.Trace("logging in user account via sso token");
        // Covers disposal and a null token together, which makes the null-forgiving operator in
        // the last line of the method valid.
        if (!CheckPreconditions(ssoToken, "ssoToken"))
        {
            return CreateError(IdentityErrorCategory.Login);
        }

        if (Account != null)
        {
            // This only warns the developers. The login continues, and replaces the current account.
            Log<AuthenticationFlow>.Error(
                "LoginWith(SsoToken}): Account exists and is currently being used. Use AttachWith(SsoToken) instead.");
        }

        // The token becomes QuenzaSso credentials first, because the command knows only
        // LoginCredentials.
        return _context.CommandLauncher.CreateOrRecoverAccount(ToCredentials(ssoToken!), createGameAccountIfNotFound);
    }

    public override Task<Result<AccountDetails, IdentityErrorInfo>> LoginWith(
        LoginCredentials? loginCredentials, bool createGameAccountIfNotFound)
    {
        Log<AuthenticationFlow>.Trace("logging in user account via login credentials");
        // The context chooses how to log in with these credentials, whereas the token overload
        // names its command directly.
        return CheckPreconditions(loginCredentials, "loginCredentials")
            ? _context.LoginWith(loginCredentials!, createGameAccountIfNotFound)
            : CreateError(IdentityErrorCategory.Login);
    }

    /// <summary>
    /// Passes the argument on even if it is null, since the command's parameter allows that.
    /// </summary>
    public override Task<Result<AccountDetails, IdentityErrorInfo>> ImpersonateAccount(AccountImpersonated? accountImpersonated) =>
        _context.CommandLauncher.Impersonate(accountImpersonated);

    public override Task<Result<AccountDetails, IdentityErrorInfo>> RecoverAnonymousAccount(InstallCredentials? installCredentials) =>
        _context.CommandLauncher.RecoverWithCredentials(installCredentials);

    /// <summary>
    /// The caller decides whether the logout covers all devices. The application is notified in
    /// either case, as silent is false.
    /// </summary>
    public override Task<Result<IdentityErrorInfo>> Logout(bool allDevices) =>
        _context.CommandLauncher.Logout(silent: false, allDevices);

    public Task<Result<SecurityLoginCredentials, IdentityErrorInfo>> ResolveSecurityChallenge(
        SecurityChallengeInfo? securityChallengeInfo, LoginCredentials? loginCredentials)
    {
        // Builds its error by hand because CreateError yields results for AccountDetails, while a
        // success here holds SecurityLoginCredentials.
        if (!CheckNotDisposed())
        {
            var error = new IdentityErrorInfo(IdentityError.Preconditions, IdentityErrorCategory.SecurityChallenge);
            return Task.FromResult(Result<SecurityLoginCredentials, IdentityErrorInfo>.Error(error));
        }

        return _context.ResolveSecurityChallenge(securityChallengeInfo, loginCredentials);
    }

    /// <summary>
    /// Implements IAuthenticationStore, through which other components sign in an account they
    /// already hold. The context does the work, so Account reads from the same place.
    /// </summary>
    public void SaveAndSetSession(AccountDetails accountDetails) => _context.SaveAndSetSession(accountDetails);

    /// <summary>
    /// Puts the token in the place of the secret and leaves the identifier null, as a token comes
    /// without one. It is internal and static because the legacy flow calls it as well, so a change
    /// affects token logins and attaching in both APIs.
    /// </summary>
    internal static LoginCredentials ToCredentials(SsoToken token) => new(AuthenticationMethod.QuenzaSso, identifier: null, token.Token);

    protected override void Dispose(bool disposing)
    {
        // Only the first explicit disposal reaches the context. Later calls find the flag set and
        // do nothing.
        if (disposing && !_isDisposed)
        {
            _context.Dispose();
            _isDisposed = true;
        }
    }

    /// <summary>
    /// Wraps the error in a completed task, so methods that are not async can return it next to the
    /// tasks of commands. For example, CreateError(IdentityErrorCategory.Login) gives a
    /// Preconditions error in the Login category.
    /// </summary>
    private static Task<Result<AccountDetails, IdentityErrorInfo>> CreateError(
        IdentityErrorCategory category, IdentityError error = IdentityError.Preconditions) =>
        Task.FromResult(Result<AccountDetails, IdentityErrorInfo>.Error(new IdentityErrorInfo(error, category)));

    /// <summary>
    /// Reads as a positive condition: the result is true while the flag is false, so callers negate
    /// it to leave early.
    /// </summary>
    private bool CheckNotDisposed() => Preconditions.False(_isDisposed, "isDisposed");

    private bool CheckPreconditions(object? argument, string name)
    {
        // Both checks are made before the outcome is read, so one failure does not keep the other
        // from being examined.
        var checks = default(MultiPreconditions);
        checks.False(_isDisposed, "isDisposed");
        checks.NotNull(argument, name);
        return checks.IsSuccessful;
    }
}
