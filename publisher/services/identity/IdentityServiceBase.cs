using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;

namespace Quenza.Qdk.Services.Identity;

/// <summary>
/// The publisher's identity service: accounts, the logins with which they are found again, and tokens. Nothing throws; an operation ends with
/// a result, whatever goes wrong. Those that came later answer here that they are missing.
/// </summary>
public abstract class IdentityServiceBase
{
    private const string NotHere = "defined in the base class for backwards compatibility, is not truly implemented in the base class";

    /// <summary>Makes an account, an anonymous one without a login.</summary>
    public abstract Task<Result<AccountCreated, IdentityServiceError>> Create(
        LoginCredentials? loginCredentials,
        string? locale,
        bool? marketingOptIn,
        IReadOnlyDictionary<AdvertisementIdentitifer, string>? advertisementIdentifiers,
        SecurityLoginCredentials? securityLoginCredentials,
        IReadOnlyDictionary<string, string>? customAttributes);

    /// <summary>Makes an account for a player who is about to sign in on a page.</summary>
    public abstract Task<Result<AccountCreated, IdentityServiceError>> PreauthAccountCreate(string? locale);

    /// <summary>Finds the account of a login again.</summary>
    public abstract Task<Result<AccountCreated, IdentityServiceError>> Recover(
        LoginCredentials? loginCredentials,
        string? locale,
        bool? marketingOptIn,
        IReadOnlyDictionary<AdvertisementIdentitifer, string>? advertisementIdentifiers,
        SecurityLoginCredentials? securityLoginCredentials,
        IReadOnlyDictionary<string, string>? customAttributes);

    /// <summary>Adds a login to the account that is signed in.</summary>
    public abstract Task<Result<AccountUpdated, IdentityServiceError>> Attach(
        InstallCredentials? installCredentials,
        LoginCredentials? loginCredentials,
        string? locale,
        bool? marketingOptIn,
        SecurityLoginCredentials? securityLoginCredentials,
        IReadOnlyDictionary<string, string>? customAttributes);

    /// <summary>Exchanges the token of an installation, also an expired one, for a new one.</summary>
    public abstract Task<Result<AccountUpdated, IdentityServiceError>> RefreshToken(
        InstallCredentials? credentials,
        string? tokenValue,
        SecurityLoginCredentials? securityLoginCredentials,
        string? ssoTokenValue,
        IReadOnlyDictionary<string, string>? customAttributes);

    /// <summary>Gives a token for somebody else's account, to those who may.</summary>
    public abstract Task<Result<AccountImpersonated, IdentityServiceError>> Impersonate(Pid playerId);

    /// <summary>Sends a code to an e-mail address.</summary>
    public abstract Task<Result<VerificationMethod, IdentityServiceError>> RequestAuthCode(
        LoginCredentials? loginCredentials, string? locale, AuthContext? authContext);

    /// <summary>Sends a code or a link that verifies the e-mail address of the account that is signed in.</summary>
    public abstract Task<Result<VerificationMethod, IdentityServiceError>> VerifyAccount(
        LoginCredentials? loginCredentials, string? locale, string? ssoTokenValue);

    /// <summary>The account of a login as it is.</summary>
    public abstract Task<Result<AccountInfo, IdentityServiceError>> Info(
        LoginCredentials? loginCredentials, IReadOnlyDictionary<string, string>? customAttributes);

    /// <summary>Whether a login belongs to a person.</summary>
    public abstract Task<Result<bool, IdentityServiceError>> UserAccountExists(LoginCredentials? loginCredentials);

    /// <summary>Whether a login has an account in this app.</summary>
    public abstract Task<Result<bool, IdentityServiceError>> GameAccountExists(LoginCredentials? loginCredentials);

    /// <summary>The accounts of several logins.</summary>
    public abstract Task<Result<IReadOnlyDictionary<LoginCredentials, GameAccount?>, IdentityServiceError>> GameAccountsFromLoginCredentials(
        IReadOnlySet<LoginCredentials>? loginCredentials);

    /// <summary>Sends a code to the address that shall replace that of the person who is signed in.</summary>
    public abstract Task<Result<IdentityServiceError>> UpdateEmail(
        LoginCredentials? loginCredentials, InstallCredentials? installCredentials);

    /// <summary>Replaces the address with the help of that code.</summary>
    public abstract Task<Result<AccountUpdated, IdentityServiceError>> ConfirmUpdateEmail(
        LoginCredentials? loginCredentials, InstallCredentials? installCredentials, IReadOnlyDictionary<string, string>? customAttributes);

    /// <summary>Brings a player here who is known by an older login.</summary>
    public abstract Task<Result<AccountCreated, IdentityServiceError>> Migrate(
        LoginCredentials? loginCredentials,
        string? locale,
        IReadOnlyList<LoginCredentials>? externalLogins,
        bool partialFacebookMigrationEnabled,
        SecurityLoginCredentials? securityLoginCredentials,
        IReadOnlyDictionary<string, string>? customAttributes);

    /// <summary>As <see cref="Migrate"/>, in the name of another session than the one that is open.</summary>
    public virtual Task<Result<AccountCreated, IdentityServiceError>> MigrateWithSession(
        LoginCredentials? loginCredentials,
        string? locale,
        IReadOnlyList<LoginCredentials>? externalLogins,
        bool partialFacebookMigrationEnabled,
        SecurityLoginCredentials? securityLoginCredentials,
        IReadOnlyDictionary<string, string>? customAttributes,
        ServiceSession? session) =>
        Missing<AccountCreated>("Migrate with override session,");

    /// <summary>Turns an account back to the older kind.</summary>
    public abstract Task<Result<Draft5Account, IdentityServiceError>> RollbackQISToDraft5(string? qisToken, string? password);

    /// <summary>Finds the account of a login again and brings it here.</summary>
    public abstract Task<Result<AccountCreated, IdentityServiceError>> RecoverAndMigrate(
        LoginCredentials? loginCredentials,
        string? locale,
        SecurityLoginCredentials? securityLoginCredentials,
        IReadOnlyDictionary<string, string>? customAttributes);

    /// <summary>Finds the anonymous account of this installation again.</summary>
    public abstract Task<Result<AccountCreated, IdentityServiceError>> RecoverWithCredentials(
        InstallCredentials? installCredentials, IReadOnlyDictionary<string, string>? customAttributes);

    /// <summary>Opens a page on which a player signs in.</summary>
    public virtual Task<Result<WebAuthDetails, IdentityServiceError>> WebAuthInitialize(
        string? preAuthTokenValue,
        string? qisTokenValue,
        LoginCredentials? platformLogin,
        LoginCredentials? sessionCredentials,
        string? ssoTokenValue,
        string? locale) =>
        Missing<WebAuthDetails>("WebAuthInitialize");

    /// <summary>Opens a page on which a player looks after his account.</summary>
    public virtual Task<Result<WebAuthDetails, IdentityServiceError>> WebAccountManageInitialize(
        string? preAuthTokenValue, string? qisTokenValue, string? locale) =>
        Missing<WebAuthDetails>("AccountManageInitialize");

    /// <summary>The account with which a player has signed in on such a page.</summary>
    public virtual Task<Result<AccountCreated, IdentityServiceError>> WebAuthComplete(LoginCredentials? sessionCredentials) =>
        Missing<AccountCreated>("WebAuthComplete,");

    /// <summary>A code that a player enters on another device to link his account with this one.</summary>
    public virtual Task<Result<LinkingCodeDetails, IdentityServiceError>> RequestLinkingCode() =>
        Missing<LinkingCodeDetails>("RequestLinkingCode,");

    /// <summary>The account once the code has been entered.</summary>
    public virtual Task<Result<AccountUpdated, IdentityServiceError>> LinkingCodeComplete(LoginCredentials? sessionCredentials) =>
        Missing<AccountUpdated>("LinkingFlowComplete,");

    /// <summary>Makes the code worthless.</summary>
    public virtual Task<Result<IdentityServiceError>> LinkingCodeCancel(LoginCredentials? sessionCredentials) =>
        Task.FromResult(Result<IdentityServiceError>.Error(null!, $"LinkingCodeCancel, {NotHere}"));

    /// <summary>Begins to find out whether an e-mail address is the player's.</summary>
    public virtual Task<Result<InitEmailAuthResult, IdentityServiceError>> InitEmailAuth(
        string? email, string? locale, string? captchaToken, AuthContext? authContext, bool requireVerification) =>
        Missing<InitEmailAuthResult>("InitEmailAuth,");

    /// <summary>Exchanges an e-mailed code for a token that proves the address.</summary>
    public virtual Task<Result<VerifyEmailAuthResult, IdentityServiceError>> VerifyEmailAuth(
        string? email, string? authCode, string? locale) =>
        Missing<VerifyEmailAuthResult>("VerifyEmailAuth,");

    /// <summary>Notes that an address is that of this game's player.</summary>
    public virtual Task<Result<AccountInfo, IdentityServiceError>> AttributeEmail(long gameAccountId, string? email, string? locale) =>
        Missing<AccountInfo>("AttributeEmail,");

    /// <summary>Takes a login off an account.</summary>
    public virtual Task<Result<AccountUpdated, IdentityServiceError>> DetachLogin(
        long gameAccountId, AuthenticationMethod authMethod, InstallCredentials? installCredentials, string? locale) =>
        Missing<AccountUpdated>("DetachLogin,");

    /// <summary>Ends all sessions of the account on all devices, and gives this one a new token.</summary>
    public virtual Task<Result<AccountUpdated, IdentityServiceError>> Invalidate(InstallCredentials? installCredentials, string? locale) =>
        Missing<AccountUpdated>("Invalidate,");

    private static Task<Result<T, IdentityServiceError>> Missing<T>(string operation) =>
        Task.FromResult(Result<T, IdentityServiceError>.Error(null!, $"{operation} {NotHere}"));
}
