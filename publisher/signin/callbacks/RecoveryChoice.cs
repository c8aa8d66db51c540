namespace Quenza.Authentication;

/// <summary>The player's choice when their login already belongs to another account.</summary>
public enum RecoveryChoice
{
    /// <summary>The player keeps the current account.</summary>
    Cancel = 0,

    /// <summary>The player switches to the account that owns the login.</summary>
    Recover = 1,

    /// <summary>The player was not asked to choose an account. The caller receives the conflict as an error.</summary>
    AttachConflictPassthrough = 2,
}
