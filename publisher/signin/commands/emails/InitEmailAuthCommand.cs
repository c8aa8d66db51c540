using Quenza.Core.QLogger;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Identity;
using Category = Quenza.Qdk.Services.Identity.IdentityServiceErrorCategory;

namespace Quenza.Authentication.Command;

/// <summary>
/// Starts the verification of an e-mail address. If the service requires a captcha, the player solves it and the command retries once.
/// </summary>
/// <param name="actionName">The name of the player's action, for error messages.</param>
public sealed class InitEmailAuthCommand(string? email, AuthContext authContext, string actionName, string? captchaToken)
    : IdentityCommandBase<InitEmailAuthResult>
{
    private string? _captchaToken = captchaToken;

    protected override IdentityErrorCategory ErrorCategory => IdentityErrorCategory.EmailVerification;

    private LoginCredentials Credentials => new(AuthenticationMethod.QuenzaEmailUnverified, email, secret: null);

    /// <summary>Sends the request that starts the verification of an e-mail address.</summary>
    /// <remarks>
    /// The service does not know <see cref="AuthContext.AttributeEmail"/>. For this context, the request says "create or recover" and makes
    /// the verification mandatory.
    /// </remarks>
    internal static Task<Result<InitEmailAuthResult, IdentityServiceError>> Request(
        AuthenticationFlowContext context, string? email, string? captchaToken, AuthContext authContext)
    {
        var isAttribution = authContext == AuthContext.AttributeEmail;
        var serviceContext = isAttribution ? AuthContext.CreateOrRecover : authContext;
        return context.IdentityService.InitEmailAuth(email, context.Settings.Locale, captchaToken, serviceContext, isAttribution);
    }

    protected override async Task<Result<InitEmailAuthResult, IdentityErrorInfo>> OnExecute()
    {
        var result = await Request(Context, email, _captchaToken, authContext);
        if (!result.IsSuccessful)
        {
            return await HandleError(result.ErrorValue);
        }

        if (result.SuccessValue.RequireVerification)
        {
            Tracking.FlowStep(
                AuthenticationMethod.QuenzaEmailUnverified, TrackFlowState.Connect, TrackPromptAction.Success, "verification_required");
        }

        return Success(result.SuccessValue);
    }

    private async Task<Result<InitEmailAuthResult, IdentityErrorInfo>> HandleError(IdentityServiceError error)
    {
        var errorMessagePrefix = $"{actionName} email failed at initializing email auth: ";
        switch (error.Category)
        {
            case Category.SecurityChallenge:
                return await SolveCaptcha(error, errorMessagePrefix);

            case Category.InvalidEmailAddress:
                Log<AuthenticationFlow>.Error("{0}Email Error: invalid email address.", errorMessagePrefix);
                break;

            case Category.UndeliverableEmailAddress:
                Log<AuthenticationFlow>.Error("{0}Email Error: undeliverable email address.", errorMessagePrefix);
                break;
        }

        return Error(error, errorMessagePrefix + error.Message, Credentials);
    }

    /// <summary>Lets the player solve the captcha required by the service, and retries the request.</summary>
    private async Task<Result<InitEmailAuthResult, IdentityErrorInfo>> SolveCaptcha(IdentityServiceError error, string errorMessagePrefix)
    {
        if (!string.IsNullOrEmpty(_captchaToken))
        {
            return Error(error, "Failed to resolve the security challenge with the captcha token.", Credentials);
        }

        var challenge = AuthenticationFlowUtils.ParseSecurityChallenge(error);
        if (challenge?.Captcha == null)
        {
            return Error(
                error,
                errorMessagePrefix + "Server should not return a security challenge other than Captcha for email auth initialization.");
        }

        var captchaResult = await Context.ResolveSecurityChallenge(challenge, loginCredentials: null);
        if (!captchaResult.IsSuccessful)
        {
            return Error(captchaResult.ErrorValue);
        }

        _captchaToken = captchaResult.SuccessValue.Secret;
        return await OnExecute();
    }
}
