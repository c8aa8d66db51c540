using Quenza.Core.ErrorHandling;
using Quenza.Core.QLogger;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Identity;
using Quenza.Qdk.Services.Messaging;

namespace Quenza.Authentication;

/// <summary>What the commands find out and do about the present account.</summary>
public partial class AuthenticationFlowContext
{
    public virtual Task<Result<SecurityLoginCredentials, IdentityErrorInfo>> ResolveSecurityChallenge(
        SecurityChallengeInfo? info, LoginCredentials? loginCredentials) => CommandLauncher.ResolveSecurityChallenge(info, loginCredentials);

    /// <summary>Keeps a player's yes to marketing e-mail. It never fails.</summary>
    public async Task SetEmailOptIn(OptInChoice optInDecision, OptOutStatusInputType inputType)
    {
        if (optInDecision != OptInChoice.Yes)
        {
            return;
        }

        var result = await MessagingService.SetOptInStatusV2(true, inputType, null, new CategoryOptouts(marketing: 0));
        if (result.IsSuccessful)
        {
            Log<AuthenticationFlowContext>.Trace("Save Email Opt-In Succeeded. User Opted-In to Marketing Emails");
        }
        else
        {
            Log<AuthenticationFlowContext>.Error("Save Email Opt-In Failed - {0}", result.ErrorValue);
        }
    }

    /// <summary>Whether to ask for consent to marketing e-mail; when that cannot be found out, the player is asked.</summary>
    public async Task<ShowOptInConsentResult> GetConsentSettings(string? emailAddress)
    {
        var result = await MessagingService.ShouldShowConsentPrompt(emailAddress, null, checkForDoubleOptIn: true);
        return result.IsSuccessful ? result.SuccessValue : new ShowOptInConsentResult(true, "");
    }

    public EmailAttributionState GetEmailAttributionState() => Account switch
    {
        null or { GameAccount: null } => EmailAttributionState.GameAccountNotCreated,
        { UserAccount: null } => EmailAttributionState.UserAccountNotCreated,
        { UserAccount.Email: null } => EmailAttributionState.EmailNotAttached,
        { UserAccount.Email: { Verified: true, Attributed: true } } => EmailAttributionState.AttributedAndVerified,
        { UserAccount.Email.Verified: true } => EmailAttributionState.VerifiedNotAttributed,
        { UserAccount.Email.Attributed: true } => EmailAttributionState.AttributedNotVerified,
        _ => EmailAttributionState.NotVerifiedOrAttributed,
    };

    /// <summary>Whether the token is good for playing only, and not for changes to the account.</summary>
    public bool DoesTokenRequireUserLevelPromotion() =>
        Account?.QisToken?.AuthenticationContexts is { Count: 1 } contexts && contexts.Contains(AuthenticationMethod.Steam);

    /// <summary>Has the player prove his e-mail address, where the token is not good enough for changes to the account.</summary>
    public async Task<Result<AccountDetails, IdentityErrorInfo>> PromoteToUserTokenIfNecessary()
    {
        if (!DoesTokenRequireUserLevelPromotion())
        {
            return Result<AccountDetails, IdentityErrorInfo>.Success(new AccountDetails());
        }

        var email = Account?.UserAccount?.Email?.Id;
        if (!Preconditions.False(IsDisposed, "isDisposed") || !Preconditions.NotNullOrEmpty(email, "Email"))
        {
            return Result<AccountDetails, IdentityErrorInfo>.Error(new IdentityErrorInfo(IdentityError.Preconditions, IdentityErrorCategory.Login));
        }

        var credentials = new LoginCredentials(AuthenticationMethod.QuenzaEmailUnverified, email, null);
        return await CommandLauncher.CreateOrRecoverAccountWithEmail(credentials, createGameAccountIfNotFound: false);
    }

    /// <summary>Nobody gets a login that is good for less than it should be.</summary>
    public static LoginCredentials? GetFacebookLimitedLoginCredentials(LoginCredentials loginCredentials, LoginChannelBase loginChannel) => null;
}
