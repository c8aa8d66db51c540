namespace Quenza.Authentication;

/// <summary>How far an account has come on the way to an e-mail address that counts as this game's player's.</summary>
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
