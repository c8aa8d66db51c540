namespace Backend;

/// <summary>Checks the credentials with which players sign in.</summary>
internal sealed class CredentialChecker(BackendState state, Accounts accounts)
{
    private readonly EmailCodes _codes = new(state);
    private readonly Handshakes _handshakes = new(state);
    private readonly People _people = new(state);

    /// <summary>Returns the login that the player claims to have, without checking its credentials.</summary>
    public static Proof ReadClaimed(Login login) => login.Type switch
    {
        "EMAIL_UNVERIFIED" or "EMAIL_AUTHCODE" or "EMAIL_PASSWORD" or "EMAIL_TOKEN" => new Proof(
            Proof.Email, EmailCodes.ValidateAddress(login.Id, "userAccount"))
        { IsVerified = false },
        Proof.Legacy => new Proof(Proof.Legacy, $"{login.Id}/{login.Secret}"),
        _ => new Proof(login.Type, login.Id ?? ""),
    };

    /// <summary>
    /// Checks a login and requires proof that it belongs to the player. An e-mail address without a code or token is not enough.
    /// </summary>
    public Proof CheckOwner(Login login)
    {
        var proof = Check(login);
        if (!proof.IsVerified)
        {
            throw new IdentityError("qis.auth.accessDenied", "An unverified e-mail address does not give access to an account.");
        }

        return proof;
    }

    public Proof Check(Login login)
    {
        switch (login.Type)
        {
            case "EMAIL_UNVERIFIED" or Proof.Legacy:
                return ReadClaimed(login);
            case "EMAIL_AUTHCODE":
                var byCode = ReadClaimed(login);
                _codes.CheckCode(byCode.Id, login.Secret);
                return byCode with { IsVerified = true };
            case "EMAIL_TOKEN":
                var byToken = ReadClaimed(login);
                _codes.CheckToken(byToken.Id, login.Secret);
                return byToken with { IsVerified = true };
            case "EMAIL_PASSWORD":
                throw new IdentityError("qis.userAccount.noPasswordAttached", "Passwords are not supported.");
            case Proof.User:
                var userAccount = accounts.FindUserAccount(login.Secret ?? "")
                    ?? throw new IdentityError("qis.sso.invalid", "The token is unknown.");
                return new Proof(Proof.User, $"{userAccount.Id}");
            case Proof.Game:
                var gameAccount = accounts.FindGameAccount(new Install(login.Id ?? "", login.Secret ?? ""))
                    ?? throw IdentityError.InvalidInstallation();
                return new Proof(Proof.Game, gameAccount.Owner);
            case "WEB_SESSION":
                var handshake = _handshakes.Find(login.Id);
                if (handshake.Code != login.Secret)
                {
                    throw new IdentityError("qis.session.notValid", "The code is wrong.");
                }

                return _handshakes.GetProof(handshake);
            case "FB" or "AGC" or "GPG" or "SIWA" or "GOOGLE" or "LINE" or "STEAM":
                return CheckNetwork(login);
            default:
                throw new IdentityError("qis.invalid.auth.type", $"The login type '{login.Type}' is unknown.");
        }
    }

    private Proof CheckNetwork(Login login) => _people.FindTokenOwner(login.Type, login.Secret) switch
    {
        (null, _) => throw new IdentityError("qis.auth.invalidExtToken", $"The {login.Type} token is unknown."),
        (_, true) => throw new IdentityError("qis.auth.expiredExtToken", $"The {login.Type} token has expired."),
        ({ } person, _) => new Proof(login.Type, person.Id, person.Name),
    };
}
