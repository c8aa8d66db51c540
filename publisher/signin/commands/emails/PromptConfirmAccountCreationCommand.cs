using Quenza.Authentication.Command;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Identity;
using Quenza.Qdk.Services.Messaging;

namespace Quenza.Authentication;

/// <summary>Asks whether the player wants to create an account with their e-mail address, and whether they want marketing e-mail.</summary>
/// <param name="accountExists">Whether a game account is signed in. If so, the service decides whether to ask about marketing
/// e-mail.</param>
public sealed class PromptConfirmAccountCreationCommand(LoginCredentials loginCredentials, bool accountExists)
    : IdentityCommandBase<OptInChoice>
{
    protected override IdentityErrorCategory ErrorCategory => IdentityErrorCategory.AccountCreation;

    protected override async Task<Result<OptInChoice, IdentityErrorInfo>> OnExecute()
    {
        var address = loginCredentials.Identifier;
        var optInSettings = accountExists
            ? await Context.GetConsentSettings(address)
            : new ShowOptInConsentResult(showConsent: true, reason: "");
        var trackingContext = optInSettings.ShowConsent ? "optin_requested" : "na";
        Track(TrackPromptAction.View, trackingContext);
        var confirmation = await CallbackMapper.OnConfirmCreateAccount(address, AuthenticationFlowUtils.ToConsentSettings(optInSettings));
        if (!confirmation.Confirmed)
        {
            Track(TrackPromptAction.Cancel, trackingContext);
            return Error(IdentityError.Canceled, $"User doesn't confirm creating account with email: {address}", loginCredentials);
        }

        var optInDecision = optInSettings.ShowConsent ? confirmation.OptInChoice : OptInChoice.NoChoice;
        Track(TrackPromptAction.Submit, AuthenticationFlowTrackingUtils.OptInDecisionContext(optInDecision));
        return Success(optInDecision);
    }

    private void Track(TrackPromptAction action, string context) =>
        Tracking.FlowStep(loginCredentials.Type, TrackFlowState.CreateConfirm, action, context);
}
