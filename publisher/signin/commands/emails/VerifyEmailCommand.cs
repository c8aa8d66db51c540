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

        var initialization = await CommandLauncher.InitEmailAuth(email, authContext, _accountExists ? "Attach" : "Login", null);
        if (!initialization.IsSuccessful)
        {
            return Error(initialization.ErrorValue);
        }

        if (initialization.SuccessValue.RequireVerification)
        {
            return await Verify();
        }

        var decision = await PromptForAccountCreation();
        if (!decision.IsSuccessful)
        {
            return Error(decision.ErrorValue);
        }

        return Success(new EmailVerificationResult(Credentials, creatingAccount: true, decision.SuccessValue));
    }

    private async Task<Result<EmailVerificationResult, IdentityErrorInfo>> Verify()
    {
        Log<AuthenticationFlow>.Trace("Check for existing QUA");
        var existence = await IdentityService.UserAccountExists(Credentials);
        if (!existence.IsSuccessful)
        {
            return Error(existence.ErrorValue, $"UserAccountExists() request failed: {existence.ErrorValue.Category}.", Credentials);
        }

        var accountExists = existence.SuccessValue;
        var decision = OptInChoice.NoChoice;
        if (!accountExists && authContext != AuthContext.AttributeEmail)
        {
            var confirmation = await PromptForAccountCreation();
            if (!confirmation.IsSuccessful)
            {
                return Error(confirmation.ErrorValue);
            }

            decision = confirmation.SuccessValue;
        }

        var verification = await CommandLauncher.PromptEmailVerification(email!, authContext);
        if (!verification.IsSuccessful)
        {
            return Error(IdentityError.Canceled, "User canceled submitting an auth code.", Credentials);
        }

        return Success(new EmailVerificationResult(verification.SuccessValue, creatingAccount: !accountExists, decision));
    }

    private Task<Result<OptInChoice, IdentityErrorInfo>> PromptForAccountCreation()
    {
        Log<AuthenticationFlow>.Trace("QUA does not exist, confirming creating account");
        return CommandLauncher.PromptConfirmAccountCreation(Credentials, _accountExists);
    }
}
