using Quenza.Authentication.Impl;
using Quenza.Core.QLogger;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Identity;

namespace Quenza.Authentication.Command;

/// <summary>Lets the player sign in to a login channel or with an e-mail address, and adds that login to the signed-in account.</summary>
public sealed class AttachCommand(AuthenticationMethod authMethod, AuthContext authContext) : AccountCommandBase
{
    protected override IdentityErrorCategory ErrorCategory => IdentityErrorCategory.Attach;

    protected override async Task<Result<AccountDetails, IdentityErrorInfo>> OnExecute()
    {
        if (Impersonating)
        {
            return Error(IdentityError.FailedDueToImpersonation);
        }

        if (Account == null)
        {
            return Error(PreconditionError);
        }

        if (AuthenticationFlowUtils.IsQuenzaEmailAccount(authMethod))
        {
            return await AttachEmail();
        }

        if (authMethod == AuthenticationMethod.QuenzaSso)
        {
            return await AttachSso();
        }

        if (!LoginChannelsByAuthMethod.TryGetValue(authMethod, out var channel))
        {
            return Error(IdentityError.ChannelNotConfigured);
        }

        return await AttachChannel(channel);
    }

    private async Task<Result<AccountDetails, IdentityErrorInfo>> AttachEmail()
    {
        var result = authContext == AuthContext.AttributeEmail
            ? await CallbackMapper.OnPromptEmailAttribution(Tracking, currentEmail: "", Submit)
            : await CallbackMapper.OnPromptUserAccountLogin(authMethod, Tracking, authContext, Submit);
        return result.IsSuccessful ? result : ErrorWithCommandCategory(result.ErrorValue);

        Task<Result<AccountDetails, IdentityErrorInfo>> Submit(LoginCredentials credentials) =>
            CommandLauncher.AttachEmail(credentials, authContext);
    }

    private async Task<Result<AccountDetails, IdentityErrorInfo>> AttachSso()
    {
        if (Context.GetSsoToken()?.SsoToken is not { } ssoToken)
        {
            return Error(IdentityError.LoginNotAvailable);
        }

        var credentials = new LoginCredentials(AuthenticationMethod.QuenzaSso, identifier: null, ssoToken.Token);
        return await CommandLauncher.AttachByCredentials(credentials, securityLoginCredentials: null);
    }

    private async Task<Result<AccountDetails, IdentityErrorInfo>> AttachChannel(LoginChannelBase channel)
    {
        var loginResult = await channel.Login();
        if (!loginResult.IsSuccessful)
        {
            return CreateLoginError(loginResult);
        }

        var result = await CommandLauncher.AttachByCredentials(loginResult.SuccessValue, securityLoginCredentials: null);
        var isFacebookTokenInvalid = !result.IsSuccessful
            && authMethod == AuthenticationMethod.Facebook
            && result.ErrorValue.IdentityError == IdentityError.ExternalTokenInvalid;
        if (!isFacebookTokenInvalid)
        {
            return result;
        }

        // Try the credentials of Facebook's limited login instead, if there are any.
        var limitedCredentials = AuthenticationFlowContext.GetFacebookLimitedLoginCredentials(loginResult.SuccessValue, channel);
        return limitedCredentials == null
            ? result
            : await CommandLauncher.AttachByCredentials(limitedCredentials, securityLoginCredentials: null);
    }

    private Result<AccountDetails, IdentityErrorInfo> CreateLoginError(Result<LoginCredentials, LoginChannelErrorInfo> failedLogin)
    {
        var result = ChannelLoginError(
            authMethod, failedLogin, $"login {authMethod} failed to login. {failedLogin.ErrorInfo?.Message}");
        if (result.ErrorValue.IdentityError != IdentityError.Canceled)
        {
            Log<AuthenticationFlow>.Error(result.ErrorValue.Message);
        }

        return result;
    }
}
