using Quenza.Authentication.Command;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Identity;

namespace Quenza.Authentication;

/// <summary>Tells the player that a verification link has been sent, or prompts for the verification code.</summary>
/// <remarks>The player may skip the code unless they started the verification themselves.</remarks>
public sealed class VerifyEmailLinkOrCodeCommand(
    VerificationMethod? verificationMethod, LoginCredentials loginCredentials, AuthContext authContext) : AccountCommandBase
{
    protected override IdentityErrorCategory ErrorCategory => IdentityErrorCategory.EmailVerification;

    private bool IsVerificationRequired => authContext == AuthContext.Verify;

    protected override async Task<Result<AccountDetails, IdentityErrorInfo>> OnExecute()
    {
        if (verificationMethod == null)
        {
            return IsVerificationRequired ? Error(PreconditionError) : Success();
        }

        var address = loginCredentials.Identifier!;
        if (verificationMethod == VerificationMethod.Link)
        {
            var reason = IsVerificationRequired ? TrackEmailLinkReason.ManualVerification : TrackEmailLinkReason.OptionalVerification;
            Tracking.EmailLink(reason, TrackPromptAction.View);
            await CallbackMapper.OnVerificationLinkSent(address);
            Tracking.EmailLink(reason, TrackPromptAction.Success);
            return Success();
        }

        var codeResult = await CommandLauncher.PromptAuthCodeLoop(address, authContext);
        if (codeResult.IsSuccessful && codeResult.SuccessValue != null)
        {
            var securityCredentials = new SecurityLoginCredentials(
                SecurityLoginType.QuenzaEmailAuth, address, codeResult.SuccessValue.Secret);
            return await CommandLauncher.LoginAccount(Account, securityCredentials);
        }

        return IsVerificationRequired ? Error(IdentityError.Canceled) : Success();
    }
}
