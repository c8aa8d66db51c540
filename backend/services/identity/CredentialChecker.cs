namespace Backend;

/// <summary>Checks the credentials with which players sign in.</summary>
internal sealed class CredentialChecker(BackendState state, Accounts accounts)
{
    private readonly EmailCodes _codes = new(state);
    private readonly Handshakes _handshakes = new(state);
    private readonly People _people = new(state);

    /// <summary>Returns the login that the player claims to have, without checking their credentials.</summary>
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

    /// <summary>Checks the credentials of a login. An e-mail address may lack credentials, and is then marked as unverified.</summary>
    public Proof Check(Login login) => login.Type switch
    {
        "EMAIL_UNVERIFIED" or Proof.Legacy => ReadClaimed(login),
        "EMAIL_AUTHCODE" or "EMAIL_TOKEN" => CheckEmail(login),
        "EMAIL_PASSWORD" => throw new IdentityError("qis.userAccount.noPasswordAttached", "Passwords are not supported."),
        Proof.User => CheckSsoToken(login),
        Proof.Game => CheckInstallation(login),
        "WEB_SESSION" => CheckWebSession(login),
        "FB" or "AGC" or "GPG" or "SIWA" or "GOOGLE" or "LINE" or "STEAM" => CheckNetwork(login),
        _ => throw new IdentityError("qis.invalid.auth.type", $"The login type '{login.Type}' is unknown."),
    };

    private Proof CheckEmail(Login login)
    {
        var proof = ReadClaimed(login);
        if (login.Type == "EMAIL_TOKEN")
        {
            _codes.CheckToken(proof.Id, login.Secret);
        }
        else
        {
            _codes.CheckCode(proof.Id, login.Secret);
        }

        return proof with { IsVerified = true };
    }

    private Proof CheckSsoToken(Login login)
    {
        var userAccount = accounts.FindUserAccount(login.Secret ?? "")
            ?? throw new IdentityError("qis.sso.invalid", "The token is unknown.");
        return new Proof(Proof.User, $"{userAccount.Id}");
    }

    private Proof CheckInstallation(Login login)
    {
        var gameAccount = accounts.FindGameAccount(new Install(login.Id ?? "", login.Secret ?? ""))
            ?? throw IdentityError.InvalidInstallation();
        return new Proof(Proof.Game, gameAccount.Owner);
    }

    /// <summary>Returns the login that the player has used on a web page.</summary>
    private Proof CheckWebSession(Login login)
    {
        var handshake = _handshakes.Find(login.Id);
        if (handshake.Code != login.Secret)
        {
            throw new IdentityError("qis.session.notValid", "The code is wrong.");
        }

        return _handshakes.GetProof(handshake);
    }

    private Proof CheckNetwork(Login login) => _people.FindTokenOwner(login.Type, login.Secret) switch
    {
        (null, _) => throw new IdentityError("qis.auth.invalidExtToken", $"The {login.Type} token is unknown."),
        (_, true) => throw new IdentityError("qis.auth.expiredExtToken", $"The {login.Type} token has expired."),
        ({ } person, _) => new Proof(login.Type, person.Id, person.Name),
    };
}
