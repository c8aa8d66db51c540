using Quenza.Core.ErrorHandling;
using Quenza.Core.QLogger;
using Quenza.Core.Util;
using Quenza.Qdk.Durezazi.Duvaz;
using Quenza.Qdk.Services.Identity;
using static Quenza.Authentication.Impl.TrackingNames;

namespace Quenza.Authentication.Impl;

/// <summary>
/// Reports the sign-in funnel to the publisher's tracking service. All events are numbered consecutively until the program ends.
/// </summary>
public sealed class AuthenticationFlowTracking(TrackServiceBase? trackService) : AuthenticationFlowTrackingBase
{
    public const string CounterAuth = "qis_auth";
    public const string CounterUpdate = "qis_update";
    public const string KingdomSettings = "settings_manage";

    private readonly TrackServiceBase? _trackService = Preconditions.NotNull(trackService, "trackService") ? trackService : null;
    private int _sessionCounter = 1;

    public override void FlowStep(
        AuthenticationMethod authMethod, TrackFlowState flowState, TrackPromptAction promptAction, string? contextOrError = null) =>
        LogFlowStep(MethodNames[authMethod], flowState, promptAction, contextOrError);

    public override void FlowStep(
        TrackQisAccount qisAccount, TrackFlowState flowState, TrackPromptAction promptAction, string? contextOrError = null) =>
        LogFlowStep(AccountNames[qisAccount], flowState, promptAction, contextOrError);

    public override void AuthCode(TrackAuthCodeReason reason, TrackPromptAction promptAction, string? contextOrError = null) =>
        LogCount(CounterAuth, "auth_code", AuthCodeReasonNames[reason], ActionNames[promptAction], contextOrError);

    public override void EmailLink(TrackEmailLinkReason reason, TrackPromptAction promptAction) =>
        LogCount(CounterAuth, "email_link", LinkReasonNames[reason], ActionNames[promptAction]);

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
        var method = credentials == null ? null : MethodNames[credentials.Type];
        LogCount(CounterAuth, method, "confirmation_switch_existing", ActionNames[promptAction], contextOrError);
    }

    public override void SecurityChallengePrompt(
        TrackPromptAction promptAction, SecurityMethodChoice? securityMethodChoice = null, string? contextOrError = null)
    {
        // The reason for the challenge is not recorded. The reports contain this placeholder instead.
        const string Reason = "todo_reason";
        if (securityMethodChoice == null)
        {
            LogCount(CounterAuth, "security_challenge", Reason, ActionNames[promptAction], contextOrError);
            return;
        }

        LogCount(
            CounterAuth,
            "security_challenge",
            Reason,
            ActionNames[promptAction],
            SecurityMethodNames[securityMethodChoice.Value],
            contextOrError);
    }

    public override void CaptchaChallengePrompt(TrackPromptAction promptAction, CaptchaChallengeFlowError? errorInfo = null)
    {
        var error = errorInfo == null ? null : StringUtil.ToStringInvariant((int)errorInfo);
        LogCount(CounterAuth, "captcha", null, ActionNames[promptAction], error, error);
    }

    public override void AuthenticationPrompt(TrackAuthenticationPromptSource promptSource) =>
        LogCount(CounterAuth, "signup", null, "view", SourceNames[promptSource], "2");

    public override void AuthenticationPrompt(TrackAuthenticationPromptSource promptSource, AuthenticationMethod? authMethod)
    {
        var methodName = authMethod is { } method ? MethodNames[method] : "guest_login";
        LogCount(CounterAuth, "signup", methodName, "submit", SourceNames[promptSource], "2");
    }

    public override void SettingsAction(TrackSettingsAction settingsAction) =>
        LogCount(CounterUpdate, KingdomSettings, SettingsActionNames[settingsAction], "submit", null, "2");

    public override void SettingsAction(
        TrackSettingsAction settingsFlowState, TrackPromptAction settingsPromptAction, string? contextOrError = null) =>
        LogCount(
            CounterUpdate, KingdomSettings, SettingsActionNames[settingsFlowState], ActionNames[settingsPromptAction], contextOrError, "2");

    public override void EmailEditAction(TrackPromptAction action, string? contextOrError = null) =>
        LogCount(CounterUpdate, "email_edit", "update", ActionNames[action], contextOrError, GetEmailEditStep(action));

    public override void EmailEditVerifyAction(TrackPromptAction action, string? contextOrError = null) =>
        LogCount(CounterUpdate, "email_edit", "email_updated", ActionNames[action], contextOrError, "4");

    public override void EmailAttributionAction(TrackPromptAction action, string? contextOrError = null) =>
        LogCount(CounterAuth, "email_attribution", "attribution", ActionNames[action], contextOrError);

    public override void EmailAttributionConfirmationAction(TrackPromptAction action, string? contextOrError = null) =>
        LogCount(CounterAuth, "email_attribution", "attribution_confirmation", ActionNames[action], contextOrError);

    public override void AssociateAnonymousAccount(string anonymousAccountId) =>
        _trackService?.LogAssociate(CounterAuth, "", new Taxonomy("anonymous_account", "associate", anonymousAccountId, "", null));

    /// <summary>Does nothing, because events are still reported after disposal.</summary>
    protected override void Dispose(bool disposing)
    {
    }

    private void LogFlowStep(string account, TrackFlowState state, TrackPromptAction action, string? contextOrError)
    {
        var step = StringUtil.ToStringInvariant(TrackingNames.GetFlowStep(state, action));
        LogCount(CounterAuth, account, StateNames[state], ActionNames[action], contextOrError, step);
    }

    private void LogCount(string counter, string? kingdom, string? phylum, string? clazz, string? family = null, string? genus = null)
    {
        var taxonomy = new Taxonomy(kingdom, phylum, clazz, family, genus);
        _trackService?.LogCount(counter, _sessionCounter++, taxonomy);
        Log<AuthenticationFlowTracking>.Trace("Identities Taxonomy: {0}", taxonomy);
    }
}
