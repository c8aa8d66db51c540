namespace Backend;

/// <summary>Questions to those whom the service does not quite believe.</summary>
internal sealed partial class IdentityService
{
    /// <summary>Takes the answer to such a question, or asks one when that was switched on.</summary>
    private void Challenge(Call call, IdentityBody body, GameAccount? game)
    {
        if (body.SecurityChallengeLogin is { } answer)
        {
            Accept(answer, game);
        }
        else if (IsOdd(FaultKind.Challenge, call, game))
        {
            throw Challenged(game);
        }
    }

    private void Accept(Login answer, GameAccount? game)
    {
        if (answer.Type == "CAPTCHA")
        {
            TestCaptcha(answer.Secret, "auth");
            return;
        }

        var proof = _proofs.Check(answer);
        if (game == null)
        {
            return;
        }

        if (!proof.IsVerified || _accounts.FindUser(game) is not { } user || user.Logins.GetValueOrDefault(proof.Kind)?.Id != proof.Id)
        {
            throw new IdentityError("qis.auth.accessDenied", "This login does not belong to the account.");
        }

        // Whoever got the letter has also shown that the address is his.
        user.Logins[proof.Kind] = user.Logins[proof.Kind] with { IsVerified = true };
        _accounts.Save(user);
    }

    private void TestCaptcha(string? token, string family)
    {
        if (!_captchas.IsSolved(token))
        {
            throw new IdentityError($"qis.{family}.invalidCaptcha", "The captcha was not solved.");
        }
    }

    private IdentityError Challenged(GameAccount? game)
    {
        var logins = _accounts.FindUser(game)?.Logins;
        object? Option(string kind) => logins?.GetValueOrDefault(kind) is { } login ? new { id = login.Id, label = login.Name ?? login.Id } : null;
        return Challenged("auth", new { facebook = Option("FB"), email_authcode = Option(Proof.Email), captcha = CaptchaOption() });
    }

    private static IdentityError Challenged(string family, object options) =>
        new($"qis.{family}.securityChallenge", "Another proof is needed.", new { security_challenge_options = options });

    private object CaptchaOption()
    {
        var id = _captchas.Create();
        return new { id, label = $"https://captcha.quenza.example/{id}" };
    }
}
