using Quenza.Core.Util;
using Quenza.Qdk.Services.Identity;

namespace Quenza.Authentication.V2;

/// <summary>
/// How players sign in, change what they sign in with, and sign out. Each operation ends with a result; what it needs to ask goes to the host's
/// callbacks.
/// </summary>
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
    /// <param name="frictionlessRecoveryEnabled">Whether to look first for a login that the player has anyway.</param>
    public abstract Task<Result<AccountDetails, IdentityErrorInfo>> Login(bool frictionlessRecoveryEnabled);

    public abstract Task<Result<AccountDetails, IdentityErrorInfo>> CreateAnonymousAccount();

    /// <summary>Gets a new token for the account that was used last.</summary>
    public abstract Task<Result<AccountDetails, IdentityErrorInfo>> RefreshLogin();

    public abstract Task<Result<AccountDetails, IdentityErrorInfo>> LoginWith(
        AuthenticationMethod authenticationMethod, bool createGameAccountIfNotFound);

    public abstract Task<Result<AccountDetails, IdentityErrorInfo>> LoginWith(AccountDetails? accountDetails);

    public abstract Task<Result<AccountDetails, IdentityErrorInfo>> LoginWith(SsoToken? ssoToken, bool createGameAccountIfNotFound);

    public abstract Task<Result<AccountDetails, IdentityErrorInfo>> LoginWith(
        LoginCredentials? loginCredentials, bool createGameAccountIfNotFound);

    /// <summary>Adds a login to the account. When another account has it, the player chooses between the two.</summary>
    public abstract Task<Result<AccountDetails, IdentityErrorInfo>> Attach(AuthenticationMethod authenticationMethod);

    /// <inheritdoc cref="Attach"/>
    public abstract Task<Result<AccountDetails, IdentityErrorInfo>> AttachWith(SsoToken? ssoToken);

    public abstract Task<Result<AccountDetails, IdentityErrorInfo>> ImpersonateAccount(AccountImpersonated? accountImpersonated);

    public abstract Task<Result<AccountDetails, IdentityErrorInfo>> RecoverAnonymousAccount(InstallCredentials? installCredentials);

    public abstract Task<Result<AccountDetails, IdentityErrorInfo>> InitiateEmailUpdate();

    public abstract Task<Result<AccountDetails, IdentityErrorInfo>> InitiateEmailVerification();

    /// <summary>Takes over what has changed about the account elsewhere.</summary>
    public abstract Task<Result<AccountDetails, IdentityErrorInfo>> FetchAccountDetails(InstallCredentials? installCredentials);

    public abstract Task<Result<AccountDetails, IdentityErrorInfo>> AttributeEmail();

    public abstract EmailAttributionState GetEmailAttributionState();

    public abstract Task<Result<IdentityErrorInfo>> Logout(bool allDevices);

    public abstract Task<Result<AccountDetails, IdentityErrorInfo>> Detach(AuthenticationMethod authenticationMethod);

    /// <summary>Ends the sessions of the account on all devices but this.</summary>
    public abstract Task<Result<AccountDetails, IdentityErrorInfo>> InvalidateTokens();

    protected abstract void Dispose(bool disposing);
}
