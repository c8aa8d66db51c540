using Quenza.Core.Util;
using Quenza.Qdk.Services.Identity;

namespace Quenza.Authentication.V2;

/// <summary>Signs players in and out, and changes the logins of their account.</summary>
/// <remarks>Each operation returns a result. Prompts for the player go to the application's callbacks.</remarks>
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
    /// <param name="frictionlessRecoveryEnabled">Whether to look for an existing login that needs no UI before creating an account.</param>
    public abstract Task<Result<AccountDetails, IdentityErrorInfo>> Login(bool frictionlessRecoveryEnabled);

    public abstract Task<Result<AccountDetails, IdentityErrorInfo>> CreateAnonymousAccount();

    /// <summary>Renews the token of the most recently used account. Fails if there is none.</summary>
    public abstract Task<Result<AccountDetails, IdentityErrorInfo>> RefreshLogin();

    public abstract Task<Result<AccountDetails, IdentityErrorInfo>> LoginWith(
        AuthenticationMethod authenticationMethod, bool createGameAccountIfNotFound);

    public abstract Task<Result<AccountDetails, IdentityErrorInfo>> LoginWith(AccountDetails? accountDetails);

    public abstract Task<Result<AccountDetails, IdentityErrorInfo>> LoginWith(SsoToken? ssoToken, bool createGameAccountIfNotFound);

    public abstract Task<Result<AccountDetails, IdentityErrorInfo>> LoginWith(
        LoginCredentials? loginCredentials, bool createGameAccountIfNotFound);

    /// <summary>
    /// Adds a login to the signed-in account. If another account owns the login, the player chooses between the two accounts.
    /// </summary>
    public abstract Task<Result<AccountDetails, IdentityErrorInfo>> Attach(AuthenticationMethod authenticationMethod);

    /// <inheritdoc cref="Attach"/>
    public abstract Task<Result<AccountDetails, IdentityErrorInfo>> AttachWith(SsoToken? ssoToken);

    public abstract Task<Result<AccountDetails, IdentityErrorInfo>> ImpersonateAccount(AccountImpersonated? accountImpersonated);

    public abstract Task<Result<AccountDetails, IdentityErrorInfo>> RecoverAnonymousAccount(InstallCredentials? installCredentials);

    public abstract Task<Result<AccountDetails, IdentityErrorInfo>> InitiateEmailUpdate();

    public abstract Task<Result<AccountDetails, IdentityErrorInfo>> InitiateEmailVerification();

    /// <summary>Fetches the latest data of the signed-in account, including changes made on other devices.</summary>
    public abstract Task<Result<AccountDetails, IdentityErrorInfo>> FetchAccountDetails(InstallCredentials? installCredentials);

    /// <summary>Lets the player confirm or change the e-mail address to use in this game.</summary>
    public abstract Task<Result<AccountDetails, IdentityErrorInfo>> AttributeEmail();

    public abstract EmailAttributionState GetEmailAttributionState();

    public abstract Task<Result<IdentityErrorInfo>> Logout(bool allDevices);

    public abstract Task<Result<AccountDetails, IdentityErrorInfo>> Detach(AuthenticationMethod authenticationMethod);

    /// <summary>Ends the account's sessions on all other devices.</summary>
    public abstract Task<Result<AccountDetails, IdentityErrorInfo>> InvalidateTokens();

    protected abstract void Dispose(bool disposing);
}
