using Quenza.Core.QLogger;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Identity;

namespace Quenza.Authentication.Command;

/// <summary>Prompts for the code sent to a new e-mail address, then replaces the account's address with the new one.</summary>
/// <remarks>Succeeds with null if the player cancels.</remarks>
public sealed class PromptConfirmAuthCodeLoopCommand(string emailAddress) : CodePromptCommandBase<LoginCredentials?>
{
    protected override IdentityErrorCategory ErrorCategory => IdentityErrorCategory.AuthenticationSecret;

    protected override Task<Result<LoginCredentials?, IdentityErrorInfo>> OnExecute() => CallbackMapper.OnPromptAuthCode(
        Tracking, emailAddress, AuthContext.ChangeEmail, Submit, RequestAuthCode, SubmitLegacy, RequestAuthCodeLegacy);

    protected override async Task<Result<LoginCredentials, IdentityErrorInfo>> Submit(LoginCredentials credentials)
    {
        // The player may have been signed out while entering the code.
        if (Account is not { } account)
        {
            return Result<LoginCredentials, IdentityErrorInfo>.Error(PreconditionError);
        }

        Tracking.EmailEditVerifyAction(TrackPromptAction.Submit);
        var result = await IdentityService.ConfirmUpdateEmail(credentials, account.InstallCredentials, Settings.CustomAttributes);
        if (!result.IsSuccessful)
        {
            Tracking.EmailEditVerifyAction(TrackPromptAction.Fail, result.ErrorValue.Category.ToString());
            return CreateError(result.ErrorValue);
        }

        Log<AuthenticationFlow>.Info("account updated and verified: {0}", result.SuccessValue.GameAccount?.PlayerId);
        if (!Context.IsSignedIn(account))
        {
            return Result<LoginCredentials, IdentityErrorInfo>.Error(new IdentityErrorInfo(IdentityError.Canceled, ErrorCategory));
        }

        var updatedAccount = AccountDetails.From(result.SuccessValue, Account!)!;
        Context.SaveAndSetSession(updatedAccount);
        Log<AuthenticationFlow>.Trace("Successfully used auth token to change email: {0}", updatedAccount.GameAccount?.PlayerId);
        Tracking.EmailEditVerifyAction(TrackPromptAction.Success);
        return Result<LoginCredentials, IdentityErrorInfo>.Success(credentials);
    }

    /// <summary>Sends another code to the new e-mail address by requesting the address change again.</summary>
    protected override async Task<Result<IdentityErrorInfo>> RequestAuthCode()
    {
        Tracking.EmailEditVerifyAction(TrackPromptAction.Resend, emailAddress);
        var result = await IdentityService.UpdateEmail(
            new LoginCredentials(AuthenticationMethod.QuenzaEmailUnverified, emailAddress, secret: null), Account?.InstallCredentials);
        if (result.IsSuccessful)
        {
            return Result<IdentityErrorInfo>.Success();
        }

        Log<AuthenticationFlow>.Error("PromptConfirmAuthCodeLoop.UpdateEmail failed with: {0}.", result.ErrorValue.Category);
        return CreateError(result.ErrorValue);
    }
}
