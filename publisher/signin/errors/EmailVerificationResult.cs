using Quenza.Qdk.Services.Identity;

namespace Quenza.Authentication;

/// <summary>An e-mail address that has been verified or does not need verification.</summary>
/// <param name="creatingAccount">Whether no account uses the address yet.</param>
public sealed class EmailVerificationResult(LoginCredentials loginCredentials, bool creatingAccount, OptInChoice optInDecision)
{
    public LoginCredentials LoginCredentials { get; } = loginCredentials;

    public bool CreatingAccount { get; } = creatingAccount;

    public OptInChoice OptInDecision { get; } = optInDecision;
}
