using Quenza.Authentication.Command;
using Quenza.Core.ErrorHandling;
using Quenza.Core.QLogger;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Identity;

namespace Quenza.Authentication;

/// <summary>
/// Lets the player verify an e-mail address, if the service requires this. If no account uses the address, first asks whether to create an
/// account.
/// </summary>
public sealed class VerifyEmailCommand(string? email, AuthContext authContext) : IdentityCommandBase<EmailVerificationResult>
{
    private readonly bool _isGameAccountSignedIn = authContext != AuthContext.CreateOrRecover;

    protected override IdentityErrorCategory ErrorCategory => IdentityErrorCategory.EmailVerification;

    private LoginCredentials Credentials => new(AuthenticationMethod.QuenzaEmailUnverified, email, secret: null);

    protected override async Task<Result<EmailVerificationResult, IdentityErrorInfo>> OnExecute()
    {
        if (!Preconditions.NotNullOrEmpty(email, "Email is null or empty"))
        {
            return Error(PreconditionError);
        }

        var actionName = _isGameAccountSignedIn ? "Attach" : "Login";
        var initializationResult = await CommandLauncher.InitEmailAuth(email, authContext, actionName, captchaToken: null);
        if (!initializationResult.IsSuccessful)
        {
            return Error(initializationResult.ErrorValue);
        }

        if (initializationResult.SuccessValue.RequireVerification)
        {
            return await Verify();
        }

        var confirmationResult = await PromptForAccountCreation();
        if (!confirmationResult.IsSuccessful)
        {
            return Error(confirmationResult.ErrorValue);
        }

        return Success(new EmailVerificationResult(Credentials, creatingAccount: true, confirmationResult.SuccessValue));
    }

    private async Task<Result<EmailVerificationResult, IdentityErrorInfo>> Verify()
    {
        Log<AuthenticationFlow>.Trace("Check for existing QUA");
        var existsResult = await IdentityService.UserAccountExists(Credentials);
        if (!existsResult.IsSuccessful)
        {
            return Error(existsResult.ErrorValue, $"UserAccountExists() request failed: {existsResult.ErrorValue.Category}.", Credentials);
        }

        var userAccountExists = existsResult.SuccessValue;
        var optInDecision = OptInChoice.NoChoice;
        if (!userAccountExists && authContext != AuthContext.AttributeEmail)
        {
            var confirmationResult = await PromptForAccountCreation();
            if (!confirmationResult.IsSuccessful)
            {
                return Error(confirmationResult.ErrorValue);
            }

            optInDecision = confirmationResult.SuccessValue;
        }

        // The prompt stays open after a wrong code, so it ends without a valid code only if the player cancels.
        var verificationResult = await CommandLauncher.PromptEmailVerification(email!, authContext);
        if (!verificationResult.IsSuccessful)
        {
            return Error(IdentityError.Canceled, "User canceled submitting an auth code.", Credentials);
        }

        return Success(new EmailVerificationResult(verificationResult.SuccessValue, creatingAccount: !userAccountExists, optInDecision));
    }

    private Task<Result<OptInChoice, IdentityErrorInfo>> PromptForAccountCreation()
    {
        Log<AuthenticationFlow>.Trace("QUA does not exist, confirming creating account");
        return CommandLauncher.PromptConfirmAccountCreation(Credentials, _isGameAccountSignedIn);
    }
}
