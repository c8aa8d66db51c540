using System.Globalization;
using Quenza.Core.QLogger;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Identity;

namespace Quenza.Authentication.Command;

/// <summary>
/// Signs in without asking the player for a login: uses a login that already exists on the device, or creates an anonymous account.
/// </summary>
public sealed class FrictionlessAuthenticationCommand : AccountCommandBase
{
    protected override IdentityErrorCategory ErrorCategory => IdentityErrorCategory.Login;

    protected override async Task<Result<AccountDetails, IdentityErrorInfo>> OnExecute()
    {
        var credentials = await FindSsoLogin() ?? await FindChannelLogin();
        if (credentials == null)
        {
            Log<AuthenticationFlow>.Trace("failed at frictionless login, creating new");
            return await CommandLauncher.CreateNewAccount(loginCredentials: null, securityLoginCredentials: null);
        }

        Log<AuthenticationFlow>.Trace("frictionless login successful, prompting game for option to recover");
        Track(credentials, TrackPromptAction.View);
        var choice = await CallbackMapper.OnFrictionlessRecovery(new FrictionlessRecovery(credentials.Type));
        switch (choice)
        {
            case FrictionlessRecoveryChoice.RecoverOrCreateAttached:
                Log<AuthenticationFlow>.Trace("game requested account recover");
                Track(credentials, TrackPromptAction.Success);
                return await CommandLauncher.CreateOrRecoverAccount(credentials, createGameAccountIfNotFound: true);

            case FrictionlessRecoveryChoice.Cancel:
                Log<AuthenticationFlow>.Trace("game denied account recover, creating new");
                Track(credentials, TrackPromptAction.Cancel);
                return await CommandLauncher.CreateNewAccount(loginCredentials: null, securityLoginCredentials: null);

            default:
                var message = string.Create(CultureInfo.InvariantCulture, $"Unknown FrictionlessRecoveryChoice enum: {choice}.");
                Log<AuthenticationFlow>.Trace(message);
                Track(credentials, TrackPromptAction.Fail, $"Unknown: {choice}");
                return Error(new IdentityErrorInfo(IdentityError.Unknown, IdentityErrorCategory.AccountRecovery, message, credentials));
        }
    }

    /// <summary>
    /// Returns the single sign-on login that one of the publisher's apps has stored on this device, or null if it cannot be used.
    /// </summary>
    private async Task<LoginCredentials?> FindSsoLogin()
    {
        if (Context.GetSsoToken() is not { } tokenInfo || Settings.DisableSso)
        {
            return null;
        }

        const AuthenticationMethod Method = AuthenticationMethod.QuenzaSso;

        // The stored token is available immediately, so the login is tracked as submitted and successful at the same time.
        Tracking.FlowStep(Method, TrackFlowState.ConnectFrictionless, TrackPromptAction.Submit);
        Tracking.FlowStep(Method, TrackFlowState.ConnectFrictionless, TrackPromptAction.Success);
        var credentials = new LoginCredentials(Method, tokenInfo.UserAccount?.Id.ToString(), tokenInfo.SsoToken?.Token);
        var existsResult = await TryRun(Method, () => IdentityService.UserAccountExists(credentials));
        if (existsResult == null)
        {
            return null;
        }

        if (!existsResult.IsSuccessful)
        {
            Log<AuthenticationFlow>.Info("login {0} failed frictionless login: {1}", Method, existsResult.ErrorValue);
            return null;
        }

        if (!existsResult.SuccessValue)
        {
            Log<AuthenticationFlow>.Error("login {0} failed frictionless login: SsoToken does not have user account", Method);
            return null;
        }

        return credentials;
    }

    /// <summary>Returns the first login that a channel can provide without asking the player, or null if there is none.</summary>
    private async Task<LoginCredentials?> FindChannelLogin()
    {
        foreach (var channel in LoginChannels.Where(static channel => channel.SupportsFrictionless))
        {
            var method = channel.AuthenticationMethod;
            var loginResult = await TryRun(method, channel.LoginFrictionless);
            if (loginResult == null)
            {
                continue;
            }

            if (loginResult.IsSuccessful)
            {
                return loginResult.SuccessValue;
            }

            Log<AuthenticationFlow>.Info(
                "login {0} failed or canceled frictionless login: {1}", method, loginResult.ErrorValue.LoginChannelFailure);
        }

        return null;
    }

    /// <summary>Tries one login method. Returns null if the action throws, so that other methods can still be tried.</summary>
    private static async Task<T?> TryRun<T>(AuthenticationMethod method, Func<Task<T>> action)
        where T : class
    {
        try
        {
            return await action();
        }
        catch (OperationCanceledException)
        {
            Log<AuthenticationFlow>.Info("login {0} canceled frictionless login", method);
        }
        catch (Exception e)
        {
            Log<AuthenticationFlow>.Error(e, "login {0} failed frictionless login", method);
        }

        return null;
    }

    private void Track(LoginCredentials credentials, TrackPromptAction action, string? context = null) =>
        Tracking.FlowStep(credentials.Type, TrackFlowState.FrictionlessChoice, action, context);
}
