namespace Quenza.Authentication;

/// <summary>What to do with an account that was found without asking.</summary>
public enum FrictionlessRecoveryChoice
{
    RecoverOrCreateAttached = 0,

    /// <summary>Leave it alone and begin anew.</summary>
    Cancel = 1,
}
