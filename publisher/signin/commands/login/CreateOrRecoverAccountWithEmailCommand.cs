using Quenza.Core.ErrorHandling;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Identity;
using Quenza.Qdk.Services.Messaging;

namespace Quenza.Authentication.Command;

/// <summary>Signs in with an e-mail address after the player has verified it.</summary>
public sealed class CreateOrRecoverAccountWithEmailCommand(LoginCredentials? loginCredentials, bool createGameAccountIfNotFound)
    : AccountCommandBase
{
    protected override IdentityErrorCategory ErrorCategory => IdentityErrorCategory.AccountCreation;

    protected override async Task<Result<AccountDetails, IdentityErrorInfo>> OnExecute()
    {
        var checks = default(MultiPreconditions);
        checks.NotNull(loginCredentials, "LoginCredentials");
        checks.NotNullOrEmpty(loginCredentials?.Identifier, "LoginCredentials Identifier");
        if (!checks.IsSuccessful)
        {
            return Error(PreconditionError);
        }

        var verification = await CommandLauncher.VerifyEmail(loginCredentials!.Identifier, AuthContext.CreateOrRecover);
        if (!verification.IsSuccessful)
        {
            return Error(verification.ErrorValue);
        }

        var verified = verification.SuccessValue;
        Track(verified, TrackPromptAction.Submit);
        var result = await CommandLauncher.CreateOrRecoverAccount(verified.LoginCredentials, createGameAccountIfNotFound);
        if (!result.IsSuccessful)
        {
            Track(verified, TrackPromptAction.Fail, result.ErrorValue.IdentityError.ToString());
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
