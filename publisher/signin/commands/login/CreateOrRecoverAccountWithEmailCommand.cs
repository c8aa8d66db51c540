using Quenza.Core.ErrorHandling;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Identity;
using Quenza.Qdk.Services.Messaging;

namespace Quenza.Authentication.Command;

/// <summary>Signs in with an e-mail address. The player first verifies the address, if the service requires this.</summary>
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

        var verificationResult = await CommandLauncher.VerifyEmail(loginCredentials!.Identifier, AuthContext.CreateOrRecover);
        if (!verificationResult.IsSuccessful)
        {
            return Error(verificationResult.ErrorValue);
        }

        var verifiedEmail = verificationResult.SuccessValue;
        Track(verifiedEmail, TrackPromptAction.Submit);
        var result = await CommandLauncher.CreateOrRecoverAccount(verifiedEmail.LoginCredentials, createGameAccountIfNotFound);
        if (!result.IsSuccessful)
        {
            Track(verifiedEmail, TrackPromptAction.Fail, result.ErrorValue.IdentityError.ToString());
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
