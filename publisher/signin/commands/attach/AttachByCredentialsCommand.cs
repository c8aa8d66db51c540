using Quenza.Core.QLogger;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;
using Quenza.Qdk.Services.Identity;
using Category = Quenza.Qdk.Services.Identity.IdentityServiceErrorCategory;

namespace Quenza.Authentication.Command;

/// <summary>Adds a login to the signed-in account. If another account owns the login, the error contains that account's ID.</summary>
public sealed class AttachByCredentialsCommand(LoginCredentials loginCredentials, SecurityLoginCredentials? securityLoginCredentials)
    : AccountCommandBase
{
    protected override IdentityErrorCategory ErrorCategory => IdentityErrorCategory.Attach;

    private LoginChannelBase? Channel => LoginChannelsByAuthMethod.GetValueOrDefault(loginCredentials.Type);

    protected override async Task<Result<AccountDetails, IdentityErrorInfo>> OnExecute()
    {
        Track(TrackPromptAction.Submit);
        var account = Account!;
        var result = await IdentityService.Attach(
            account.InstallCredentials,
            loginCredentials,
            Settings.Locale,
            marketingOptIn: null,
            securityLoginCredentials,
            Settings.CustomAttributes);
        if (!result.IsSuccessful)
        {
            Track(TrackPromptAction.Fail, result.ErrorValue.Category.ToString());
            return await HandleError(result);
        }

        Log<AuthenticationFlow>.Info("account secured: {0}", result.SuccessValue.GameAccount?.PlayerId);
        var updateResult = ApplyUpdate(account, result.SuccessValue);
        if (!updateResult.IsSuccessful)
        {
            Track(TrackPromptAction.Fail, updateResult.ErrorValue.Message);
            return updateResult;
        }

        if (loginCredentials.Type == AuthenticationMethod.QuenzaEmailUnverified)
        {
            return await VerifyEmail(result.SuccessValue.VerificationMethod);
        }

        Track(TrackPromptAction.Success);
        return updateResult;
    }

    private static Pid? ParseOwnerId(IdentityServiceError error) => AuthenticationFlowUtils.ParseOwnerId(
        error, Log<AuthenticationFlow>.Instance, "Cannot read which account owns the login from the response of the identity service.");

    private async Task<Result<AccountDetails, IdentityErrorInfo>> VerifyEmail(VerificationMethod? method)
    {
        var result = await CommandLauncher.VerifyEmailLinkOrCode(method, loginCredentials, AuthContext.Create);
        if (result.IsSuccessful)
        {
            return result;
        }

        Track(TrackPromptAction.Fail, result.ErrorInfo?.ToString());
        await AuthenticationFlowUtils.LogoutChannel(Channel);
        return Error(new IdentityErrorInfo(result.ErrorValue, loginCredentials: loginCredentials));
    }

    private async Task<Result<AccountDetails, IdentityErrorInfo>> HandleError(Result<AccountUpdated, IdentityServiceError> result)
    {
        var error = result.ErrorValue;
        switch (error.Category)
        {
            // Do not sign out of the channel, because the player may switch to the other account.
            case Category.ExtLoginAttachedToDifferentAccount:
                var ownerId = ParseOwnerId(error);
                Log<AuthenticationFlow>.Info("Attach failed due to conflicting game state for player ID: {0}", ownerId);
                return Error(error, $"Attach failed due to conflicting game state with {error.Category}", loginCredentials, ownerId);

            case Category.LoginAttachedToDifferentUserAccount:
                return Error(error, "Login is already attached to a different user account.", loginCredentials, ParseOwnerId(error));

            case Category.AuthMethodAlreadyAttached when await IsAttachedToCurrentUser():
                return Success();

            case Category.AuthMethodAlreadyAttached:
                await AuthenticationFlowUtils.LogoutChannel(Channel);
                return Error(error, "Login already bound to account under different snuid.", loginCredentials);

            case Category.SecurityChallenge:
                var challengeInfo = AuthenticationFlowUtils.ParseSecurityChallenge(error);
                var challengeResult = await Context.ResolveSecurityChallenge(challengeInfo, loginCredentials: null);
                if (challengeResult.IsSuccessful)
                {
                    return await CommandLauncher.AttachByCredentials(loginCredentials, challengeResult.SuccessValue);
                }

                await AuthenticationFlowUtils.LogoutChannel(Channel);
                return AuthenticationFlowUtils.ConvertIdentityErrorResult<SecurityLoginCredentials, AccountDetails>(challengeResult);

            default:
                await AuthenticationFlowUtils.LogoutChannel(Channel);
                return Error(error, $"Attach failed with: {result.ErrorInfo?.Message}", loginCredentials);
        }
    }

    /// <summary>Returns whether the login already belongs to the signed-in player.</summary>
    private async Task<bool> IsAttachedToCurrentUser()
    {
        if (Account?.UserAccount is not { } user)
        {
            return false;
        }

        var infoResult = await IdentityService.Info(loginCredentials, Settings.CustomAttributes);
        return infoResult.IsSuccessful && infoResult.SuccessValue.UserAccount?.Id == user.Id;
    }

    private void Track(TrackPromptAction action, string? context = null) =>
        Tracking.FlowStep(loginCredentials.Type, TrackFlowState.AccountAttach, action, context);
}
