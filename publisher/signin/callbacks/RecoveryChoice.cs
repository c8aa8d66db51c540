namespace Quenza.Authentication;

/// <summary>What a player says when another account has his login.</summary>
public enum RecoveryChoice
{
    /// <summary>He keeps the account that he has.</summary>
    Cancel = 0,

    /// <summary>He takes the other one.</summary>
    Recover = 1,

    /// <summary>He was not asked; the conflict goes back to whoever caused it.</summary>
    AttachConflictPassthrough = 2,
}
