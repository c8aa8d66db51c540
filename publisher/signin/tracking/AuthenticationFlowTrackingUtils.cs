namespace Quenza.Authentication;

/// <summary>Converts values to the names used in the sign-in funnel statistics.</summary>
public static class AuthenticationFlowTrackingUtils
{
    public static string OptInDecisionContext(OptInChoice choice) => choice switch
    {
        OptInChoice.No => "optout",
        OptInChoice.Yes => "optin",
        _ => "na",
    };
}
