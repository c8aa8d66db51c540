using Quenza.Core.ErrorHandling;
using Quenza.Core.QLogger;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Identity;
using Quenza.Qdk.Services.Messaging;

namespace Quenza.Authentication;

/// <content>Queries and changes the signed-in account.</content>
public partial class AuthenticationFlowContext
{
    public virtual Task<Result<SecurityLoginCredentials, IdentityErrorInfo>> ResolveSecurityChallenge(
        SecurityChallengeInfo? info, LoginCredentials? loginCredentials) =>
        CommandLauncher.ResolveSecurityChallenge(info, loginCredentials);

    /// <summary>
    /// Saves the player's consent to marketing e-mail. Does nothing if the player has not consented. Errors are logged, but not returned.
    /// </summary>
    public async Task SetEmailOptIn(OptInChoice optInDecision, OptOutStatusInputType inputType)
    {
        if (optInDecision != OptInChoice.Yes)
        {
            return;
        }

        var categoryOptouts = new CategoryOptouts(marketing: 0);
        var result = await MessagingService.SetOptInStatusV2(optIn: true, inputType, appAuthPid: null, categoryOptouts);
        if (result.IsSuccessful)
        {
            Log<AuthenticationFlowContext>.Trace("Save Email Opt-In Succeeded. User Opted-In to Marketing Emails");
        }
        else
        {
            Log<AuthenticationFlowContext>.Error("Save Email Opt-In Failed - {0}", result.ErrorValue);
        }
    }

    /// <summary>
    /// Returns whether the player must be asked for consent to marketing e-mail. If the request fails, the player must be asked.
    /// </summary>
    public async Task<ShowOptInConsentResult> GetConsentSettings(string? emailAddress)
    {
        var result = await MessagingService.ShouldShowConsentPrompt(emailAddress, ipAddress: null, checkForDoubleOptIn: true);
        return result.IsSuccessful ? result.SuccessValue : new ShowOptInConsentResult(showConsent: true, reason: "");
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

    /// <summary>Returns whether the player's token permits playing the game, but not changing the account.</summary>
    public bool DoesTokenRequireUserLevelPromotion() =>
        Account?.QisToken?.AuthenticationContexts is { Count: 1 } contexts && contexts.Contains(AuthenticationMethod.Steam);

    /// <summary>Asks the player to verify their e-mail address if their token does not permit changing the account.</summary>
    /// <remarks>Succeeds with an empty account if the token already permits this.</remarks>
    public async Task<Result<AccountDetails, IdentityErrorInfo>> PromoteToUserTokenIfNecessary()
    {
        if (!DoesTokenRequireUserLevelPromotion())
        {
            return Result<AccountDetails, IdentityErrorInfo>.Success(new AccountDetails());
        }

        var email = Account?.UserAccount?.Email?.Id;
        if (!Preconditions.False(IsDisposed, "isDisposed") || !Preconditions.NotNullOrEmpty(email, "Email"))
        {
            return Result<AccountDetails, IdentityErrorInfo>.Error(
                new IdentityErrorInfo(IdentityError.Preconditions, IdentityErrorCategory.Login));
        }

        var credentials = new LoginCredentials(AuthenticationMethod.QuenzaEmailUnverified, email, secret: null);
        return await CommandLauncher.CreateOrRecoverAccountWithEmail(credentials, createGameAccountIfNotFound: false);
    }

    /// <summary>
    /// Returns Facebook limited login credentials to try as a fallback. Always null, because this platform does not support them.
    /// </summary>
    public static LoginCredentials? GetFacebookLimitedLoginCredentials(LoginCredentials loginCredentials, LoginChannelBase loginChannel) =>
        null;
}
