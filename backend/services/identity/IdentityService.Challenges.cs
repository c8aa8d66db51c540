namespace Backend;

/// <content>Asks for additional proof of the player's identity when a request looks suspicious.</content>
internal sealed partial class IdentityService
{
    /// <summary>
    /// Checks the additional proof in the request. If there is none, throws an error while <see cref="FaultKind.Challenge"/> is active.
    /// </summary>
    private void CheckChallenge(ServiceRequest request, IdentityBody body, GameAccount? gameAccount)
    {
        if (body.SecurityChallengeLogin is { } login)
        {
            CheckChallengeLogin(login, gameAccount);
        }
        else if (TryTriggerFault(FaultKind.Challenge, request, gameAccount))
        {
            throw CreateChallenge(gameAccount);
        }
    }

    private void CheckChallengeLogin(Login login, GameAccount? gameAccount)
    {
        if (login.Type == "CAPTCHA")
        {
            CheckCaptcha(login.Secret, "auth");
            return;
        }

        var proof = _credentials.Check(login);
        if (gameAccount == null)
        {
            return;
        }

        var userAccount = _accounts.FindUserAccount(gameAccount);
        var attached = userAccount?.Logins.GetValueOrDefault(proof.Kind);
        if (userAccount == null || attached?.Id != proof.Id || !proof.IsVerified)
        {
            throw new IdentityError("qis.auth.accessDenied", "This login does not belong to the account.");
        }

        // A player who received the code by e-mail has also verified the address.
        userAccount.Logins[proof.Kind] = attached with { IsVerified = true };
        _accounts.Save(userAccount);
    }

    private void CheckCaptcha(string? token, string family)
    {
        if (!_captchas.IsSolved(token))
        {
            throw new IdentityError($"qis.{family}.invalidCaptcha", "The captcha was not solved.");
        }
    }

    private IdentityError CreateChallenge(GameAccount? gameAccount)
    {
        var logins = _accounts.FindUserAccount(gameAccount)?.Logins;
        return CreateChallenge(
            "auth",
            new { facebook = CreateOption("FB"), email_authcode = CreateOption(Proof.Email), captcha = CreateCaptcha() });

        object? CreateOption(string kind) =>
            logins?.GetValueOrDefault(kind) is { } login ? new { id = login.Id, label = login.Name ?? login.Id } : null;
    }

    private static IdentityError CreateChallenge(string family, object options) =>
        new($"qis.{family}.securityChallenge", "Another proof of identity is required.", new { security_challenge_options = options });

    private object CreateCaptcha()
    {
        var id = _captchas.Create();
        return new { id, label = $"https://captcha.quenza.example/{id}" };
    }
}
