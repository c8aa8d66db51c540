using Quenza.Core.QLogger;
using Quenza.Qdk.Services.Identity;

namespace Quenza.Authentication.Impl;

/// <summary>
/// Maps the values of an enumeration to their names in the statistics. Unknown values are logged and get a fallback name.
/// </summary>
internal sealed class TrackingNames<T>(string fallback, params string[] names)
    where T : struct, Enum
{
    public string this[T value]
    {
        get
        {
            var index = Convert.ToInt32(value, null);
            if (index >= 0 && index < names.Length)
            {
                return names[index];
            }

            Log<AuthenticationFlowTracking>.Error($"Unexpected {typeof(T).Name}: {{0}}", value);
            return fallback;
        }
    }
}

/// <summary>The names used in the sign-in funnel statistics.</summary>
internal static class TrackingNames
{
    private const int UnknownStateStep = -9;

    public static readonly TrackingNames<AuthenticationMethod> MethodNames = new(
        "unknown_auth",
        "sso",
        "email",
        "email",
        "email",
        "phone",
        "facebook_auth",
        "apple_auth",
        "google_auth",
        "draft5_anon",
        "siwa_auth",
        "google_auth",
        "line",
        "web_session",
        "linking_session",
        "steam_auth",
        "email",
        "snuid",
        "install_credentials");

    public static readonly TrackingNames<TrackQisAccount> AccountNames = new("unknown_qis_account", "game_account", "user_account");

    public static readonly TrackingNames<TrackFlowState> StateNames = new(
        "unknown_state",
        "refresh",
        "connect",
        "connect_frictionless",
        "create_confirm",
        "frictionless_choice",
        "create",
        "recover_with_creds",
        "account_recovery",
        "account_attach",
        "logout",
        "verify",
        "attribution_complete");

    public static readonly TrackingNames<TrackPromptAction> ActionNames = new(
        "unknown_action", "view", "cancel", "submit", "success", "fail", "resend", "confirm", "update");

    public static readonly TrackingNames<TrackAuthCodeReason> AuthCodeReasonNames = new(
        "unknown_auth_code_reason",
        "verification",
        "verification_existing",
        "security_challenge",
        "email_update",
        "verification_required",
        "email_attribution");

    public static readonly TrackingNames<TrackEmailLinkReason> LinkReasonNames = new(
        "unknown_email_link_reason", "verification", "manual_verification");

    public static readonly TrackingNames<SecurityMethodChoice> SecurityMethodNames = new(
        "unknown_security_method_choice", "facebook_auth", "auth_code", "password", "captcha");

    public static readonly TrackingNames<TrackAuthenticationPromptSource> SourceNames = new(
        "unknown_authentication_prompt_source",
        "title_screen",
        "settings_page",
        "friends_list",
        "inbox",
        "interstitial",
        "level_leaderboard",
        "ftue",
        "reauthentication");

    public static readonly TrackingNames<TrackSettingsAction> SettingsActionNames = new(
        "unknown_settings_action",
        "logout",
        "fb_disconnect",
        "email_verify",
        "email_update",
        "password_change",
        "email_attribute",
        "steam_detach");

    // The number of the first step of each TrackFlowState. A state has up to three steps: view, submit or cancel, and result.
    private static readonly int[] FirstStepOfState = [0, 3, 3, 6, 6, 9, 12, 12, 9, 15, 18, 21];

    // The step of each TrackPromptAction from View to Resend.
    private static readonly string[] EmailEditSteps = ["1", "2", "2", "3", "3", "2"];

    /// <summary>Returns the number of a step in the sign-in funnel.</summary>
    public static int GetFlowStep(TrackFlowState state, TrackPromptAction action)
    {
        if (state is < 0 or > TrackFlowState.AttributionComplete)
        {
            Log<AuthenticationFlowTracking>.Error("Unexpected TrackFlowState: {0}", state);
            return UnknownStateStep + GetStepWithinState(action);
        }

        return FirstStepOfState[(int)state] + GetStepWithinState(action);
    }

    private static int GetStepWithinState(TrackPromptAction action) => action switch
    {
        TrackPromptAction.View => 0,
        TrackPromptAction.Cancel or TrackPromptAction.Submit => 1,
        _ => 2,
    };

    public static string GetEmailEditStep(TrackPromptAction action)
    {
        if (action is >= 0 and <= TrackPromptAction.Resend)
        {
            return EmailEditSteps[(int)action];
        }

        Log<AuthenticationFlowTracking>.Error("Unexpected TrackPromptAction: {0}", action);
        return "unknown_action";
    }
}
