/*
 * Handles the requests that create, find, refresh and revoke accounts. Handlers that act on one
 * account first resolve it from a login, an installation's credentials, a session or an ID, then
 * run the checks that may refuse the request, and build the response last. Changes go through the
 * shared account store and the sessions in State, so a refusal has to be thrown before the first
 * save. Null from a lookup means that nothing was found, and each handler decides whether that is
 * an error or a valid answer.
 */
namespace Backend;

/// <content>Creates and recovers accounts, and issues their tokens.</content>
internal sealed partial class IdentityService
{
    /// <summary>
    /// Without a login, the new account is saved directly and only the installation's credentials
    /// lead back to it. With a login, Attach saves it.
    /// </summary>
    private object CreateAccount(ServiceRequest request, IdentityBody body)
    {
        var gameAccount = _accounts.CreateGameAccount(request["app"]);
        if (body.Login == null)
        {
            // No existing account is involved, so a login sent as proof is verified but not
            // compared with an attached one. The check precedes Save, so a refused request does
            // not reach it.
            CheckChallenge(request, body, gameAccount: null);
            _accounts.Save(gameAccount);
            return CreateInstallationResponse(gameAccount, isNew: true);
        }

        var identity = _credentials.Verify(body.Login);
        // A user account can own this login without having a game account in this app. The result
        // is then null, and Attach decides: a verified login joins that user account, and an
        // unverified one is refused as taken.
        var existingAccount = _accounts.FindByIdentity(gameAccount.App, identity).GameAccount;
        CheckChallenge(request, body, existingAccount);
        if (existingAccount != null)
        {
            throw IdentityException.LoginTaken("qis.account.exists", existingAccount);
        }

        Attach(request, gameAccount, identity, body.MarketingOptIn);
        // Attach has saved the account by now, so a code or link is only sent for a login that was
        // accepted. The method is null for a verified login.
        var verificationMethod = SendVerification(request, gameAccount, identity);
        return CreateInstallationResponse(gameAccount, isNew: true, verificationMethod);
    }

    private object RecoverAccount(ServiceRequest request, IdentityBody body)
    {
        var identity = _credentials.VerifyOwner(GetLogin(body));
        var gameAccount = RequireAccount(request, _accounts.FindByIdentity(request["app"], identity).GameAccount);
        CheckChallenge(request, body, gameAccount);
        return CreateInstallationResponse(gameAccount);
    }

    /// <summary>
    /// Returns the account of an installation that sends its ID and secret. Throws an error if the account has a login, because the player
    /// must then sign in with this login.
    /// </summary>
    private object RecoverInstallation(ServiceRequest request, IdentityBody body)
    {
        // An unknown installation gets its own error here, before RequireAccount sees the account.
        var gameAccount = RequireAccount(request, FindAccountByInstallation(body) ?? throw IdentityException.InvalidInstallation());
        // Either place counts: User is set once a personal login is attached, and Logins holds
        // those of the game account. Detach clears User with the last personal login, so an
        // account left with no logins can be recovered this way again.
        var hasLogin = gameAccount.User != null || gameAccount.Logins.Count > 0;
        if (hasLogin)
        {
            throw CreateChallengeException(gameAccount);
        }

        return CreateInstallationResponse(gameAccount);
    }

    /// <summary>Exchanges a token for a new one. Expired tokens are accepted, but revoked tokens are not.</summary>
    private object RefreshToken(ServiceRequest request, IdentityBody body)
    {
        var gameAccount = RequireAccount(request, FindAccountByInstallation(body) ?? throw IdentityException.InvalidInstallation());
        // An unreadable token yields null, which differs from every ID and is refused too. The
        // simulated fault is only tried when the token matches.
        if (FindPlayerByToken(body.Token) != gameAccount.Id || TryTriggerFault(FaultKind.TokenRefused, request, gameAccount))
        {
            throw new IdentityException("qis.token.invalid", "The token belongs to another account.");
        }

        CheckChallenge(request, body, gameAccount);
        return CreateAccountResponse(gameAccount);
    }

    private object GetAccountInfo(ServiceRequest request, IdentityBody body)
    {
        var (userAccount, gameAccount) = _accounts.FindByIdentity(request["app"], _credentials.VerifyOwner(GetLogin(body)));
        // A user account alone is a valid answer, for a person who has not played this app. The
        // game account is only required if there is no user account.
        if (userAccount == null)
        {
            gameAccount = RequireAccount(request, gameAccount);
        }

        return CreateInfoResponse(gameAccount, userAccount);
    }

    private object ListGameAccounts(ServiceRequest request, IdentityBody body)
    {
        RequireSessionOrApp(request.HttpRequest);

        var logins = body.Logins ?? throw IdentityException.MissingValue("logins");
        // The result has one entry per login in the same order, with null where no game account
        // was found, so the client can match entries by position. Two logins of which only the
        // second is known give null and then an account.
        return Array.ConvertAll(logins, login =>
        {
            var (userAccount, gameAccount) = _accounts.FindByIdentity(request["app"], CredentialChecker.ReadClaimedIdentity(login));
            return gameAccount == null ? null : DescribeGameAccount(gameAccount, userAccount);
        });
    }

    private object InvalidateTokens(ServiceRequest request, IdentityBody body)
    {
        var gameAccount = GetSignedInAccount(request, body);
        State.Sessions.End(gameAccount.Owner);
        // Ending the sessions does not touch the SSO token, which is stored in the user account
        // and must be replaced separately. Since changes with it because it is the token's issue
        // time.
        if (_accounts.FindUserAccount(gameAccount) is { } userAccount)
        {
            _accounts.Save(userAccount with { SsoToken = BackendState.CreateId(), Since = State.Now });
        }

        return CreateAccountResponse(gameAccount);
    }

    /// <summary>Creates a token for another player's account, for support staff. Only available with developer access.</summary>
    private object Impersonate(ServiceRequest request, IdentityBody body)
    {
        RequireSignedIn(request);
        if (!State.HasDeveloperAccess)
        {
            throw new IdentityException("qis.auth.accessDenied", "Players are not allowed to do this.");
        }

        // A missing or non-numeric ID fails to parse and gives the same error as an unknown
        // account.
        if (!long.TryParse(body.Qid, out var id) || _accounts.FindGameAccount(id) is not { } gameAccount)
        {
            throw IdentityException.AccountNotFound();
        }

        // The session and the reported expiry share this value so that they agree: a token created
        // at 10:00 is reported to expire at 12:00.
        var lifetime = TimeSpan.FromHours(2);
        var token = State.Sessions.SignIn(gameAccount.Id, NetworkId, lifetime);
        return new
        {
            account = new { app_id = ParseAppId(gameAccount.App), id = gameAccount.Owner },
            token = new { token, expires_at = FormatTime(State.Now + lifetime) },
        };
    }

    /// <summary>
    /// Returns null instead of throwing when the session lookup refuses the token, so callers need
    /// only one comparison with the account's ID. Other kinds of exception still reach the caller.
    /// </summary>
    private long? FindPlayerByToken(string? token)
    {
        try
        {
            return State.Sessions.GetIncludingExpired(token).Player;
        }
        catch (ServiceException)
        {
            return null;
        }
    }
}
