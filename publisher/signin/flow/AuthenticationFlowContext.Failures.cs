/*
 * Turns the service client's AuthenticationFailed event into callbacks that receive the current
 * account. The constructor subscribes the handler only for the non-legacy flow, and Dispose
 * removes it. The account stays signed in here, because this code neither clears the session nor
 * deletes credentials.
 */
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
        // Nobody can await an async void method, so an exception that left it would be unhandled
        // and could end the process.
        try
        {
            await HandleAuthenticationError(args);
        }
        catch (Exception e)
        {
            Log<AuthenticationFlowContext>.Error(e, "A callback of the application for a rejected token has failed.");
        }
    }

    private async Task HandleAuthenticationError(AuthenticationFailedEventArgs args)
    {
        switch (args.ZavError)
        {
            case ZavError.AuthExpired:
                await CallbackMapper.OnQisTokenExpired(Account);
                break;

            case ZavError.AuthInvalidated or ZavError.NetworkTokenInvalid:
            // The message condition applies only to AuthException. With any other message, that
            // error is just logged by the default case.
            case ZavError.AuthException when args.ErrorMessage.Equals(QisAccountNotFound, StringComparison.OrdinalIgnoreCase):
                await CallbackMapper.OnQisTokenInvalid(Account);
                break;

            default:
                Log<AuthenticationFlowContext>.Info(
                    "OnAuthenticationFailed called with unexpected error: {0} {1}", args.ZavError, args.ErrorMessage);
                break;
        }
    }
}
