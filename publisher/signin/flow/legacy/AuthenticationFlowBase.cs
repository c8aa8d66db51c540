using Quenza.Core.Util;
using Quenza.Qdk.Services.Identity;

namespace Quenza.Authentication;

/// <summary>How players sign in and out, with the older error types.</summary>
public abstract class AuthenticationFlowBase : IDisposable
{
    public abstract IReadOnlyList<LoginChannelBase> LoginChannels { get; }

    /// <summary>The account that is signed in.</summary>
    public abstract AccountDetails? Account { get; }

    public void Dispose()
    {
        Dispose(true);
        GC.SuppressFinalize(this);
    }

    /// <summary>Signs in the account that was used last, or begins with a new one.</summary>
    public abstract Task<Result<AccountDetails, LoginErrorInfo>> Login(bool frictionlessRecover);

    public abstract Task<Result<AccountDetails, LoginErrorInfo>> Login(AccountDetails? accountDetails);

    public abstract Task<Result<AccountDetails, LoginErrorInfo>> Login(
        AuthenticationMethod authenticationMethod, bool createGameAccountIfNotFound);

    public abstract Task<Result<AccountDetails, LoginErrorInfo>> Login(SsoToken? ssoToken, bool createGameAccountIfNotFound);

    public abstract Task<Result<AccountDetails, LoginErrorInfo>> Login(LoginCredentials? loginCredentials, bool createGameAccountIfNotFound);

    public abstract Task<Result<AccountDetails, LoginErrorInfo>> LoginNew(bool frictionlessRecover);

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
