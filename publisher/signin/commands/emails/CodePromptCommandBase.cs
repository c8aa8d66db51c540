using Quenza.Core.Util;
using Quenza.Qdk.Services.Identity;

namespace Quenza.Authentication.Command;

/// <summary>Base class for commands that prompt for a code until the player enters a valid one or cancels.</summary>
public abstract class CodePromptCommandBase<TReturn> : IdentityCommandBase<TReturn>
{
    /// <summary>Called when the player has entered a code.</summary>
    protected abstract Task<Result<LoginCredentials, IdentityErrorInfo>> Submit(LoginCredentials credentials);

    /// <summary>Called when the player wants the code to be sent again.</summary>
    protected abstract Task<Result<IdentityErrorInfo>> RequestAuthCode();

    protected async Task<Result<LoginCredentials, AuthSecretError>> SubmitLegacy(LoginCredentials credentials)
    {
        var result = await Submit(credentials);
        return result.IsSuccessful
            ? Result<LoginCredentials, AuthSecretError>.Success(result.SuccessValue)
            : AuthenticationFlowUtils.ToAuthSecretResult(result.ErrorValue);
    }

    protected async Task<Result<AuthSecretError>> RequestAuthCodeLegacy()
    {
        var result = await RequestAuthCode();
        return result.IsSuccessful
            ? Result<AuthSecretError>.Success()
            : AuthenticationFlowUtils.ToSimpleAuthSecretResult(result.ErrorValue);
    }

    protected Result<LoginCredentials, IdentityErrorInfo> CreateError(IdentityServiceError error) =>
        Result<LoginCredentials, IdentityErrorInfo>.Error(new IdentityErrorInfo(error, ErrorCategory, message: null));

    /// <summary>Returns whether the code has expired. The service reports expired codes as malformed.</summary>
    protected static bool IsExpiredCode(IdentityServiceError error) =>
        error.Category is IdentityServiceErrorCategory.AuthMalformed or IdentityServiceErrorCategory.MalformedRequest;
}
