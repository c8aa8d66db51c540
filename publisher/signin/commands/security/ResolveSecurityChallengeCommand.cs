using Quenza.Authentication.Impl;
using Quenza.Core.QLogger;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Identity;

namespace Quenza.Authentication.Command;

/// <summary>Lets the player resolve a security challenge with a method of their choice.</summary>
public sealed class ResolveSecurityChallengeCommand(SecurityChallengeInfo? securityChallengeInfo, LoginCredentials? loginCredentials)
    : IdentityCommandBase<SecurityLoginCredentials>
{
    protected override IdentityErrorCategory ErrorCategory => IdentityErrorCategory.SecurityChallenge;

    protected override async Task<Result<SecurityLoginCredentials, IdentityErrorInfo>> OnExecute()
    {
        Tracking.SecurityChallengePrompt(TrackPromptAction.View);
        var choice = await CallbackMapper.OnHandleSecurityChallenge(loginCredentials?.Identifier, securityChallengeInfo);
        Tracking.SecurityChallengePrompt(TrackPromptAction.Submit, choice);
        return choice switch
        {
            SecurityMethodChoice.EmailAuth => await ResolveWithEmail(),
            SecurityMethodChoice.Captcha => await ResolveWithCaptcha(),
            SecurityMethodChoice.Facebook =>
                CreateUnsupportedError(choice, "not implemented", $"Fb security challenge not implemented {choice}."),
            SecurityMethodChoice.EmailPassword =>
                CreateUnsupportedError(choice, "not implemented", $"Password not implemented enum: {choice}."),
            _ => CreateUnsupportedError(choice, "unknown", $"Unknown SecurityMethodChoice enum: {choice}."),
        };
    }

    private Result<SecurityLoginCredentials, IdentityErrorInfo> CreateUnsupportedError(
        SecurityMethodChoice choice, string reason, string message)
    {
        Tracking.SecurityChallengePrompt(TrackPromptAction.Fail, choice, reason);
        return Error(IdentityError.LoginNotAvailable, message);
    }

    private async Task<Result<SecurityLoginCredentials, IdentityErrorInfo>> ResolveWithEmail()
    {
        if (string.IsNullOrEmpty(securityChallengeInfo?.EmailAuthId?.Id))
        {
            return Error(
                IdentityError.LoginNotAvailable,
                "No email id found in securityChallengeInfo, resulution: SecurityMethodChoice.EmailAuth");
        }

        var result = await CommandLauncher.ResolveEmailAuthSecurityChallenge(securityChallengeInfo.EmailAuthId.Id);
        if (result.IsSuccessful)
        {
            Tracking.SecurityChallengePrompt(TrackPromptAction.Success);
        }
        else
        {
            Tracking.SecurityChallengePrompt(TrackPromptAction.Fail, SecurityMethodChoice.EmailAuth, result.ErrorValue.Message);
        }

        return result;
    }

    private async Task<Result<SecurityLoginCredentials, IdentityErrorInfo>> ResolveWithCaptcha()
    {
        const SecurityMethodChoice Choice = SecurityMethodChoice.Captcha;

        // The application opens this URL in a browser. Only HTTPS is allowed, so that the service cannot open files or start programs.
        var isUrl = Uri.TryCreate(securityChallengeInfo?.Captcha?.Label, UriKind.Absolute, out var captchaUrl);
        if (!isUrl || captchaUrl!.Scheme != Uri.UriSchemeHttps)
        {
            const string Message = "SecurityMethodChoice.Captcha: Uri is not valid.";
            Log<AuthenticationFlow>.Error(Message);
            return Error(IdentityError.Unknown, Message, loginCredentials);
        }

        var flow = new CaptchaChallengeFlow(captchaUrl, Tracking);
        CallbackMapper.OnPromptCaptcha(Settings, flow);
        var tokenResult = await flow.CompletionTask;
        if (tokenResult.IsSuccessful)
        {
            return Success(
                new SecurityLoginCredentials(SecurityLoginType.Captcha, securityChallengeInfo!.Captcha!.Id, tokenResult.SuccessValue));
        }

        if (tokenResult.ErrorValue == CaptchaChallengeFlowError.Cancel)
        {
            Tracking.SecurityChallengePrompt(TrackPromptAction.Cancel, Choice);
            return Error(IdentityError.Canceled, "User canceled resolving the captcha challenge.", loginCredentials);
        }

        Tracking.SecurityChallengePrompt(TrackPromptAction.Fail, Choice);
        return Error(IdentityError.CaptchaVerificationFailed, "Captcha flow failed.", loginCredentials);
    }
}
