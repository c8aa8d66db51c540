namespace Quenza.Authentication;

/// <summary>Specifies what to do with an existing account that was found without asking the player.</summary>
public enum FrictionlessRecoveryChoice
{
    RecoverOrCreateAttached = 0,

    /// <summary>Ignore the account and create a new one.</summary>
    Cancel = 1,
}
