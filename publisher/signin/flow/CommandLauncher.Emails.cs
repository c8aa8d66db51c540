/*
 * Starts the commands that deal with e-mail addresses and verification codes. Each method builds a
 * new command object from its arguments, runs it at once with the context given to the launcher's
 * primary constructor, and returns the command's task as it is. Arguments are not checked here, so
 * a null that the signature allows reaches the command.
 */
using Quenza.Core.Util;
using Quenza.Qdk.Services.Identity;

namespace Quenza.Authentication.Command;

/// <content>Runs the commands for e-mail addresses and verification codes.</content>
public sealed partial class CommandLauncher
{
    public Task<Result<InitEmailAuthResult, IdentityErrorInfo>> InitEmailAuth(
        string? email, AuthContext authContext, string actionName, string? captchaToken) =>
        new InitEmailAuthCommand(email, authContext, actionName, captchaToken).Execute(context);

    /// <summary>Prompts for a code. Succeeds with null if the player cancels.</summary>
    public Task<Result<LoginCredentials?, IdentityErrorInfo>> PromptAuthCodeLoop(string emailAddress, AuthContext authContext) =>
        new PromptAuthCodeLoopCommand(emailAddress, authContext).Execute(context);

    /// <inheritdoc cref="PromptAuthCodeLoop"/>
    public Task<Result<LoginCredentials?, IdentityErrorInfo>> PromptConfirmAuthCodeLoop(string emailAddress) =>
        new PromptConfirmAuthCodeLoopCommand(emailAddress).Execute(context);

    /// <summary>
    /// Unlike the two prompts above, the success value is not nullable, so callers have no null to
    /// read as a cancellation.
    /// </summary>
    public Task<Result<LoginCredentials, IdentityErrorInfo>> PromptEmailVerification(string emailAddress, AuthContext authContext) =>
        new PromptEmailVerificationCommand(emailAddress, authContext).Execute(context);

    public Task<Result<OptInChoice, IdentityErrorInfo>> PromptConfirmAccountCreation(
        LoginCredentials loginCredentials, bool accountExists) =>
        new PromptConfirmAccountCreationCommand(loginCredentials, accountExists).Execute(context);

    /// <summary>
    /// Both AuthenticationFlow classes also hand this method to QuenzaAccountLoginFlow as a
    /// delegate, so a change of its parameter or result type has to fit there too.
    /// </summary>
    public Task<Result<AccountDetails, IdentityErrorInfo>> UpdateEmail(LoginCredentials? loginCredentials) =>
        new UpdateEmailCommand(loginCredentials).Execute(context);

    /// <summary>
    /// Both AuthenticationFlow classes test for disposal before they call this, because the
    /// launcher does not.
    /// </summary>
    public Task<Result<AccountDetails, IdentityErrorInfo>> VerifyAccount() => new VerifyAccountCommand().Execute(context);

    public Task<Result<EmailVerificationResult, IdentityErrorInfo>> VerifyEmail(string? email, AuthContext authContext) =>
        new VerifyEmailCommand(email, authContext).Execute(context);

    public Task<Result<AccountDetails, IdentityErrorInfo>> VerifyEmailLinkOrCode(
        VerificationMethod? verificationMethod, LoginCredentials loginCredentials, AuthContext authContext) =>
        new VerifyEmailLinkOrCodeCommand(verificationMethod, loginCredentials, authContext).Execute(context);

    public Task<Result<AccountDetails, IdentityErrorInfo>> AttributeEmail() => new AttributeEmailCommand().Execute(context);
}
