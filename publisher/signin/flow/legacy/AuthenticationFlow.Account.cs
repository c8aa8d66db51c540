/*
 * Attaches logins to the signed-in account, updates its e-mail address and verifies it, for
 * callers of the legacy API. The methods check their preconditions first, run a command through
 * the context's launcher, and then convert its IdentityErrorInfo result with
 * AuthenticationFlowUtils. Failed preconditions come back as error results built here, without a
 * command being started.
 */
using Quenza.Authentication.Impl;
using Quenza.Core.ErrorHandling;
using Quenza.Core.QLogger;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Identity;

namespace Quenza.Authentication;

/// <content>Changes the signed-in account. If another account owns a login, the caller receives an <see cref="AttachConflict"/>.</content>
public sealed partial class AuthenticationFlow
{
    /// <summary>
    /// Uses the launcher's plain Attach, not the AttachAndHandleConflict of the current API, so
    /// that a conflict can reach the caller as the AttachConflict side of the Either.
    /// </summary>
    public override async Task<Result<AccountDetails, Either<AttachConflict, LoginErrorInfo>>> Attach(
        AuthenticationMethod authenticationMethod) =>
        CheckNotDisposed()
            ? AuthenticationFlowUtils.ToLoginEitherResult(await _context.CommandLauncher.Attach(authenticationMethod, AuthContext.Recover))
            : CreateAttachError();

    public override async Task<Result<AccountDetails, Either<AttachConflict, LoginErrorInfo>>> Attach(SsoToken? ssoToken)
    {
        // Tested before the other preconditions, so an impersonating caller gets Impersonating
        // even if the token is also null.
        if (_context.Impersonating)
        {
            return CreateAttachError(LoginError.Impersonating);
        }

        Log<AuthenticationFlow>.Trace("Attaching user account via sso token");
        // Gathers the three checks and reads the outcome once, so a first failure does not keep
        // the later ones from running.
        var checks = default(MultiPreconditions);
        checks.NotNull(Account, "_accountDetails");
        checks.NotNull(ssoToken, "ssoToken");
        checks.False(_isDisposed, "isDisposed");
        if (!checks.IsSuccessful)
        {
            return CreateAttachError();
        }

        // The token cannot be null past the checks above, which is what the null-forgiving
        // operator relies on.
        var credentials = V2.Impl.AuthenticationFlow.ToCredentials(ssoToken!);
        var result = await _context.CommandLauncher.AttachByCredentials(credentials, securityLoginCredentials: null);
        return AuthenticationFlowUtils.ToLoginEitherResult(result);
    }

    public override async Task<Result<AccountDetails, Either<AttachConflict, LoginErrorInfo>>> UpdateEmail()
    {
        // The legacy callbacks are missing if the application uses only those of the current API.
        if (!CheckNotDisposed() || _context.Settings.AuthFlowCallbacksLegacy is not { } callbacks)
        {
            return CreateAttachError();
        }

        // UpdateEmail is passed as a delegate and not called here. The application receives the
        // flow through the callback below, and this method then waits for the flow's
        // CompletionTask.
        var flow = new QuenzaAccountLoginFlow(
            AuthenticationMethod.QuenzaEmailUnverified, _context.Tracking, isUpdateEmailFlow: true, _context.CommandLauncher.UpdateEmail);
        callbacks.OnPromptEmailChange(flow);
        return AuthenticationFlowUtils.ToLoginEitherResult(await flow.CompletionTask);
    }

    public override async Task<Result<AccountDetails, VerifyErrorInfo>> VerifyAccount()
    {
        if (!CheckNotDisposed())
        {
            return Result<AccountDetails, VerifyErrorInfo>.Error(new VerifyErrorInfo(VerifyError.Preconditions));
        }

        return AuthenticationFlowUtils.ToVerifyResult(await _context.CommandLauncher.VerifyAccount());
    }

    /// <summary>
    /// Fills the LoginErrorInfo side of the Either, so callers can tell a refused call from an
    /// AttachConflict.
    /// </summary>
    private static Result<AccountDetails, Either<AttachConflict, LoginErrorInfo>> CreateAttachError(
        LoginError error = LoginError.Preconditions) =>
        Result<AccountDetails, Either<AttachConflict, LoginErrorInfo>>.Error(new LoginErrorInfo(error));
}
