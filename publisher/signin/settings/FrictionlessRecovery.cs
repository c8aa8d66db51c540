using Quenza.Qdk.Services.Identity;

namespace Quenza.Authentication;

/// <summary>An account that was found without asking the player anything.</summary>
/// <param name="authenticationMethod">The login that found it.</param>
public sealed class FrictionlessRecovery(AuthenticationMethod authenticationMethod)
{
    public AuthenticationMethod AuthenticationMethod { get; } = authenticationMethod;
}
