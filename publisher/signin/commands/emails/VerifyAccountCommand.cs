using Quenza.Core.ErrorHandling;
using Quenza.Core.QLogger;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Identity;

namespace Quenza.Authentication.Command;

/// <summary>Lets the player verify the e-mail address of their account.</summary>
public sealed class VerifyAccountCommand : AccountCommandBase
{
    protected override IdentityErrorCategory ErrorCategory => IdentityErrorCategory.EmailVerification;

    protected override async Task<Result<AccountDetails, IdentityErrorInfo>> OnExecute()
    {
        var checks = default(MultiPreconditions);
        checks.NotNull(Account, "Account");
        checks.NotNull(Account?.UserAccount, "UserAccount");
        checks.NotNull(Account?.UserAccount?.Email, "User Email");
        if (!checks.IsSuccessful)
        {
            return Error(PreconditionError);
        }

        var email = Account!.UserAccount!.Email!;
        if (email.Verified)
        {
            return Error(IdentityError.AlreadyVerified);
        }

        Track(TrackPromptAction.Submit);
        var credentials = new LoginCredentials(AuthenticationMethod.QuenzaEmailAuthCode, email.Id, secret: null);
        var result = await IdentityService.VerifyAccount(credentials, Settings.Locale, Account.SsoToken?.Token);
        if (!result.IsSuccessful)
        {
            return TrackAndCreateError(result);
        }

        var verificationMethod = result.SuccessValue;
        Track(TrackPromptAction.Success, verificationMethod.ToString());
        return await CommandLauncher.VerifyEmailLinkOrCode(verificationMethod, credentials, AuthContext.Verify);
    }

    private Result<AccountDetails, IdentityErrorInfo> TrackAndCreateError(Result<VerificationMethod, IdentityServiceError> result)
    {
        var reason = result.ErrorValue.Category switch
        {
            IdentityServiceErrorCategory.InvalidEmailAddress => "invalid email address.",
            IdentityServiceErrorCategory.UndeliverableEmailAddress => "undeliverable email address.",
            _ => null,
        };
        var message = $"Verify account failed at requesting AuthCode - {reason ?? result.ErrorInfo?.Message}";
        if (reason != null)
        {
            Log<AuthenticationFlow>.Error(message);
        }

        Track(TrackPromptAction.Fail, message);
        return Error(result.ErrorValue, message);
    }

    private void Track(TrackPromptAction action, string? context = null) =>
        Tracking.FlowStep(TrackQisAccount.UserAccount, TrackFlowState.Verify, action, context);
}
