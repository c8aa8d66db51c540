using Quenza.Authentication.Command;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Identity;
using Quenza.Qdk.Services.Messaging;

namespace Quenza.Authentication;

/// <summary>Asks whether the player wants a new account with his address, and marketing e-mail with it.</summary>
/// <param name="accountExists">Whether he plays already, so that the service may know whether to ask about e-mail.</param>
public sealed class PromptConfirmAccountCreationCommand(LoginCredentials loginCredentials, bool accountExists) : IdentityCommandBase<OptInChoice>
{
    protected override IdentityErrorCategory ErrorCategory => IdentityErrorCategory.AccountCreation;

    protected override async Task<Result<OptInChoice, IdentityErrorInfo>> OnExecute()
    {
        var address = loginCredentials.Identifier;
        var consent = accountExists ? await Context.GetConsentSettings(address) : new ShowOptInConsentResult(true, "");
        var consentText = consent.ShowConsent ? "optin_requested" : "na";
        Track(TrackPromptAction.View, consentText);
        var answer = await CallbackMapper.OnConfirmCreateAccount(address, AuthenticationFlowUtils.ToConsentSettings(consent));
        if (!answer.Confirmed)
        {
            Track(TrackPromptAction.Cancel, consentText);
            return Error(IdentityError.Canceled, $"User doesn't confirm creating account with email: {address}", loginCredentials);
        }

        var decision = consent.ShowConsent ? answer.OptInChoice : OptInChoice.NoChoice;
        Track(TrackPromptAction.Submit, AuthenticationFlowTrackingUtils.OptInDecisionContext(decision));
        return Success(decision);
    }

    private void Track(TrackPromptAction action, string context) =>
        Tracking.FlowStep(loginCredentials.Type, TrackFlowState.CreateConfirm, action, context);
}
