namespace Backend;

/// <summary>Checks the credentials of players who sign in.</summary>
internal sealed class CredentialChecker(BackendState state, Accounts accounts)
{
    private readonly EmailCodes _codes = new(state);
    private readonly PendingSignIns _pendingSignIns = new(state);
    private readonly People _people = new(state);

    /// <summary>Returns the login that the player claims to have, without checking their credentials.</summary>
    public static LoginIdentity ReadClaimedIdentity(Login login) => login.Type switch
    {
        "EMAIL_UNVERIFIED" or "EMAIL_AUTHCODE" or "EMAIL_PASSWORD" or "EMAIL_TOKEN" => new LoginIdentity(
            LoginKind.Email, EmailCodes.ParseAddress(login.Id, "userAccount"))
        { IsVerified = false },
        // A legacy ID consists of a network and a user ID. Clients send the network as Id, and the user ID as Secret.
        LoginKind.LegacyId => new LoginIdentity(LoginKind.LegacyId, $"{login.Id}/{login.Secret}"),
        _ => new LoginIdentity(login.Type, login.Id ?? ""),
    };

    /// <summary>
    /// Checks a login that is to give access to an account. Unlike <see cref="Verify"/>, rejects an e-mail address without a code or token.
    /// </summary>
    public LoginIdentity VerifyOwner(Login login)
    {
        var identity = Verify(login);
        if (!identity.IsVerified)
        {
            throw new IdentityException("qis.auth.accessDenied", "An unverified e-mail address does not give access to an account.");
        }

        return identity;
    }

    /// <summary>Checks the credentials of a login, and throws an error if they are wrong.</summary>
    /// <remarks>
    /// Player IDs from before the identity service have no credentials to check. E-mail addresses without a code or token are accepted as
    /// unverified.
    /// </remarks>
    public LoginIdentity Verify(Login login) => login.Type switch
    {
        "EMAIL_UNVERIFIED" or LoginKind.LegacyId => ReadClaimedIdentity(login),
        "EMAIL_AUTHCODE" or "EMAIL_TOKEN" => VerifyEmail(login),
        "EMAIL_PASSWORD" => throw new IdentityException("qis.userAccount.noPasswordAttached", "Passwords are not supported."),
        LoginKind.UserAccount => VerifySsoToken(login),
        LoginKind.GameAccount => VerifyInstallation(login),
        "WEB_SESSION" => VerifyWebSession(login),
        LoginKind.Facebook or LoginKind.Apple or LoginKind.Google or LoginKind.AppleGameCenter or LoginKind.GooglePlayGames
            or LoginKind.Line or LoginKind.Steam => VerifyNetworkToken(login),
        _ => throw new IdentityException("qis.invalid.auth.type", $"The login type '{login.Type}' is unknown."),
    };

    private LoginIdentity VerifyEmail(Login login)
    {
        var identity = ReadClaimedIdentity(login);
        if (login.Type == "EMAIL_TOKEN")
        {
            _codes.CheckToken(identity.Id, login.Secret);
        }
        else
        {
            _codes.CheckCode(identity.Id, login.Secret);
        }

        return identity with { IsVerified = true };
    }

    private LoginIdentity VerifySsoToken(Login login)
    {
        var userAccount = accounts.FindUserAccount(login.Secret ?? "")
            ?? throw new IdentityException("qis.sso.invalid", "The token is unknown.");
        return new LoginIdentity(LoginKind.UserAccount, $"{userAccount.Id}");
    }

    private LoginIdentity VerifyInstallation(Login login)
    {
        var gameAccount = accounts.FindGameAccount(new Install(login.Id ?? "", login.Secret ?? ""))
            ?? throw IdentityException.InvalidInstallation();
        return new LoginIdentity(LoginKind.GameAccount, gameAccount.Owner);
    }

    /// <summary>Returns the login with which the player signed in on a web page. The game must send the code of this sign-in.</summary>
    private LoginIdentity VerifyWebSession(Login login)
    {
        var signIn = _pendingSignIns.Get(login.Id);
        if (signIn.Code != login.Secret)
        {
            throw new IdentityException("qis.session.notValid", "The code is wrong.");
        }

        return _pendingSignIns.GetIdentity(signIn);
    }

    private LoginIdentity VerifyNetworkToken(Login login) => _people.FindTokenOwner(login.Type, login.Secret) switch
    {
        (null, _) => throw new IdentityException("qis.auth.invalidExtToken", $"The {login.Type} token is unknown."),
        (_, true) => throw new IdentityException("qis.auth.expiredExtToken", $"The {login.Type} token has expired."),
        ({ } person, _) => new LoginIdentity(login.Type, person.Id, person.Name),
    };
}
