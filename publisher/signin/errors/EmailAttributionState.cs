namespace Quenza.Authentication;

/// <summary>The progress of verifying an account's e-mail address and attributing it to the player of this game.</summary>
public enum EmailAttributionState
{
    GameAccountNotCreated = 0,
    UserAccountNotCreated = 1,
    EmailNotAttached = 2,
    NotVerifiedOrAttributed = 3,
    VerifiedNotAttributed = 4,
    AttributedNotVerified = 5,
    AttributedAndVerified = 6,
}
