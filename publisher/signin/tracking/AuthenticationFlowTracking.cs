using Quenza.Core.ErrorHandling;
using Quenza.Core.QLogger;
using Quenza.Core.Util;
using Quenza.Qdk.Durezazi.Duvaz;
using Quenza.Qdk.Services.Identity;
using static Quenza.Authentication.Impl.TrackTexts;

namespace Quenza.Authentication.Impl;

/// <summary>Reports the sign-in funnel to the publisher's tracking service. All events of a program run are numbered consecutively.</summary>
public sealed class AuthenticationFlowTracking(TrackServiceBase? trackService) : AuthenticationFlowTrackingBase
{
    public const string CounterAuth = "qis_auth";
    public const string CounterUpdate = "qis_update";
    public const string KingdomSettings = "settings_manage";

    private readonly TrackServiceBase? _trackService = Preconditions.NotNull(trackService, "trackService") ? trackService : null;
    private int _sessionCounter = 1;

    public override void FlowStep(
        AuthenticationMethod authMethod, TrackFlowState flowState, TrackPromptAction promptAction, string? contextOrError = null) =>
        Step(Methods[authMethod], flowState, promptAction, contextOrError);

    public override void FlowStep(
        TrackQisAccount qisAccount, TrackFlowState flowState, TrackPromptAction promptAction, string? contextOrError = null) =>
        Step(Accounts[qisAccount], flowState, promptAction, contextOrError);

    public override void AuthCode(TrackAuthCodeReason reason, TrackPromptAction promptAction, string? contextOrError = null) =>
        Count(CounterAuth, "auth_code", AuthCodeReasons[reason], Actions[promptAction], contextOrError);

    public override void EmailLink(TrackEmailLinkReason reason, TrackPromptAction promptAction) =>
        Count(CounterAuth, "email_link", LinkReasons[reason], Actions[promptAction]);

    public override void RecoverPrompt(IdentityErrorInfo? errorInfo, TrackPromptAction promptAction, string? contextOrError = null)
    {
        var checks = default(MultiPreconditions);
        checks.NotNull(errorInfo, "errorInfo");
        checks.True(errorInfo?.IdentityError == IdentityError.AttachConflict, "AttachConflict");
        if (!checks.IsSuccessful)
        {
            return;
        }

        var credentials = errorInfo!.LoginCredentials;
        var method = credentials == null ? null : Methods[credentials.Type];
        Count(CounterAuth, method, "confirmation_switch_existing", Actions[promptAction], contextOrError);
    }

    public override void SecurityChallengePrompt(
        TrackPromptAction promptAction, SecurityMethodChoice? securityMethodChoice = null, string? contextOrError = null)
    {
        if (securityMethodChoice == null)
        {
            Count(CounterAuth, "security_challenge", "todo_reason", Actions[promptAction], contextOrError);
            return;
        }

        Count(
            CounterAuth,
            "security_challenge",
            "todo_reason",
            Actions[promptAction],
            SecurityMethods[securityMethodChoice.Value],
            contextOrError);
    }

    public override void CaptchaChallengePrompt(TrackPromptAction promptAction, CaptchaChallengeFlowError? errorInfo = null)
    {
        var error = errorInfo == null ? null : StringUtil.ToStringInvariant((int)errorInfo);
        Count(CounterAuth, "captcha", null, Actions[promptAction], error, error);
    }

    public override void AuthenticationPrompt(TrackAuthenticationPromptSource promptSource) =>
        Count(CounterAuth, "signup", null, "view", Sources[promptSource], "2");

    public override void AuthenticationPrompt(TrackAuthenticationPromptSource promptSource, AuthenticationMethod? authMethod) =>
        Count(CounterAuth, "signup", authMethod is { } method ? Methods[method] : "guest_login", "submit", Sources[promptSource], "2");

    public override void SettingsAction(TrackSettingsAction settingsAction) =>
        Count(CounterUpdate, KingdomSettings, Settings[settingsAction], "submit", null, "2");

    public override void SettingsAction(
        TrackSettingsAction settingsFlowState, TrackPromptAction settingsPromptAction, string? contextOrError = null) =>
        Count(CounterUpdate, KingdomSettings, Settings[settingsFlowState], Actions[settingsPromptAction], contextOrError, "2");

    public override void EmailEditAction(TrackPromptAction action, string? contextOrError = null) =>
        Count(CounterUpdate, "email_edit", "update", Actions[action], contextOrError, EditStep(action));

    public override void EmailEditVerifyAction(TrackPromptAction action, string? contextOrError = null) =>
        Count(CounterUpdate, "email_edit", "email_updated", Actions[action], contextOrError, "4");

    public override void EmailAttributionAction(TrackPromptAction action, string? contextOrError = null) =>
        Count(CounterAuth, "email_attribution", "attribution", Actions[action], contextOrError);

    public override void EmailAttributionConfirmationAction(TrackPromptAction action, string? contextOrError = null) =>
        Count(CounterAuth, "email_attribution", "attribution_confirmation", Actions[action], contextOrError);

    public override void AssociateAnonymousAccount(string anonymousAccountId) =>
        _trackService?.LogAssociate(CounterAuth, "", new Taxonomy("anonymous_account", "associate", anonymousAccountId, "", null));

    /// <summary>Does nothing, because events are also reported after disposal.</summary>
    protected override void Dispose(bool disposing)
    {
    }

    private void Step(string account, TrackFlowState state, TrackPromptAction action, string? contextOrError)
    {
        var step = StringUtil.ToStringInvariant(TrackTexts.FlowStep(state, action));
        Count(CounterAuth, account, States[state], Actions[action], contextOrError, step);
    }

    private void Count(string counter, string? kingdom, string? phylum, string? clazz, string? family = null, string? genus = null)
    {
        var taxonomy = new Taxonomy(kingdom, phylum, clazz, family, genus);
        _trackService?.LogCount(counter, _sessionCounter++, taxonomy);
        Log<AuthenticationFlowTracking>.Trace("Identities Taxonomy: {0}", taxonomy);
    }
}
