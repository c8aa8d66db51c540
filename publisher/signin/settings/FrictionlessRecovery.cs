using Quenza.Qdk.Services.Identity;

namespace Quenza.Authentication;

/// <summary>An existing login that was found without asking the player.</summary>
/// <param name="authenticationMethod">The method of the login.</param>
public sealed class FrictionlessRecovery(AuthenticationMethod authenticationMethod)
{
    public AuthenticationMethod AuthenticationMethod { get; } = authenticationMethod;
}
