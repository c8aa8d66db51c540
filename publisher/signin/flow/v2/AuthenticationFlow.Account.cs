/*
 * Changes or refreshes the signed-in account for the current API: attaching and detaching logins,
 * e-mail updates and verification, account details and tokens. Results keep their
 * IdentityErrorInfo, so most methods return the launcher's task directly. Errors found beforehand
 * are made by CreateError with the category of the operation that was asked for. The e-mail update
 * is the one with several steps: it promotes the token if necessary, gives the application a login
 * flow, and waits for that flow to complete.
 */
using Quenza.Core.ErrorHandling;
using Quenza.Core.QLogger;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Identity;

namespace Quenza.Authentication.V2.Impl;

/// <content>Changes the signed-in account.</content>
public sealed partial class AuthenticationFlow
{
    /// <summary>
    /// Chooses the launcher method that also handles conflicts, since the result type has no
    /// AttachConflict to hand to the caller as the legacy API does.
    /// </summary>
    public override Task<Result<AccountDetails, IdentityErrorInfo>> Attach(AuthenticationMethod authenticationMethod) => CheckNotDisposed()
        ? _context.CommandLauncher.AttachAndHandleConflict(authenticationMethod, AuthContext.Recover)
        : CreateError(IdentityErrorCategory.Attach);

    public override Task<Result<AccountDetails, IdentityErrorInfo>> AttachWith(SsoToken? ssoToken)
    {
        // Comes before the other checks so that the caller learns of the impersonation
        // specifically, and not just of failed preconditions.
        if (_context.Impersonating)
        {
            return CreateError(IdentityErrorCategory.Attach, IdentityError.FailedDueToImpersonation);
        }

        Log<AuthenticationFlow>.Trace("Attaching user account via sso token");
        // All three checks run before the outcome is read. Attaching needs a signed-in account as
        // well as a token, which a login with the same token does not.
        var checks = default(MultiPreconditions);
        checks.NotNull(Account, "_accountDetails");
        checks.NotNull(ssoToken, "ssoToken");
        checks.False(_isDisposed, "isDisposed");
        return checks.IsSuccessful
            ? _context.CommandLauncher.AttachByCredentialsAndHandleConflict(ToCredentials(ssoToken!), securityLoginCredentials: null)
            : CreateError(IdentityErrorCategory.Attach);
    }

    public override Task<Result<AccountDetails, IdentityErrorInfo>> Detach(AuthenticationMethod authenticationMethod) =>
        _context.CommandLauncher.Detach(authenticationMethod);

    public override async Task<Result<AccountDetails, IdentityErrorInfo>> InitiateEmailUpdate()
    {
        if (!CheckNotDisposed())
        {
            // CreateError returns a finished task, which has to be awaited here because this
            // method is async.
            return await CreateError(IdentityErrorCategory.EmailUpdate);
        }

        // Has to succeed before the player is prompted. A failure is returned as it is, and the
        // callback is not called.
        var promotionResult = await _context.PromoteToUserTokenIfNecessary();
        if (!promotionResult.IsSuccessful)
        {
            return promotionResult;
        }

        // The flow receives UpdateEmail as a delegate, so the command does not start on this line.
        // ChangeEmail states the purpose, where the legacy API passes a flag.
        var flow = new QuenzaAccountLoginFlow(
            AuthenticationMethod.QuenzaEmailUnverified, _context.Tracking, AuthContext.ChangeEmail, _context.CommandLauncher.UpdateEmail);
        _context.Settings.AuthenticationFlowCallbacks!.OnPromptEmailChange(flow);
        // Completes only when the flow does, so the caller's task lasts as long as the player's
        // dialogue with the application.
        return await flow.CompletionTask;
    }

    public override Task<Result<AccountDetails, IdentityErrorInfo>> InitiateEmailVerification() =>
        CheckNotDisposed() ? _context.CommandLauncher.VerifyAccount() : CreateError(IdentityErrorCategory.EmailVerification);

    public override Task<Result<AccountDetails, IdentityErrorInfo>> FetchAccountDetails(InstallCredentials? installCredentials)
    {
        // Details are fetched only while an account is signed in, even though the credentials come
        // from the argument and not from that account.
        var checks = default(MultiPreconditions);
        checks.NotNull(Account, "_accountDetails");
        checks.NotNull(installCredentials, nameof(installCredentials));
        checks.False(_isDisposed, "isDisposed");
        if (!checks.IsSuccessful)
        {
            // Reported under the Login category, as the operation uses login credentials.
            return CreateError(IdentityErrorCategory.Login);
        }

        // LoginCredentials takes the identifier as text, and the conversion must not vary with the
        // device's culture. The secret is passed on unchanged.
        var identifier = StringUtil.ToStringInvariant(installCredentials!.Identifier);
        var credentials = new LoginCredentials(AuthenticationMethod.InstallCredentials, identifier, installCredentials.Secret);
        return _context.CommandLauncher.FetchAccountDetails(credentials);
    }

    public override Task<Result<AccountDetails, IdentityErrorInfo>> AttributeEmail() => _context.CommandLauncher.AttributeEmail();

    public override EmailAttributionState GetEmailAttributionState() => _context.GetEmailAttributionState();

    /// <summary>
    /// Asks for the new token to be saved, which the command leaves to its caller.
    /// </summary>
    public override Task<Result<AccountDetails, IdentityErrorInfo>> InvalidateTokens() =>
        _context.CommandLauncher.InvalidateTokens(saveNewToken: true);
}
