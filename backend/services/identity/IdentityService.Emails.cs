namespace Backend;

/// <summary>Whose an e-mail address is.</summary>
internal sealed partial class IdentityService
{
    private object SendCode(Call call, IdentityBody body)
    {
        var proof = Proofs.Claim(LoginOf(body));
        if (body.Context != "VERIFY")
        {
            _codes.Send(proof.Id, _accounts.Find(call["app"], proof).User?.Owner ?? proof.Id);
            return new { method = "code" };
        }

        var game = Player(call);
        var email = EmailOf(game, proof.Id).Email;
        return email.IsVerified
            ? throw new IdentityError("qis.userAccount.emailAlreadyVerified", "The address is verified already.")
            : new { method = Verify(call, game, proof) };
    }

    private object BeginEmail(Call call, IdentityBody body)
    {
        var address = EmailCodes.Check(body.Email, "emailAuth");
        var (user, game) = _accounts.Find(call["app"], new Proof(Proof.Email, address));
        if (body.CaptchaToken != null)
        {
            TestCaptcha(body.CaptchaToken, "emailAuth");
        }
        else if (IsOdd(FaultKind.Captcha, call, game))
        {
            throw Challenged("emailAuth", new { captcha = CaptchaOption() });
        }

        // Nobody is harmed when a new address is verified later.
        var isNeeded = user != null || body.RequireEmailVerification || body.Context is "SECURITY_CHALLENGE" or "RECOVER";
        if (isNeeded)
        {
            _codes.Send(address, user?.Owner ?? address);
        }

        return new { verification_required = isNeeded, method = "code" };
    }

    private object VerifyEmail(Call call, IdentityBody body)
    {
        var address = EmailCodes.Check(body.Email, "emailAuth");
        _codes.Test(address, body.AuthCode, true);
        var owner = _accounts.Find(call["app"], new Proof(Proof.Email, address)).User?.Owner;
        return new { email_token = _codes.CreateToken(address, owner ?? address) };
    }

    /// <summary>Only who has shown that the old address is his may take another one.</summary>
    private object? ChangeEmail(Call call, IdentityBody body)
    {
        var game = Player(call, body);
        var proof = Proofs.Claim(LoginOf(body));
        if (_accounts.FindUser(game) is not { } user || user.Logins.GetValueOrDefault(Proof.Email)?.IsVerified != true)
        {
            throw new IdentityError("qis.auth.accessDenied", "The present address is not verified.");
        }

        DemandFree(game, proof);
        _accounts.Save(user with { NextEmail = proof.Id });
        _codes.Send(proof.Id, game.Owner);
        return null;
    }

    private object ConfirmEmail(Call call, IdentityBody body)
    {
        var game = Player(call, body);
        var login = LoginOf(body);
        var proof = Proofs.Claim(login);
        if (_accounts.FindUser(game) is not { } user || user.NextEmail != proof.Id)
        {
            throw new IdentityError("qis.userAccount.emailUpdateRequestExpired", "Nobody wants to change to this address.");
        }

        _codes.Test(proof.Id, login.Secret);
        DemandFree(game, proof);
        user.Logins[Proof.Email] = user.Logins[Proof.Email] with { Id = proof.Id };
        _accounts.Save(user);
        return Updated(game);
    }

    private object AttributeEmail(Call call, IdentityBody body)
    {
        var game = Player(call);
        var address = EmailCodes.Check(body.Email, "userAccount");
        if (body.GameAccountId != game.Id)
        {
            throw new IdentityError("qis.auth.accessDenied", "This is not your account.");
        }

        var (user, email) = EmailOf(game, address);
        user.Logins[Proof.Email] = email with { IsAttributed = true };
        _accounts.Save(user);
        return Told(game, user);
    }

    private void DemandFree(GameAccount game, Proof proof)
    {
        if (_accounts.Find(game.App, proof).User is { } user && user.Id != game.User)
        {
            throw new IdentityError("qis.userAccount.emailAlreadyAttached", "The address belongs to somebody else.");
        }
    }

    private (UserAccount User, Attached Email) EmailOf(GameAccount game, string address) =>
        _accounts.FindUser(game) is { } user && user.Logins.GetValueOrDefault(Proof.Email) is { } email && email.Id == address
            ? (user, email)
            : throw new IdentityError("qis.userAccount.emailNotFound", "The account has another address.");

    /// <summary>Asks the owner of a new address to show that it is his, and tells how; none when he has done so.</summary>
    private string? Verify(Call call, GameAccount game, Proof proof)
    {
        if (proof.IsVerified)
        {
            return null;
        }

        if (IsOdd(FaultKind.Link, call, game))
        {
            _codes.SendLink(proof.Id, game.Owner);
            return "link";
        }

        _codes.Send(proof.Id, game.Owner);
        return "code";
    }
}
