using Quenza.Authentication.Command;
using Quenza.Core.ErrorHandling;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Identity;

namespace Quenza.Authentication;

/// <summary>Resolves a security challenge with a code that is sent to the player by e-mail.</summary>
public sealed class ResolveEmailAuthSecurityChallengeCommand(string? email) : IdentityCommandBase<SecurityLoginCredentials>
{
    protected override IdentityErrorCategory ErrorCategory => IdentityErrorCategory.AuthenticationSecret;

    protected override async Task<Result<SecurityLoginCredentials, IdentityErrorInfo>> OnExecute()
    {
        if (!Preconditions.NotNullOrEmpty(email, "Email is null or empty"))
        {
            return Error(PreconditionError);
        }

        const AuthContext Reason = AuthContext.SecurityChallenge;
        var begun = await CommandLauncher.InitEmailAuth(email, Reason, "Resolving security challenge", null);
        if (!begun.IsSuccessful)
        {
            return Error(begun.ErrorValue);
        }

        if (!begun.SuccessValue.RequireVerification)
        {
            return Error(IdentityError.ServerInternal, "Unverified email is not allowed for changing email.");
        }

        var verified = await CommandLauncher.PromptEmailVerification(email!, Reason);
        return verified.IsSuccessful
            ? Success(new SecurityLoginCredentials(SecurityLoginType.QuenzaEmailToken, email, verified.SuccessValue.Secret))
            : Error(
                IdentityError.Canceled,
                "User canceled submitting an auth code.",
                new LoginCredentials(AuthenticationMethod.QuenzaEmailUnverified, email, null));
    }
}
