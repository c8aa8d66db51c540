namespace Quenza.Authentication;

/// <summary>What a player says when another account has his login.</summary>
public enum RecoveryChoice
{
    /// <summary>The player keeps the account that he has.</summary>
    Cancel = 0,

    /// <summary>The player takes the account that has his login.</summary>
    Recover = 1,

    /// <summary>The player was not asked; the conflict goes back to whoever caused it.</summary>
    AttachConflictPassthrough = 2,
}
