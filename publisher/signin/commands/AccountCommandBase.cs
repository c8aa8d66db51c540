using Quenza.Authentication.Impl;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Identity;

namespace Quenza.Authentication.Command;

/// <summary>Base class for commands that return the signed-in account.</summary>
public abstract class AccountCommandBase : IdentityCommandBase<AccountDetails>
{
    protected const string DefaultLocale = "en_US";

    /// <summary>Returns success with the currently signed-in account.</summary>
    protected Result<AccountDetails, IdentityErrorInfo> Success() => Success(Account!);

    /// <summary>
    /// Signs in to an account received from the identity service. Fails if the response was incomplete, or if the player has signed in or
    /// out since the request was sent.
    /// </summary>
    protected Result<AccountDetails, IdentityErrorInfo> SignIn(AccountDetails? account)
    {
        if (account is not { GameAccount: not null, QisToken: not null })
        {
            return Error(IdentityError.ServerInternal, "The response contains no game account or no token.");
        }

        if (AutomaticLogin.HasAccountChangedSinceStart)
        {
            return AccountChangedError();
        }

        Context.SaveAndSetSession(account);
        return Success();
    }

    /// <summary>
    /// Applies a response to the signed-in account. Fails if the player has signed in to another account since the request was sent.
    /// </summary>
    /// <param name="accountAtRequest">The account that was signed in when the request was sent.</param>
    protected Result<AccountDetails, IdentityErrorInfo> ApplyUpdate(AccountDetails accountAtRequest, AccountUpdated update)
    {
        if (!Context.IsSignedIn(accountAtRequest))
        {
            return AccountChangedError();
        }

        return SignIn(AccountDetails.From(update, Account!));
    }

    /// <summary>Returns the error for a failed login to a login channel.</summary>
    /// <param name="failureMessage">The message, unless the player has cancelled the login or the channel is not supported.</param>
    protected Result<AccountDetails, IdentityErrorInfo> ChannelLoginError(
        AuthenticationMethod authMethod, Result<LoginCredentials, LoginChannelErrorInfo> failedLogin, string failureMessage)
    {
        var credentials = failedLogin.ErrorValue.LoginCredentials;
        return failedLogin.ErrorValue.LoginChannelFailure switch
        {
            LoginChannelFailure.Canceled => Error(IdentityError.Canceled, $"login {authMethod} canceled login", credentials),
            LoginChannelFailure.NotSupported => Error(IdentityError.ChannelNotConfigured, $"login {authMethod} not supported", credentials),
            _ => Result<AccountDetails, IdentityErrorInfo>.Error(
                new IdentityErrorInfo(IdentityError.ChannelLoginFailed, ErrorCategory, failureMessage, credentials),
                failedLogin.ErrorInfo?.Message,
                failedLogin.ErrorInfo,
                failedLogin.ErrorInfo?.Exception),
        };
    }

    /// <summary>Returns the error for a response that arrived after the player had signed in or out.</summary>
    protected Result<AccountDetails, IdentityErrorInfo> AccountChangedError() =>
        Error(IdentityError.Canceled, "The player has signed in or out since the request was sent.");
}
