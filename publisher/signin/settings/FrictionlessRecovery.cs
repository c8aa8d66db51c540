using Quenza.Qdk.Services.Identity;

namespace Quenza.Authentication;

/// <summary>An existing account that was found without asking the player.</summary>
/// <param name="authenticationMethod">The login method that was used to find the account.</param>
public sealed class FrictionlessRecovery(AuthenticationMethod authenticationMethod)
{
    public AuthenticationMethod AuthenticationMethod { get; } = authenticationMethod;
}
