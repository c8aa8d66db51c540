using Quenza.Authentication.Command;
using Quenza.Core.ErrorHandling;
using Quenza.Core.QLogger;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Identity;

namespace Quenza.Authentication;

/// <summary>Lets the player verify an e-mail address. If no account uses the address, asks first whether to create one.</summary>
public sealed class VerifyEmailCommand(string? email, AuthContext authContext) : IdentityCommandBase<EmailVerificationResult>
{
    private readonly bool _accountExists = authContext != AuthContext.CreateOrRecover;

    protected override IdentityErrorCategory ErrorCategory => IdentityErrorCategory.EmailVerification;

    private LoginCredentials Credentials => new(AuthenticationMethod.QuenzaEmailUnverified, email, null);

    protected override async Task<Result<EmailVerificationResult, IdentityErrorInfo>> OnExecute()
    {
        if (!Preconditions.NotNullOrEmpty(email, "Email is null or empty"))
        {
            return Error(PreconditionError);
        }

        var begun = await CommandLauncher.InitEmailAuth(email, authContext, _accountExists ? "Attach" : "Login", null);
        if (!begun.IsSuccessful)
        {
            return Error(begun.ErrorValue);
        }

        if (begun.SuccessValue.RequireVerification)
        {
            return await Verify();
        }

        var decision = await ConfirmCreation();
        return decision.IsSuccessful
            ? Success(new EmailVerificationResult(Credentials, creatingAccount: true, decision.SuccessValue))
            : Error(decision.ErrorValue);
    }

    private async Task<Result<EmailVerificationResult, IdentityErrorInfo>> Verify()
    {
        Log<AuthenticationFlow>.Trace("Check for existing QUA");
        var exists = await IdentityService.UserAccountExists(Credentials);
        if (!exists.IsSuccessful)
        {
            return Error(exists.ErrorValue, $"UserAccountExists() request failed: {exists.ErrorValue.Category}.", Credentials);
        }

        var decision = OptInChoice.NoChoice;
        if (!exists.SuccessValue && authContext != AuthContext.AttributeEmail)
        {
            var confirmation = await ConfirmCreation();
            if (!confirmation.IsSuccessful)
            {
                return Error(confirmation.ErrorValue);
            }

            decision = confirmation.SuccessValue;
        }

        var verified = await CommandLauncher.PromptEmailVerification(email!, authContext);
        return verified.IsSuccessful
            ? Success(new EmailVerificationResult(verified.SuccessValue, !exists.SuccessValue, decision))
            : Error(IdentityError.Canceled, "User canceled submitting an auth code.", Credentials);
    }

    private Task<Result<OptInChoice, IdentityErrorInfo>> ConfirmCreation()
    {
        Log<AuthenticationFlow>.Trace("QUA does not exist, confirming creating account");
        return CommandLauncher.PromptConfirmAccountCreation(Credentials, _accountExists);
    }
}
