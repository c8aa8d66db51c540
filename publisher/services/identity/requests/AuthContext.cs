namespace Quenza.Qdk.Services.Identity;

/// <summary>The purpose of an authentication code.</summary>
public enum AuthContext
{
    Create = 0,
    Recover = 1,
    SecurityChallenge = 2,
    ChangeEmail = 3,
    Verify = 4,
    CreateOrRecover = 5,

    /// <summary>Only used by sign-in. Requests to the service contain <see cref="CreateOrRecover"/> instead.</summary>
    AttributeEmail = 6,
}
