using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;

namespace Quenza.Qdk.Services.Identity;

/// <summary>The publisher's identity service, which manages accounts, their logins and their tokens.</summary>
/// <remarks>
/// Operations never throw exceptions. Each operation ends with a result, even after an error. Operations that were added later are virtual,
/// and return an error unless they are overridden.
/// </remarks>
public abstract class IdentityServiceBase
{
    private const string NotImplementedMessage =
        "defined in the base class for backwards compatibility, is not truly implemented in the base class";

    /// <summary>Creates an account. Without a login, the account is anonymous.</summary>
    public abstract Task<Result<AccountCreated, IdentityServiceError>> Create(
        LoginCredentials? loginCredentials,
        string? locale,
        bool? marketingOptIn,
        IReadOnlyDictionary<AdvertisementIdentitifer, string>? advertisementIdentifiers,
        SecurityLoginCredentials? securityLoginCredentials,
        IReadOnlyDictionary<string, string>? customAttributes);

    /// <summary>Creates an account for a player who is about to sign in on a web page.</summary>
    public abstract Task<Result<AccountCreated, IdentityServiceError>> PreauthAccountCreate(string? locale);

    /// <summary>Returns the existing account that owns a login, with new credentials for this installation.</summary>
    public abstract Task<Result<AccountCreated, IdentityServiceError>> Recover(
        LoginCredentials? loginCredentials,
        string? locale,
        bool? marketingOptIn,
        IReadOnlyDictionary<AdvertisementIdentitifer, string>? advertisementIdentifiers,
        SecurityLoginCredentials? securityLoginCredentials,
        IReadOnlyDictionary<string, string>? customAttributes);

    /// <summary>Adds a login to the signed-in account.</summary>
    public abstract Task<Result<AccountUpdated, IdentityServiceError>> Attach(
        InstallCredentials? installCredentials,
        LoginCredentials? loginCredentials,
        string? locale,
        bool? marketingOptIn,
        SecurityLoginCredentials? securityLoginCredentials,
        IReadOnlyDictionary<string, string>? customAttributes);

    /// <summary>Exchanges an installation's token for a new one, even if the token has expired.</summary>
    public abstract Task<Result<AccountUpdated, IdentityServiceError>> RefreshToken(
        InstallCredentials? credentials,
        string? tokenValue,
        SecurityLoginCredentials? securityLoginCredentials,
        string? ssoTokenValue,
        IReadOnlyDictionary<string, string>? customAttributes);

    /// <summary>Returns a token for another player's account. Requires special permissions.</summary>
    public abstract Task<Result<AccountImpersonated, IdentityServiceError>> Impersonate(Pid playerId);

    /// <summary>Sends an authentication code to an e-mail address.</summary>
    public abstract Task<Result<VerificationMethod, IdentityServiceError>> RequestAuthCode(
        LoginCredentials? loginCredentials, string? locale, AuthContext? authContext);

    /// <summary>Sends a code or a link to verify the e-mail address of the signed-in account.</summary>
    public abstract Task<Result<VerificationMethod, IdentityServiceError>> VerifyAccount(
        LoginCredentials? loginCredentials, string? locale, string? ssoTokenValue);

    /// <summary>Returns information about the account that a login belongs to. The account is not changed.</summary>
    public abstract Task<Result<AccountInfo, IdentityServiceError>> Info(
        LoginCredentials? loginCredentials, IReadOnlyDictionary<string, string>? customAttributes);

    /// <summary>Returns whether a login belongs to a user account.</summary>
    public abstract Task<Result<bool, IdentityServiceError>> UserAccountExists(LoginCredentials? loginCredentials);

    /// <summary>Returns whether a login has an account in this application.</summary>
    public abstract Task<Result<bool, IdentityServiceError>> GameAccountExists(LoginCredentials? loginCredentials);

    /// <summary>Returns the game account for each login, or null for a login without an account.</summary>
    public abstract Task<Result<IReadOnlyDictionary<LoginCredentials, GameAccount?>, IdentityServiceError>> GameAccountsFromLoginCredentials(
        IReadOnlySet<LoginCredentials>? loginCredentials);

    /// <summary>Starts changing the signed-in player's e-mail address by sending a code to the new address.</summary>
    public abstract Task<Result<IdentityServiceError>> UpdateEmail(
        LoginCredentials? loginCredentials, InstallCredentials? installCredentials);

    /// <summary>Changes the player's e-mail address, using the code sent by <see cref="UpdateEmail"/>.</summary>
    public abstract Task<Result<AccountUpdated, IdentityServiceError>> ConfirmUpdateEmail(
        LoginCredentials? loginCredentials, InstallCredentials? installCredentials, IReadOnlyDictionary<string, string>? customAttributes);

    /// <summary>Creates an account for a player who has a login from the previous account system.</summary>
    public abstract Task<Result<AccountCreated, IdentityServiceError>> Migrate(
        LoginCredentials? loginCredentials,
        string? locale,
        IReadOnlyList<LoginCredentials>? externalLogins,
        bool partialFacebookMigrationEnabled,
        SecurityLoginCredentials? securityLoginCredentials,
        IReadOnlyDictionary<string, string>? customAttributes);

    /// <summary>
    /// Migrates an account like <see cref="Migrate"/>, but authorises the request with a session other than the current one.
    /// </summary>
    public virtual Task<Result<AccountCreated, IdentityServiceError>> MigrateWithSession(
        LoginCredentials? loginCredentials,
        string? locale,
        IReadOnlyList<LoginCredentials>? externalLogins,
        bool partialFacebookMigrationEnabled,
        SecurityLoginCredentials? securityLoginCredentials,
        IReadOnlyDictionary<string, string>? customAttributes,
        ServiceSession? session) =>
        CreateNotImplementedError<AccountCreated>("Migrate with override session,");

    /// <summary>Converts an account back to the previous account system (Draft 5).</summary>
    public abstract Task<Result<Draft5Account, IdentityServiceError>> RollbackQISToDraft5(string? qisToken, string? password);

    /// <summary>Finds the existing account for a login and converts it to an account in this service.</summary>
    public abstract Task<Result<AccountCreated, IdentityServiceError>> RecoverAndMigrate(
        LoginCredentials? loginCredentials,
        string? locale,
        SecurityLoginCredentials? securityLoginCredentials,
        IReadOnlyDictionary<string, string>? customAttributes);

    /// <summary>Returns the existing anonymous account of this installation.</summary>
    public abstract Task<Result<AccountCreated, IdentityServiceError>> RecoverWithCredentials(
        InstallCredentials? installCredentials, IReadOnlyDictionary<string, string>? customAttributes);

    /// <summary>Starts a sign-in on a web page. Returns the page's URL and the credentials for requesting the outcome.</summary>
    public virtual Task<Result<WebAuthDetails, IdentityServiceError>> WebAuthInitialize(
        string? preAuthTokenValue,
        string? qisTokenValue,
        LoginCredentials? platformLogin,
        LoginCredentials? sessionCredentials,
        string? ssoTokenValue,
        string? locale) =>
        CreateNotImplementedError<WebAuthDetails>("WebAuthInitialize");

    /// <summary>Returns the URL of a web page where the player can manage their account.</summary>
    public virtual Task<Result<WebAuthDetails, IdentityServiceError>> WebAccountManageInitialize(
        string? preAuthTokenValue, string? qisTokenValue, string? locale) =>
        CreateNotImplementedError<WebAuthDetails>("AccountManageInitialize");

    /// <summary>Returns the account of the player who has signed in on the web page of <see cref="WebAuthInitialize"/>.</summary>
    /// <remarks>Returns an error if the player has not finished signing in.</remarks>
    public virtual Task<Result<AccountCreated, IdentityServiceError>> WebAuthComplete(LoginCredentials? sessionCredentials) =>
        CreateNotImplementedError<AccountCreated>("WebAuthComplete,");

    /// <summary>Requests a code that the player enters on another device to link their account with this device.</summary>
    public virtual Task<Result<LinkingCodeDetails, IdentityServiceError>> RequestLinkingCode() =>
        CreateNotImplementedError<LinkingCodeDetails>("RequestLinkingCode,");

    /// <summary>
    /// Returns the linked account after the player has entered the code of <see cref="RequestLinkingCode"/> on another device.
    /// </summary>
    /// <remarks>Returns an error if the player has not entered the code yet.</remarks>
    public virtual Task<Result<AccountUpdated, IdentityServiceError>> LinkingCodeComplete(LoginCredentials? sessionCredentials) =>
        CreateNotImplementedError<AccountUpdated>("LinkingFlowComplete,");

    /// <summary>Invalidates the code of <see cref="RequestLinkingCode"/>.</summary>
    public virtual Task<Result<IdentityServiceError>> LinkingCodeCancel(LoginCredentials? sessionCredentials) =>
        Task.FromResult(Result<IdentityServiceError>.Error(null!, $"LinkingCodeCancel, {NotImplementedMessage}"));

    /// <summary>Starts verifying that an e-mail address belongs to the player.</summary>
    public virtual Task<Result<InitEmailAuthResult, IdentityServiceError>> InitEmailAuth(
        string? email, string? locale, string? captchaToken, AuthContext? authContext, bool requireVerification) =>
        CreateNotImplementedError<InitEmailAuthResult>("InitEmailAuth,");

    /// <summary>Exchanges the code from an e-mail for a token that proves that the address belongs to the player.</summary>
    public virtual Task<Result<VerifyEmailAuthResult, IdentityServiceError>> VerifyEmailAuth(
        string? email, string? authCode, string? locale) =>
        CreateNotImplementedError<VerifyEmailAuthResult>("VerifyEmailAuth,");

    /// <summary>Marks an e-mail address as confirmed by the player for use in this game.</summary>
    public virtual Task<Result<AccountInfo, IdentityServiceError>> AttributeEmail(long gameAccountId, string? email, string? locale) =>
        CreateNotImplementedError<AccountInfo>("AttributeEmail,");

    /// <summary>Removes a login from an account.</summary>
    public virtual Task<Result<AccountUpdated, IdentityServiceError>> DetachLogin(
        long gameAccountId, AuthenticationMethod authMethod, InstallCredentials? installCredentials, string? locale) =>
        CreateNotImplementedError<AccountUpdated>("DetachLogin,");

    /// <summary>Ends all sessions of the account on all devices, and returns a new token for this installation.</summary>
    public virtual Task<Result<AccountUpdated, IdentityServiceError>> Invalidate(InstallCredentials? installCredentials, string? locale) =>
        CreateNotImplementedError<AccountUpdated>("Invalidate,");

    private static Task<Result<T, IdentityServiceError>> CreateNotImplementedError<T>(string operation) =>
        Task.FromResult(Result<T, IdentityServiceError>.Error(null!, $"{operation} {NotImplementedMessage}"));
}
