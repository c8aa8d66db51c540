namespace Outside.Social;

/// <summary>How the simulated social network responds to sign-ins. Stored as a number.</summary>
public enum SimulatedLoginOutcome
{
    /// <summary>The player chooses an account in the network's sign-in panel.</summary>
    AskPlayer,

    /// <summary>The player is signed in without a panel, with the account that was used last.</summary>
    SignInLastPlayer,
    Cancelled,
    Failed,

    /// <summary>The network never responds, not even when it is initialised.</summary>
    NoResponse,
}
