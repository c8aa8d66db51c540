using Quenza.Core.ErrorHandling;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Identity;
using Quenza.Qdk.Services.Messaging;

namespace Quenza.Authentication.Command;

/// <summary>Adds an e-mail address to the signed-in account. The player first verifies the address, if the service requires this.</summary>
public sealed class AttachEmailCommand(LoginCredentials? loginCredentials, AuthContext authContext) : AccountCommandBase
{
    protected override IdentityErrorCategory ErrorCategory => IdentityErrorCategory.Attach;

    protected override async Task<Result<AccountDetails, IdentityErrorInfo>> OnExecute()
    {
        var checks = default(MultiPreconditions);
        checks.NotNull(loginCredentials, "LoginCredentials");
        checks.NotNullOrEmpty(loginCredentials?.Identifier, "loginCredentials identifier");
        if (!checks.IsSuccessful)
        {
            return Error(PreconditionError);
        }

        var verificationResult = await CommandLauncher.VerifyEmail(loginCredentials!.Identifier, authContext);
        if (!verificationResult.IsSuccessful)
        {
            return ErrorWithCommandCategory(verificationResult.ErrorValue);
        }

        var verifiedEmail = verificationResult.SuccessValue;
        Track(verifiedEmail, TrackPromptAction.Submit);
        var result = await CommandLauncher.AttachByCredentials(verifiedEmail.LoginCredentials, securityLoginCredentials: null);
        if (!result.IsSuccessful)
        {
            Track(verifiedEmail, TrackPromptAction.Fail, result.ErrorValue.Message);
            return result;
        }

        Track(verifiedEmail, TrackPromptAction.Success, AuthenticationFlowTrackingUtils.OptInDecisionContext(verifiedEmail.OptInDecision));
        if (verifiedEmail.CreatingAccount)
        {
            _ = Context.SetEmailOptIn(verifiedEmail.OptInDecision, OptOutStatusInputType.CreateAccount);
        }

        return result;
    }

    private void Track(EmailVerificationResult verifiedEmail, TrackPromptAction action, string? context = null) =>
        Tracking.FlowStep(verifiedEmail.LoginCredentials.Type, TrackFlowState.Create, action, context);
}
