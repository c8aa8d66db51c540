using Quenza.Core.Util;
using Quenza.Qdk.Services.Identity;
using Quenza.Qdk.Services.Messaging;

namespace Quenza.Authentication.Command;

/// <summary>Lets the player confirm or change the e-mail address to use in this game ("attribution").</summary>
public sealed class AttributeEmailCommand : AccountCommandBase
{
    protected override IdentityErrorCategory ErrorCategory => IdentityErrorCategory.EmailAttribution;

    protected override async Task<Result<AccountDetails, IdentityErrorInfo>> OnExecute()
    {
        switch (Context.GetEmailAttributionState())
        {
            case EmailAttributionState.GameAccountNotCreated:
                return Error(IdentityError.NoAccountForEmailAttribution);

            case EmailAttributionState.AttributedAndVerified:
                return Error(IdentityError.EmailAlreadyAttributed);

            case EmailAttributionState.UserAccountNotCreated or EmailAttributionState.EmailNotAttached:
                var result = await CommandLauncher.Attach(AuthenticationMethod.QuenzaEmailUnverified, AuthContext.AttributeEmail);
                if (result.IsSuccessful)
                {
                    await PromptForOptIn(result.SuccessValue.UserAccount?.Email?.Id, isNewAddress: true);
                }

                return result;

            default:
                return await CallbackMapper.OnPromptEmailAttribution(Tracking, Account!.UserAccount!.Email!.Id, Submit);
        }
    }

    /// <summary>
    /// Handles the address submitted by the player. A new address replaces the current one. Otherwise, the current address is verified if
    /// necessary, and marked as confirmed.
    /// </summary>
    private async Task<Result<AccountDetails, IdentityErrorInfo>> Submit(LoginCredentials credentials)
    {
        if (Account is not { GameAccount: not null, UserAccount.Email: { Id: { } currentAddress } email })
        {
            return Error(PreconditionError);
        }

        var enteredAddress = credentials.Identifier;
        if (string.IsNullOrEmpty(enteredAddress))
        {
            return Error(IdentityError.EmailAddressInvalid);
        }

        if (!string.Equals(enteredAddress, currentAddress, StringComparison.OrdinalIgnoreCase))
        {
            Tracking.EmailAttributionAction(TrackPromptAction.Update);
            var updateResult = await CommandLauncher.UpdateEmail(credentials);
            return updateResult.IsSuccessful
                ? await CompleteIfEmailAttributed(enteredAddress)
                : ErrorWithCommandCategory(updateResult.ErrorValue);
        }

        Tracking.EmailAttributionAction(TrackPromptAction.Confirm);
        if (!email.Verified)
        {
            var verificationResult = await VerifyAndSignIn(enteredAddress);
            if (!verificationResult.IsSuccessful)
            {
                return ErrorWithCommandCategory(verificationResult.ErrorValue);
            }
        }

        return await AttributeEmailAddress(enteredAddress);
    }

    /// <summary>Lets the player verify the e-mail address, and signs them in with it.</summary>
    private async Task<Result<AccountDetails, IdentityErrorInfo>> VerifyAndSignIn(string address)
    {
        var verificationResult = await CommandLauncher.VerifyEmail(address, AuthContext.AttributeEmail);
        if (!verificationResult.IsSuccessful)
        {
            return Error(verificationResult.ErrorValue);
        }

        var verifiedCredentials = verificationResult.SuccessValue.LoginCredentials;
        var securityCredentials = new SecurityLoginCredentials(
            SecurityLoginType.QuenzaEmailToken, verifiedCredentials.Identifier, verifiedCredentials.Secret);
        return await CommandLauncher.LoginAccount(Account, securityCredentials);
    }

    /// <summary>Informs the identity service that the player has confirmed the e-mail address, and updates the signed-in account.</summary>
    private async Task<Result<AccountDetails, IdentityErrorInfo>> AttributeEmailAddress(string address)
    {
        var accountAtRequest = Account!;
        var result = await IdentityService.AttributeEmail(accountAtRequest.GameAccount!.PlayerId.Value, address, DefaultLocale);
        if (!result.IsSuccessful)
        {
            return Error(result.ErrorValue);
        }

        if (!Context.IsSignedIn(accountAtRequest))
        {
            return AccountChangedError();
        }

        // The same account may have received a new token in the meantime, which must be kept.
        var currentAccount = Account!;
        var gameAccount = result.SuccessValue.GameAccount ?? currentAccount.GameAccount;
        var userAccount = result.SuccessValue.UserAccount ?? currentAccount.UserAccount;
        currentAccount.UpdateAccountInfo(new AccountInfo(gameAccount, userAccount));
        Context.SaveAndSetSession(currentAccount);
        return await CompleteIfEmailAttributed(address);
    }

    /// <summary>
    /// If the account's e-mail address is now confirmed for this game, asks the player about marketing e-mail and returns success.
    /// Otherwise, returns an error.
    /// </summary>
    private async Task<Result<AccountDetails, IdentityErrorInfo>> CompleteIfEmailAttributed(string address)
    {
        if (Account?.UserAccount?.Email?.Attributed != true)
        {
            return Error(IdentityError.EmailAttributionFailed);
        }

        await PromptForOptIn(address, isNewAddress: false);
        return Success();
    }

    /// <summary>Tells the player that this game now uses the e-mail address, and asks about marketing e-mail if necessary.</summary>
    private async Task PromptForOptIn(string? address, bool isNewAddress)
    {
        var consent = await Context.GetConsentSettings(address);
        Tracking.EmailAttributionConfirmationAction(TrackPromptAction.View, consent.ShowConsent ? "optin_requested" : "na");
        var promptedChoice = await CallbackMapper.OnPromptEmailAttributionComplete(
            address, AuthenticationFlowUtils.ToConsentSettings(consent));
        var optInDecision = consent.ShowConsent ? promptedChoice : OptInChoice.NoChoice;
        Tracking.EmailAttributionConfirmationAction(
            TrackPromptAction.Success, AuthenticationFlowTrackingUtils.OptInDecisionContext(optInDecision));
        _ = Context.SetEmailOptIn(
            optInDecision, isNewAddress ? OptOutStatusInputType.CreateAccount : OptOutStatusInputType.EmailAttribution);
    }
}
