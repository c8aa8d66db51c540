using Quenza.Core.Util;
using Quenza.Qdk.Services.Identity;

namespace Quenza.Authentication.Command;

/// <summary>Keeps asking the player for a code until he has entered a right one or gives up.</summary>
public abstract class CodePromptCommandBase<TReturn> : IdentityCommandBase<TReturn>
{
    /// <summary>The player has entered a code.</summary>
    protected abstract Task<Result<LoginCredentials, IdentityErrorInfo>> Submit(LoginCredentials credentials);

    /// <summary>The player wants a new code.</summary>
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

    protected Result<LoginCredentials, IdentityErrorInfo> Refuse(IdentityServiceError error) =>
        Result<LoginCredentials, IdentityErrorInfo>.Error(new IdentityErrorInfo(error, ErrorCategory, null));

    /// <summary>The service cannot read the code, which is how it answers to an old one.</summary>
    protected static bool MeansExpired(IdentityServiceError error) =>
        error.Category is IdentityServiceErrorCategory.AuthMalformed or IdentityServiceErrorCategory.MalformedRequest;
}
