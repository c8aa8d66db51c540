/*
 * Turns each tracking call of a sign-in into one line of text and keeps the lines in the order of
 * the calls. The overrides hand their arguments to Add, many of them after a fixed first word such
 * as "Code" or "Captcha", and Add joins whatever is not null. Tests compare these lines literally,
 * so changing a word or the order of arguments breaks their expectations.
 */
using Quenza.Authentication;
using Quenza.Qdk.Services.Identity;

namespace Publisher.Tests.SignIn;

/// <summary>Records the tracked steps of the sign-in as text.</summary>
public sealed class SignInStepRecorder : AuthenticationFlowTrackingBase
{
    /// <summary>
    /// The list grows until a test clears it, which tests do to see only the steps after a restart.
    /// </summary>
    public List<string> Steps { get; } = [];

    public override void FlowStep(
        AuthenticationMethod authMethod, TrackFlowState flowState, TrackPromptAction promptAction, string? contextOrError = null) =>
        Add(authMethod, flowState, promptAction, contextOrError);

    /// <summary>
    /// A refresh that fails because the account is missing gives "GameAccount Refresh Fail
    /// NotFound". Without an error, the line ends after the action.
    /// </summary>
    public override void FlowStep(
        TrackQisAccount qisAccount, TrackFlowState flowState, TrackPromptAction promptAction, string? contextOrError = null) =>
        Add(qisAccount, flowState, promptAction, contextOrError);

    public override void AuthCode(TrackAuthCodeReason reason, TrackPromptAction promptAction, string? contextOrError = null) =>
        Add("Code", reason, promptAction, contextOrError);

    public override void EmailLink(TrackEmailLinkReason reason, TrackPromptAction promptAction) => Add("Link", reason, promptAction);

    /// <summary>
    /// The action is the second word here, not the third. If no method was chosen, the error moves
    /// up into the third place.
    /// </summary>
    public override void SecurityChallengePrompt(
        TrackPromptAction promptAction, SecurityMethodChoice? securityMethodChoice = null, string? contextOrError = null) =>
        Add("Security", promptAction, securityMethodChoice, contextOrError);

    public override void CaptchaChallengePrompt(TrackPromptAction promptAction, CaptchaChallengeFlowError? errorInfo = null) =>
        Add("Captcha", promptAction, errorInfo);

    public override void AuthenticationPrompt(TrackAuthenticationPromptSource promptSource) => Add("Prompt", promptSource);

    /// <summary>
    /// With a null method, the text is the same as that of the overload above.
    /// </summary>
    public override void AuthenticationPrompt(TrackAuthenticationPromptSource promptSource, AuthenticationMethod? authMethod) =>
        Add("Prompt", promptSource, authMethod);

    public override void SettingsAction(TrackSettingsAction settingsAction) => Add("Settings", settingsAction);

    public override void SettingsAction(
        TrackSettingsAction settingsFlowState, TrackPromptAction settingsPromptAction, string? contextOrError = null) =>
        Add("Settings", settingsFlowState, settingsPromptAction, contextOrError);

    public override void EmailEditAction(TrackPromptAction action, string? contextOrError = null) => Add("Edit", action, contextOrError);

    public override void EmailEditVerifyAction(TrackPromptAction action, string? contextOrError = null) =>
        Add("EditVerify", action, contextOrError);

    public override void EmailAttributionAction(TrackPromptAction action, string? contextOrError = null) =>
        Add("Attribution", action, contextOrError);

    public override void EmailAttributionConfirmationAction(TrackPromptAction action, string? contextOrError = null) =>
        Add("Attributed", action, contextOrError);

    public override void AssociateAnonymousAccount(string anonymousAccountId) => Add("Was", anonymousAccountId);

    protected override void Dispose(bool disposing)
    {
    }

    /// <summary>
    /// Enum values are written by name. Null parts are dropped before joining, so an omitted error
    /// leaves no trailing space.
    /// </summary>
    private void Add(params object?[] parts) => Steps.Add(string.Join(' ', parts.Where(static part => part != null)));
}
