using Quenza.Core.ErrorHandling;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Identity;
using Quenza.Qdk.Services.Messaging;

namespace Quenza.Authentication.Command;

/// <summary>Adds an e-mail address to the signed-in account after the player has verified it.</summary>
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

        var verification = await CommandLauncher.VerifyEmail(loginCredentials!.Identifier, authContext);
        if (!verification.IsSuccessful)
        {
            return ErrorWithOwnCategory(verification.ErrorValue);
        }

        var verified = verification.SuccessValue;
        Track(verified, TrackPromptAction.Submit);
        var result = await CommandLauncher.AttachByCredentials(verified.LoginCredentials, null);
        if (!result.IsSuccessful)
        {
            Track(verified, TrackPromptAction.Fail, result.ErrorValue.Message);
            return result;
        }

        Track(verified, TrackPromptAction.Success, AuthenticationFlowTrackingUtils.OptInDecisionContext(verified.OptInDecision));
        if (verified.CreatingAccount)
        {
            _ = Context.SetEmailOptIn(verified.OptInDecision, OptOutStatusInputType.CreateAccount);
        }

        return result;
    }

    private void Track(EmailVerificationResult verified, TrackPromptAction action, string? context = null) =>
        Tracking.FlowStep(verified.LoginCredentials.Type, TrackFlowState.Create, action, context);
}
