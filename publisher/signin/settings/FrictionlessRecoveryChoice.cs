namespace Quenza.Authentication;

/// <summary>Specifies what to do with an existing login that was found automatically, without a prompt.</summary>
public enum FrictionlessRecoveryChoice
{
    RecoverOrCreateAttached = 0,

    /// <summary>Ignores the existing login and creates a new account.</summary>
    Cancel = 1,
}
