using Quenza.Authentication.Command;
using Quenza.Core.QLogger;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Identity;

namespace Quenza.Authentication;

/// <summary>
/// Prompts for the code sent to an e-mail address, and exchanges the code for a token that proves ownership of the address.
/// </summary>
public sealed class PromptEmailVerificationCommand(string email, AuthContext authContext) : CodePromptCommandBase<LoginCredentials>
{
    protected override IdentityErrorCategory ErrorCategory => IdentityErrorCategory.EmailVerification;

    protected override Task<Result<LoginCredentials, IdentityErrorInfo>> OnExecute() => CallbackMapper.OnPromptEmailVerificationAuthCode(
        Tracking, email, authContext, Submit, RequestAuthCode, SubmitLegacy, RequestAuthCodeLegacy);

    protected override async Task<Result<LoginCredentials, IdentityErrorInfo>> Submit(LoginCredentials credentials)
    {
        var result = await IdentityService.VerifyEmailAuth(email, credentials.Secret, Settings.Locale);
        if (result.IsSuccessful)
        {
            Log<AuthenticationFlow>.Trace("The e-mail address was verified.");
            return Result<LoginCredentials, IdentityErrorInfo>.Success(
                new LoginCredentials(AuthenticationMethod.EmailToken, email, result.SuccessValue.Token));
        }

        if (!IsExpiredCode(result.ErrorValue))
        {
            return CreateError(result.ErrorValue);
        }

        // If the new code cannot be sent, the player can still request another one.
        ResultHelper.DropErrors(await RequestAuthCode());
        return Result<LoginCredentials, IdentityErrorInfo>.Error(
            new IdentityErrorInfo(IdentityError.AuthenticationCodeExpired, ErrorCategory, "Authentictaion code expired"));
    }

    protected override async Task<Result<IdentityErrorInfo>> RequestAuthCode()
    {
        var result = await InitEmailAuthCommand.Request(Context, email, captchaToken: null, authContext);
        if (!result.IsSuccessful)
        {
            var message = $"PromptAuthCodeLoop.RequestAuthCode failed with: {result.ErrorValue.Category}.";
            Log<AuthenticationFlow>.Error(message);
            return Result<IdentityErrorInfo>.Error(new IdentityErrorInfo(result.ErrorValue, ErrorCategory, message));
        }

        if (result.SuccessValue.RequireVerification)
        {
            return Result<IdentityErrorInfo>.Success();
        }

        const string ErrorMessage = "RequireVerification is false in response.";
        Log<AuthenticationFlow>.Error(ErrorMessage);
        return Result<IdentityErrorInfo>.Error(new IdentityErrorInfo(IdentityError.ServerInternal, ErrorCategory, ErrorMessage));
    }
}
