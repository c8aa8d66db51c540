namespace Quenza.Authentication;

/// <summary>Specifies what to do with an existing account that was found automatically, without a prompt.</summary>
public enum FrictionlessRecoveryChoice
{
    RecoverOrCreateAttached = 0,

    /// <summary>Ignores the existing account and creates a new one.</summary>
    Cancel = 1,
}
