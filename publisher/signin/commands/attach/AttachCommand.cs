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

        return AuthenticationFlowUtils.IsQuenzaEmailAccount(authMethod) ? await AttachEmail()
            : authMethod == AuthenticationMethod.QuenzaSso ? await AttachSso()
            : LoginChannelsByAuthMethod.TryGetValue(authMethod, out var channel) ? await AttachChannel(channel)
            : Error(IdentityError.ChannelNotConfigured);
    }

    private async Task<Result<AccountDetails, IdentityErrorInfo>> AttachEmail()
    {
        var result = authContext == AuthContext.AttributeEmail
            ? await CallbackMapper.OnPromptEmailAttribution(Tracking, "", Submit)
            : await CallbackMapper.OnPromptUserAccountLogin(authMethod, Tracking, authContext, Submit);
        return result.IsSuccessful ? result : Refile(result.ErrorValue);

        Task<Result<AccountDetails, IdentityErrorInfo>> Submit(LoginCredentials credentials) =>
            CommandLauncher.AttachEmail(credentials, authContext);
    }

    private async Task<Result<AccountDetails, IdentityErrorInfo>> AttachSso() => SsoTokenStore.Get()?.SsoToken is { } stored
        ? await CommandLauncher.AttachByCredentials(new LoginCredentials(AuthenticationMethod.QuenzaSso, null, stored.Token), null)
        : Error(IdentityError.LoginNotAvailable);

    private async Task<Result<AccountDetails, IdentityErrorInfo>> AttachChannel(LoginChannelBase channel)
    {
        var login = await channel.Login();
        if (!login.IsSuccessful)
        {
            return Fail(login);
        }

        var result = await CommandLauncher.AttachByCredentials(login.SuccessValue, null);
        return !result.IsSuccessful
            && authMethod == AuthenticationMethod.Facebook
            && result.ErrorValue.IdentityError == IdentityError.ExternalTokenInvalid
            && AuthenticationFlowContext.GetFacebookLimitedLoginCredentials(login.SuccessValue, channel) is { } limited
            ? await CommandLauncher.AttachByCredentials(limited, null)
            : result;
    }

    private Result<AccountDetails, IdentityErrorInfo> Fail(Result<LoginCredentials, LoginChannelErrorInfo> login)
    {
        var credentials = login.ErrorValue.LoginCredentials;
        if (login.ErrorValue.LoginChannelFailure == LoginChannelFailure.Canceled)
        {
            return Error(IdentityError.Canceled, $"login {authMethod} canceled login", credentials);
        }

        if (login.ErrorValue.LoginChannelFailure == LoginChannelFailure.NotSupported)
        {
            var unsupported = $"login {authMethod} not supported";
            Log<AuthenticationFlow>.Error(unsupported);
            return Error(IdentityError.ChannelNotConfigured, unsupported, credentials);
        }

        var message = $"login {authMethod} failed to login. {login.ErrorInfo?.Message}";
        Log<AuthenticationFlow>.Error(message);
        return Result<AccountDetails, IdentityErrorInfo>.Error(
            new IdentityErrorInfo(IdentityError.ChannelLoginFailed, ErrorCategory, message, credentials),
            login.ErrorInfo?.Message,
            login.ErrorInfo,
            login.ErrorInfo?.Exception);
    }
}
