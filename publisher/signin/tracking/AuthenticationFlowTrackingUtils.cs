namespace Quenza.Authentication;

/// <summary>Converts values to the names that are used in the statistics of the sign-in funnel.</summary>
public static class AuthenticationFlowTrackingUtils
{
    public static string OptInDecisionContext(OptInChoice choice) => choice switch
    {
        OptInChoice.No => "optout",
        OptInChoice.Yes => "optin",
        _ => "na",
    };
}
