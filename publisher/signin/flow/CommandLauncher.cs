/*
 * Gives the sign-in code one place from which to start commands. Each call creates a command for
 * its arguments and executes it with the one context that the launcher received, so no command
 * object is used twice. The two AuthenticationFlow classes get here through their context's
 * CommandLauncher and either pass the results on or convert them to the legacy error types.
 */
using Quenza.Core.Util;
using Quenza.Qdk.Services.Identity;

namespace Quenza.Authentication.Command;

/// <summary>Runs the commands of the sign-in flow.</summary>
public sealed partial class CommandLauncher(AuthenticationFlowContext context)
{
    /// <summary>
    /// Both arguments may be null. The flows pass null for both to create an account that has no
    /// login yet.
    /// </summary>
    public Task<Result<AccountDetails, IdentityErrorInfo>> CreateNewAccount(
        LoginCredentials? loginCredentials, SecurityLoginCredentials? securityLoginCredentials) =>
        new CreateNewAccountCommand(loginCredentials, securityLoginCredentials).Execute(context);

    /// <summary>
    /// The credentials are required here, whereas the e-mail variant below accepts null. A login
    /// with an SSO token arrives here once ToCredentials has wrapped the token.
    /// </summary>
    public Task<Result<AccountDetails, IdentityErrorInfo>> CreateOrRecoverAccount(
        LoginCredentials loginCredentials, bool createGameAccountIfNotFound) =>
        new CreateOrRecoverAccountCommand(loginCredentials, createGameAccountIfNotFound).Execute(context);

    public Task<Result<AccountDetails, IdentityErrorInfo>> CreateOrRecoverAccountWithEmail(
        LoginCredentials? loginCredentials, bool createGameAccountIfNotFound) =>
        new CreateOrRecoverAccountWithEmailCommand(loginCredentials, createGameAccountIfNotFound).Execute(context);

    public Task<Result<AccountDetails, IdentityErrorInfo>> FrictionlessAuthentication() =>
        new FrictionlessAuthenticationCommand().Execute(context);

    public Task<Result<AccountDetails, IdentityErrorInfo>> Login(AuthenticationMethod authMethod, bool createGameAccountIfNotFound) =>
        new LoginCommand(authMethod, createGameAccountIfNotFound).Execute(context);

    /// <summary>
    /// The flows call this with the last used account or one that the application supplies, and
    /// with null for the security credentials, as no challenge has been resolved at that point.
    /// </summary>
    public Task<Result<AccountDetails, IdentityErrorInfo>> LoginAccount(
        AccountDetails? accountToLogin, SecurityLoginCredentials? securityLoginCredentials) =>
        new LoginAccountCommand(accountToLogin, securityLoginCredentials).Execute(context);

    public Task<Result<AccountDetails, IdentityErrorInfo>> RecoverExistingAccount(
        LoginCredentials? loginCredentials, SecurityLoginCredentials? securityLoginCredentials, bool createGameAccountIfNotFound) =>
        new RecoverExistingAccountCommand(loginCredentials, securityLoginCredentials, createGameAccountIfNotFound).Execute(context);

    public Task<Result<AccountDetails, IdentityErrorInfo>> RecoverWithCredentials(InstallCredentials? installCredentials) =>
        new RecoverWithCredentialsCommand(installCredentials).Execute(context);

    public Task<Result<AccountDetails, IdentityErrorInfo>> Impersonate(AccountImpersonated? account) =>
        new ImpersonateCommand(account).Execute(context);

    public Task<Result<AccountDetails, IdentityErrorInfo>> FetchAccountDetails(LoginCredentials? loginCredentials) =>
        new FetchAccountDetailsCommand(loginCredentials).Execute(context);

    /// <summary>
    /// The current API passes true for saveNewToken.
    /// </summary>
    public Task<Result<AccountDetails, IdentityErrorInfo>> InvalidateTokens(bool saveNewToken) =>
        new InvalidateTokensCommand(saveNewToken).Execute(context);

    /// <param name="silent">Whether to suppress the notification to the application.</param>
    public async Task<Result<IdentityErrorInfo>> Logout(bool silent, bool allDevices)
    {
        // Awaited, unlike the other commands, because the outcome has to be inspected. A success
        // is replaced by a plain one that holds no value, while a failure is returned with its
        // error intact.
        var result = await new LogoutCommand(silent, allDevices).Execute(context);
        return result.IsSuccessful ? Result<IdentityErrorInfo>.Success() : result;
    }

    /// <summary>
    /// The answer to a challenge is a set of security credentials, not an account, so a success
    /// here does not by itself yield an AccountDetails.
    /// </summary>
    public Task<Result<SecurityLoginCredentials, IdentityErrorInfo>> ResolveSecurityChallenge(
        SecurityChallengeInfo? securityChallengeInfo, LoginCredentials? loginCredentials) =>
        new ResolveSecurityChallengeCommand(securityChallengeInfo, loginCredentials).Execute(context);

    public Task<Result<SecurityLoginCredentials, IdentityErrorInfo>> ResolveEmailAuthSecurityChallenge(string? email) =>
        new ResolveEmailAuthSecurityChallengeCommand(email).Execute(context);
}
