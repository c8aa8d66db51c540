/*
 * Turns game accounts and user accounts into the anonymous objects that are sent as JSON. The
 * Create methods look up or receive both accounts, and the Describe methods turn each into its
 * part of the response. A game account may have no user account, in which case the user account
 * and its SSO token are sent as null. Building a response is not free of effects: IssueToken signs
 * the player in, and CreateInstallationResponse also stores a new installation.
 */
namespace Backend;

/// <content>Creates the responses for accounts and tokens. Account IDs and times are sent as strings.</content>
internal sealed partial class IdentityService
{
    private const int NetworkId = 47;
    /// <summary>
    /// Used both for the session and for the expires_at that the client sees, so that the two
    /// agree.
    /// </summary>
    private static readonly TimeSpan TokenLifetime = TimeSpan.FromDays(1);

    /// <summary>
    /// Each kind that can be attached to an account needs an entry, because DescribeGameAccount
    /// reads this with the indexer, which throws for an unknown key. The SSO and
    /// INSTALL_CREDENTIALS kinds have none, as they stand for accounts themselves.
    /// </summary>
    private static readonly Dictionary<string, int> NetworkIdsByLoginKind = new()
    {
        [LoginKind.Facebook] = 1,
        [LoginKind.AppleGameCenter] = 36,
        [LoginKind.Steam] = 37,
        [LoginKind.GooglePlayGames] = 39,
        [LoginKind.Email] = 40,
        [LoginKind.LegacyId] = 50,
        [LoginKind.Apple] = 54,
        [LoginKind.Line] = 56,
        [LoginKind.Google] = 65,
    };

    /// <summary>
    /// Creates a new installation for an account. Returns a response with the installation's credentials, the account and a token.
    /// </summary>
    private object CreateInstallationResponse(GameAccount gameAccount, bool isNew = false, string? verificationMethod = null)
    {
        var installation = _accounts.CreateInstallation(gameAccount);
        var userAccount = _accounts.FindUserAccount(gameAccount);
        return new
        {
            install_credentials = new { id = installation.Id, secret = installation.Secret },
            game_account = DescribeGameAccount(gameAccount, userAccount, isNew),
            qis_token = IssueToken(gameAccount, userAccount),
            user_account = DescribeUserAccount(userAccount, isNew),
            sso_token = DescribeSsoToken(userAccount),
            verification_method = verificationMethod,
        };
    }

    /// <summary>
    /// Leaves out installation credentials and reports both accounts as not newly created. It still
    /// issues a new token, so the auth_context reflects logins that the calling operation has just
    /// attached.
    /// </summary>
    private object CreateAccountResponse(GameAccount gameAccount, string? verificationMethod = null)
    {
        var userAccount = _accounts.FindUserAccount(gameAccount);
        return new
        {
            game_account = DescribeGameAccount(gameAccount, userAccount),
            qis_token = IssueToken(gameAccount, userAccount),
            user_account = DescribeUserAccount(userAccount),
            sso_token = DescribeSsoToken(userAccount),
            verification_method = verificationMethod,
        };
    }

    /// <summary>
    /// Issues no token and creates no installation, so a query that uses it does not sign anybody
    /// in. Either account may be null.
    /// </summary>
    private static object CreateInfoResponse(GameAccount? gameAccount, UserAccount? userAccount) => new
    {
        game_account = gameAccount == null ? null : DescribeGameAccount(gameAccount, userAccount),
        user_account = DescribeUserAccount(userAccount),
    };

    private static object DescribeGameAccount(GameAccount gameAccount, UserAccount? userAccount, bool isNew = false)
    {
        // The qid depends on which account holds the login. With Steam on the game account and
        // e-mail on the user account, the list is sn_id 37 with the owner's ID, then sn_id 40 with
        // the user account's ID. Select is deferred, so a kind without a network ID throws when
        // the list is read, not here.
        var logins = gameAccount.Logins.Keys.Select(loginKind => new { sn_id = NetworkIdsByLoginKind[loginKind], qid = gameAccount.Owner });
        if (userAccount != null)
        {
            logins = logins.Concat(
                userAccount.Logins.Keys.Select(loginKind => new { sn_id = NetworkIdsByLoginKind[loginKind], qid = $"{userAccount.Id}" }));
        }

        // The app ID is sent as a number, so an app whose ID does not parse as an integer throws
        // here.
        return new
        {
            app_id = ParseAppId(gameAccount.App),
            player_id = gameAccount.Owner,
            active = true,
            created = isNew,
            type = "SINGLE",
            logins,
        };
    }

    private static object? DescribeUserAccount(UserAccount? userAccount, bool isNew = false)
    {
        if (userAccount == null)
        {
            return null;
        }

        var logins = userAccount.Logins;
        var email = logins.GetValueOrDefault(LoginKind.Email);
        var facebook = logins.GetValueOrDefault(LoginKind.Facebook);
        // The name comes from the first login that has one, whatever its kind. Only the e-mail
        // login reports its own verified flag; the other kinds are sent as verified whenever they
        // are attached.
        return new
        {
            id = $"{userAccount.Id}",
            created = isNew,
            name = logins.Values.FirstOrDefault(static login => login.Name != null)?.Name,
            email = email == null
                ? null
                : new { id = email.Id, verified = email.IsVerified, marketing_opt_in = email.IsOptedIn, attributed = email.IsAttributed },
            facebook = facebook == null ? null : new { connected = true, verified = true, name = facebook.Name },
            siwa = DescribeLogin(LoginKind.Apple),
            google = DescribeLogin(LoginKind.Google),
        };

        // Returns null for a kind that is not attached. The qid is the user account's ID, not the
        // ID that the login has at its provider.
        object? DescribeLogin(string kind) =>
            logins.GetValueOrDefault(kind) is { } login ? new { qid = $"{userAccount.Id}", verified = true, name = login.Name } : null;
    }

    /// <summary>
    /// Returns the kinds of the player's logins, which are sent together with a token. The client uses them to decide whether the player
    /// may change their user account.
    /// </summary>
    private static IEnumerable<string> GetAuthContexts(GameAccount gameAccount, UserAccount? userAccount) =>
        gameAccount.Logins.Keys.Concat((userAccount?.Logins ?? []).Select(static login => GetAuthContext(login.Key, login.Value)));

    /// <summary>
    /// E-mail is the one kind whose context depends on its state. A game account with Steam and a
    /// user account with a verified e-mail address give "STEAM" and "EMAIL_AUTHCODE".
    /// </summary>
    private static string GetAuthContext(string kind, AttachedLogin login)
    {
        if (kind != LoginKind.Email)
        {
            return kind;
        }

        return login.IsVerified ? "EMAIL_AUTHCODE" : "EMAIL_UNVERIFIED";
    }

    private object IssueToken(GameAccount gameAccount, UserAccount? userAccount) => new
    {
        token = State.Sessions.SignIn(gameAccount.Id, NetworkId, TokenLifetime),
        issued_at = FormatTime(State.Now),
        expires_at = FormatTime(State.Now + TokenLifetime),
        auth_context = GetAuthContexts(gameAccount, userAccount),
    };

    /// <summary>
    /// Sends the token stored in the user account instead of creating one, so repeated responses
    /// carry the same token until the account's value changes. It has no expires_at.
    /// </summary>
    private static object? DescribeSsoToken(UserAccount? userAccount) => userAccount == null ? null : new
    {
        token = userAccount.SsoToken,
        issued_at = FormatTime(userAccount.Since),
        auth_context = new[] { "SSO" },
    };

    /// <summary>
    /// Whole Unix seconds as text; fractions are dropped, so 60.9 seconds after the epoch becomes
    /// "60".
    /// </summary>
    private static string FormatTime(DateTimeOffset time) => $"{time.ToUnixTimeSeconds()}";
}
