using Quenza.Core.QLogger;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Identity;

namespace Quenza.Authentication.Command;

/// <summary>
/// Prompts for the code that a player uses to sign in or verify their e-mail address. Succeeds with null if the player cancels.
/// </summary>
public sealed class PromptAuthCodeLoopCommand(string emailAddress, AuthContext authContext) : CodePromptCommandBase<LoginCredentials?>
{
    protected override IdentityErrorCategory ErrorCategory => IdentityErrorCategory.AuthenticationSecret;

    protected override Task<Result<LoginCredentials?, IdentityErrorInfo>> OnExecute() => CallbackMapper.OnPromptAuthCode(
        Tracking, emailAddress, authContext, Submit, RequestAuthCode, SubmitLegacy, RequestAuthCodeLegacy);

    protected override async Task<Result<LoginCredentials, IdentityErrorInfo>> Submit(LoginCredentials credentials)
    {
        var result = await IdentityService.Info(credentials, Settings.CustomAttributes);
        if (result.IsSuccessful)
        {
            Log<AuthenticationFlow>.Trace(
                "Successfully used auth token to get account info: {0}", result.SuccessValue.GameAccount?.PlayerId);
            return Result<LoginCredentials, IdentityErrorInfo>.Success(credentials);
        }

        if (!IsExpiredCode(result.ErrorValue))
        {
            return CreateError(result.ErrorValue);
        }

        // If the new code cannot be sent, the player can still request another one.
        ResultHelper.DropErrors(await SendCode(credentials));
        return Result<LoginCredentials, IdentityErrorInfo>.Error(new IdentityErrorInfo(
            IdentityError.AuthenticationCodeExpired, ErrorCategory, "Authenticaiton Secred Expired", serviceError: result.ErrorValue));
    }

    protected override async Task<Result<IdentityErrorInfo>> RequestAuthCode()
    {
        var result = await SendCode(new LoginCredentials(AuthenticationMethod.QuenzaEmailUnverified, emailAddress, secret: null));
        if (!result.IsSuccessful)
        {
            Log<AuthenticationFlow>.Error("PromptAuthCodeLoop.RequestAuthCode failed with: {0}.", result.ErrorValue.Category);
            return CreateError(result.ErrorValue);
        }

        if (result.SuccessValue == VerificationMethod.Code)
        {
            return Result<IdentityErrorInfo>.Success();
        }

        var message = $"Wrong Verification method in response: {result.SuccessValue}";
        Log<AuthenticationFlow>.Error("PromptAuthCodeLoop.RequestAuthCode: {0}.", message);
        return Result<IdentityErrorInfo>.Error(new IdentityErrorInfo(IdentityError.VerificationMethodInvalid, ErrorCategory, message));
    }

    private Task<Result<VerificationMethod, IdentityServiceError>> SendCode(LoginCredentials credentials) =>
        authContext == AuthContext.Verify
            ? IdentityService.VerifyAccount(credentials, Settings.Locale, ssoTokenValue: null)
            : IdentityService.RequestAuthCode(credentials, Settings.Locale, authContext);
}
