using Quenza.Core.QLogger;
using Quenza.Qdk.Services.Common;

namespace Quenza.Authentication;

/// <content>Notifies the application when a server rejects the player's token.</content>
public partial class AuthenticationFlowContext
{
    /// <summary>The error message that the server sends if an account no longer exists.</summary>
    public const string QisAccountNotFound = "qis.account.accountNotFound";

    private async void OnAuthenticationFailed(object? sender, AuthenticationFailedEventArgs args)
    {
        try
        {
            await (args.ZavError switch
            {
                ZavError.AuthExpired => CallbackMapper.OnQisTokenExpired(Account),
                ZavError.AuthInvalidated or ZavError.NetworkTokenInvalid => CallbackMapper.OnQisTokenInvalid(Account),
                ZavError.AuthException when args.ErrorMessage.Equals(QisAccountNotFound, StringComparison.OrdinalIgnoreCase) =>
                    CallbackMapper.OnQisTokenInvalid(Account),
                _ => Ignore(args),
            });
        }
        catch (Exception e)
        {
            Log<AuthenticationFlowContext>.Error(e, "The host failed to handle a refused token.");
        }
    }

    private static Task Ignore(AuthenticationFailedEventArgs args)
    {
        Log<AuthenticationFlowContext>.Info("OnAuthenticationFailed called with unexpected error: {0} {1}", args.ZavError, args.ErrorMessage);
        return Task.CompletedTask;
    }
}
