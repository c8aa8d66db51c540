namespace Quenza.Authentication;

/// <summary>
/// The state of the account's e-mail address: whether it exists, is verified, and has been confirmed for this game ("attributed").
/// </summary>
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
