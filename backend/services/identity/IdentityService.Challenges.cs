namespace Backend;

/// <content>Requires additional proof of the player's identity, such as another login or a solved captcha.</content>
internal sealed partial class IdentityService
{
    /// <summary>
    /// Checks the additional proof of identity in a request, such as another login or a solved captcha. While
    /// <see cref="FaultKind.Challenge"/> is simulated, requests without such a proof are rejected.
    /// </summary>
    private void CheckChallenge(ServiceRequest request, IdentityBody body, GameAccount? gameAccount)
    {
        if (body.SecurityChallengeLogin is { } login)
        {
            CheckChallengeLogin(login, gameAccount);
        }
        else if (TryTriggerFault(FaultKind.Challenge, request, gameAccount))
        {
            throw CreateChallengeException(gameAccount);
        }
    }

    private void CheckChallengeLogin(Login login, GameAccount? gameAccount)
    {
        if (login.Type == "CAPTCHA")
        {
            CheckCaptcha(login.Secret, "auth");
            return;
        }

        var identity = _credentials.Verify(login);
        if (gameAccount == null)
        {
            return;
        }

        var userAccount = _accounts.FindUserAccount(gameAccount);
        var attachedLogin = userAccount?.Logins.GetValueOrDefault(identity.Kind);
        if (userAccount == null || attachedLogin?.Id != identity.Id || !identity.IsVerified)
        {
            throw new IdentityException("qis.auth.accessDenied", "This login does not belong to the account.");
        }

        // A player who received the code by e-mail has also verified the address.
        userAccount.Logins[identity.Kind] = attachedLogin with { IsVerified = true };
        _accounts.Save(userAccount);
    }

    private void CheckCaptcha(string? token, string errorFamily)
    {
        if (!_captchas.IsSolved(token))
        {
            throw new IdentityException($"qis.{errorFamily}.invalidCaptcha", "The captcha was not solved.");
        }
    }

    private IdentityException CreateChallengeException(GameAccount? gameAccount)
    {
        var logins = _accounts.FindUserAccount(gameAccount)?.Logins;
        var facebook = CreateOption(LoginKind.Facebook);
        var email = CreateOption(LoginKind.Email);
        return CreateChallengeException("auth", new { facebook, email_authcode = email, captcha = CreateCaptcha() });

        object? CreateOption(string kind) =>
            logins?.GetValueOrDefault(kind) is { } login ? new { id = login.Id, label = login.Name ?? login.Id } : null;
    }

    private static IdentityException CreateChallengeException(string errorFamily, object options) =>
        new($"qis.{errorFamily}.securityChallenge", "Another proof of identity is required.", new { security_challenge_options = options });

    private object CreateCaptcha()
    {
        var id = _captchas.Create();
        return new { id, label = $"https://captcha.quenza.example/{id}" };
    }
}
