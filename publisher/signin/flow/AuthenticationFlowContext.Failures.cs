using Quenza.Core.QLogger;
using Quenza.Qdk.Services.Common;

namespace Quenza.Authentication;

/// <summary>Tells the host when a server does not accept its token any more.</summary>
public partial class AuthenticationFlowContext
{
    /// <summary>What the server says when an account is gone.</summary>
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
