namespace Quenza.Authentication;

/// <summary>The progress of an account towards a verified e-mail address that is attributed to the player of this game.</summary>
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
