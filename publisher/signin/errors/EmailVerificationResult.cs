using Quenza.Qdk.Services.Identity;

namespace Quenza.Authentication;

/// <summary>An e-mail address that a player has shown to be his.</summary>
/// <param name="creatingAccount">Whether nobody was known by it yet.</param>
public sealed class EmailVerificationResult(LoginCredentials loginCredentials, bool creatingAccount, OptInChoice optInDecision)
{
    public LoginCredentials LoginCredentials { get; } = loginCredentials;

    public bool CreatingAccount { get; } = creatingAccount;

    public OptInChoice OptInDecision { get; } = optInDecision;
}
