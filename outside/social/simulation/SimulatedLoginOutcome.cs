namespace Outside.Social;

/// <summary>How the simulated social network responds to sign-ins. Stored as a number.</summary>
public enum SimulatedLoginOutcome
{
    /// <summary>The player chooses an account.</summary>
    AskPlayer,

    /// <summary>The last account is signed in without asking the player.</summary>
    SignInLastPlayer,
    Cancelled,
    Failed,

    /// <summary>The network never responds, not even when it is initialised.</summary>
    NoResponse,
}
