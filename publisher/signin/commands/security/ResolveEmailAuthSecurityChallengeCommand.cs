using Quenza.Authentication.Command;
using Quenza.Core.ErrorHandling;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Identity;

namespace Quenza.Authentication;

/// <summary>Resolves a security challenge with a code sent to the player by e-mail.</summary>
public sealed class ResolveEmailAuthSecurityChallengeCommand(string? email) : IdentityCommandBase<SecurityLoginCredentials>
{
    protected override IdentityErrorCategory ErrorCategory => IdentityErrorCategory.AuthenticationSecret;

    protected override async Task<Result<SecurityLoginCredentials, IdentityErrorInfo>> OnExecute()
    {
        if (!Preconditions.NotNullOrEmpty(email, "Email is null or empty"))
        {
            return Error(PreconditionError);
        }

        const AuthContext ChallengeContext = AuthContext.SecurityChallenge;
        var initializationResult = await CommandLauncher.InitEmailAuth(
            email, ChallengeContext, actionName: "Resolving security challenge", captchaToken: null);
        if (!initializationResult.IsSuccessful)
        {
            return Error(initializationResult.ErrorValue);
        }

        // If the service requires no verification, there is no code that could resolve the challenge.
        if (!initializationResult.SuccessValue.RequireVerification)
        {
            return Error(IdentityError.ServerInternal, "Unverified email is not allowed for changing email.");
        }

        // The prompt stays open after a wrong code, so it ends without a valid code only if the player cancels.
        var verificationResult = await CommandLauncher.PromptEmailVerification(email!, ChallengeContext);
        if (!verificationResult.IsSuccessful)
        {
            var emailCredentials = new LoginCredentials(AuthenticationMethod.QuenzaEmailUnverified, email, secret: null);
            return Error(IdentityError.Canceled, "User canceled submitting an auth code.", emailCredentials);
        }

        return Success(new SecurityLoginCredentials(SecurityLoginType.QuenzaEmailToken, email, verificationResult.SuccessValue.Secret));
    }
}
