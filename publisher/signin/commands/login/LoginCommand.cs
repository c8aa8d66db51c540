using Quenza.Core.QLogger;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Identity;

namespace Quenza.Authentication.Command;

/// <summary>Signs in a player with the authentication method of their choice.</summary>
public sealed class LoginCommand(AuthenticationMethod authMethod, bool createGameAccountIfNotFound) : AccountCommandBase
{
    protected override IdentityErrorCategory ErrorCategory => IdentityErrorCategory.Login;

    protected override Task<Result<AccountDetails, IdentityErrorInfo>> OnExecute()
    {
        Log<AuthenticationFlow>.Trace(
            "Logging into account for Auth method: {0}, create if not found: {1}", authMethod, createGameAccountIfNotFound);
        if (AuthenticationFlowUtils.IsQuenzaEmailAccount(authMethod))
        {
            return CallbackMapper.OnPromptUserAccountLogin(
                authMethod,
                Tracking,
                AuthContext.CreateOrRecover,
                credentials => CommandLauncher.CreateOrRecoverAccountWithEmail(credentials, createGameAccountIfNotFound));
        }

        return authMethod == AuthenticationMethod.QuenzaSso ? LoginWithSso() : LoginWithChannel();
    }

    private async Task<Result<AccountDetails, IdentityErrorInfo>> LoginWithSso()
    {
        if (Context.GetSsoToken() is not { } tokenInfo)
        {
            return Error(IdentityError.LoginNotAvailable);
        }

        var credentials = new LoginCredentials(AuthenticationMethod.QuenzaSso, identifier: null, tokenInfo.SsoToken?.Token);
        return await CommandLauncher.CreateOrRecoverAccount(credentials, createGameAccountIfNotFound);
    }

    private async Task<Result<AccountDetails, IdentityErrorInfo>> LoginWithChannel()
    {
        if (!LoginChannelsByAuthMethod.TryGetValue(authMethod, out var channel))
        {
            return Error(IdentityError.ChannelNotConfigured);
        }

        var loginResult = await channel.Login();
        return loginResult.IsSuccessful
            ? await CommandLauncher.CreateOrRecoverAccount(loginResult.SuccessValue, createGameAccountIfNotFound)
            : ChannelLoginError(authMethod, loginResult, $"login {authMethod} failed to login");
    }
}
