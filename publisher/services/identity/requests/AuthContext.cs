namespace Quenza.Qdk.Services.Identity;

/// <summary>What an authentication code is asked for.</summary>
public enum AuthContext
{
    Create = 0,
    Recover = 1,
    SecurityChallenge = 2,
    ChangeEmail = 3,
    Verify = 4,
    CreateOrRecover = 5,

    /// <summary>Unknown to the service; callers ask for <see cref="CreateOrRecover"/> instead.</summary>
    AttributeEmail = 6,
}
