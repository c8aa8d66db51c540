namespace Quenza.Authentication;

/// <summary>Texts for steps of the sign-in funnel.</summary>
public static class AuthenticationFlowTrackingUtils
{
    public static string OptInDecisionContext(OptInChoice choice) => choice switch
    {
        OptInChoice.No => "optout",
        OptInChoice.Yes => "optin",
        _ => "na",
    };
}
