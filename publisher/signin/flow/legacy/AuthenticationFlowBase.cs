using Quenza.Core.Util;
using Quenza.Qdk.Services.Identity;

namespace Quenza.Authentication;

/// <summary>Signs players in and out. Part of the legacy API.</summary>
public abstract class AuthenticationFlowBase : IDisposable
{
    public abstract IReadOnlyList<LoginChannelBase> LoginChannels { get; }

    /// <summary>The signed-in account, or null if no player is signed in.</summary>
    public abstract AccountDetails? Account { get; }

    public void Dispose()
    {
        Dispose(true);
        GC.SuppressFinalize(this);
    }

    /// <summary>Signs in to the most recently used account, or creates a new one.</summary>
    /// <param name="frictionlessRecover">Whether to look for an existing login that needs no UI before creating an account.</param>
    public abstract Task<Result<AccountDetails, LoginErrorInfo>> Login(bool frictionlessRecover);

    public abstract Task<Result<AccountDetails, LoginErrorInfo>> Login(AccountDetails? accountDetails);

    public abstract Task<Result<AccountDetails, LoginErrorInfo>> Login(
        AuthenticationMethod authenticationMethod, bool createGameAccountIfNotFound);

    public abstract Task<Result<AccountDetails, LoginErrorInfo>> Login(SsoToken? ssoToken, bool createGameAccountIfNotFound);

    public abstract Task<Result<AccountDetails, LoginErrorInfo>> Login(
        LoginCredentials? loginCredentials, bool createGameAccountIfNotFound);

    /// <summary>Creates a new account.</summary>
    /// <param name="frictionlessRecover">Whether to look for an existing login that needs no UI before creating an account.</param>
    public abstract Task<Result<AccountDetails, LoginErrorInfo>> LoginNew(bool frictionlessRecover);

    /// <summary>Signs in to the most recently used account. Fails if there is none.</summary>
    public abstract Task<Result<AccountDetails, LoginErrorInfo>> LoginExisting();

    public abstract Task<Result<AccountDetails, Either<AttachConflict, LoginErrorInfo>>> Attach(AuthenticationMethod authenticationMethod);

    public abstract Task<Result<AccountDetails, Either<AttachConflict, LoginErrorInfo>>> Attach(SsoToken? ssoToken);

    public abstract Task<Result<AccountDetails, ImpersonateError>> Impersonate(AccountImpersonated? accountImpersonated);

    public abstract Task<Result<AccountDetails, LoginErrorInfo>> RecoverWithCredentials(InstallCredentials? installCredentials);

    public abstract Task<Result<AccountDetails, Either<AttachConflict, LoginErrorInfo>>> UpdateEmail();

    public abstract Task<Result<AccountDetails, VerifyErrorInfo>> VerifyAccount();

    public abstract Task<Result<LogoutError>> Logout();

    protected abstract void Dispose(bool disposing);
}
