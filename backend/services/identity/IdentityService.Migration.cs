namespace Backend;

/// <content>Migrates players from the studio's older player IDs, and back to them.</content>
internal sealed partial class IdentityService
{
    private const int LegacyNetworkId = 50;

    private object Migrate(ServiceRequest request, IdentityBody body) =>
        Migrate(request, body, _credentials.Verify(body.AuthLogin ?? throw IdentityException.MissingValue("auth_login")));

    private object RecoverAndMigrate(ServiceRequest request, IdentityBody body)
    {
        var identity = _credentials.Verify(GetLogin(body));
        return identity.Kind == LoginKind.LegacyId ? Migrate(request, body, identity) : RecoverAccount(request, body);
    }

    /// <summary>
    /// Creates an account for a player who already had an ID before the identity service existed. If the player is signed in, the account
    /// keeps their player ID. If they were migrated before, returns the existing account.
    /// </summary>
    private object Migrate(ServiceRequest request, IdentityBody body, LoginIdentity identity)
    {
        var gameAccount = _accounts.FindByIdentity(request["app"], identity).GameAccount;
        CheckChallenge(request, body, gameAccount);
        if (gameAccount != null)
        {
            return CreateInstallationResponse(gameAccount);
        }

        var isSignedIn = request.HttpRequest.GetHeader("Authorization") != null;
        long? currentPlayer = isSignedIn ? GetSession(request.HttpRequest).Player : null;
        if (currentPlayer != null && _accounts.FindGameAccount(currentPlayer.Value) != null)
        {
            throw new IdentityException("qis.migration.qidmismatch", "The player already has an account with another ID.");
        }

        gameAccount = _accounts.CreateGameAccount(request["app"], currentPlayer);
        foreach (var migratedLogin in VerifyExternalLogins(gameAccount.App, body).Prepend(identity))
        {
            // The first login may create the user account to which the other logins are added.
            AddLogin(gameAccount, _accounts.FindUserAccount(gameAccount), migratedLogin);
        }

        return CreateInstallationResponse(gameAccount, isNew: true);
    }

    /// <summary>
    /// Verifies the additional logins in a migration request, such as a Facebook login. Throws an error if one of them belongs to another
    /// account.
    /// </summary>
    private List<LoginIdentity> VerifyExternalLogins(string appId, IdentityBody body)
    {
        var identities = new List<LoginIdentity>();
        foreach (var login in body.ExternalLogins ?? [])
        {
            LoginIdentity identity;
            try
            {
                identity = _credentials.VerifyOwner(login);
            }
            catch (IdentityException) when (login.Type == LoginKind.Facebook && body.PartialFacebookMigrationEnabled)
            {
                // The client allows players to migrate without their Facebook login.
                continue;
            }

            var (userAccount, gameAccount) = _accounts.FindByIdentity(appId, identity);
            if (userAccount != null || gameAccount != null)
            {
                throw IdentityException.LoginTaken("qis.account.extLoginAttachedToDifferentAccount", gameAccount);
            }

            identities.Add(identity);
        }

        return identities;
    }

    /// <summary>Undoes the migration of a player: deletes their account, and returns their legacy ID with a token for it.</summary>
    private object Rollback(ServiceRequest request, IdentityBody body)
    {
        var gameAccount = GetSignedInAccount(request);
        if (FindPlayerByToken(body.Token) != gameAccount.Id)
        {
            throw new IdentityException("qis.token.invalid", "The token belongs to another account.");
        }

        if (gameAccount.Logins.GetValueOrDefault(LoginKind.LegacyId) is not { } legacyLogin)
        {
            throw new IdentityException("qis.rollback.failed", "The player was not migrated from a legacy ID.");
        }

        _accounts.Remove(gameAccount);
        State.Sessions.End(gameAccount.Owner);

        // The ID of the login consists of the network and the user ID, for example "50/farmer".
        var legacyUserId = legacyLogin.Id[(legacyLogin.Id.IndexOf('/', StringComparison.Ordinal) + 1)..];
        return new
        {
            token = State.Sessions.SignIn(gameAccount.Id, LegacyNetworkId, TokenLifetime),
            userId = legacyUserId,
            qid = gameAccount.Id,
            password = body.Password ?? BackendState.CreateId(),
        };
    }
}
