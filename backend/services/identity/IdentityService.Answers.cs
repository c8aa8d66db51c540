/*
 * Turns accounts into the anonymous objects that are sent to the client. Created, Updated and Told
 * assemble whole answers from the smaller parts built by Tell, Issue and Sso. The first two look
 * up the user account once and pass it to each part, so that the parts agree, and they open a new
 * session each time. Told only describes what it is given and issues no token. A missing user
 * account is valid throughout and becomes null in the answer.
 */
namespace Backend;

/// <summary>How accounts and tokens are told. Ids and times travel as texts.</summary>
internal sealed partial class IdentityService
{
    private const int Network = 47;
    private static readonly TimeSpan TokenLifetime = TimeSpan.FromDays(1);

    /// <summary>
    /// Each kind of login that an account can hold needs an entry here. Tell reads the table by
    /// index, so an unlisted kind throws, and only when the lazy list of logins is enumerated,
    /// which can be after Tell has returned.
    /// </summary>
    private static readonly Dictionary<string, int> Networks = new()
    {
        ["FB"] = 1,
        ["AGC"] = 36,
        ["STEAM"] = 37,
        ["GPG"] = 39,
        [Proof.Email] = 40,
        [Proof.Legacy] = 50,
        ["SIWA"] = 54,
        ["LINE"] = 56,
        ["GOOGLE"] = 65,
    };

    /// <summary>An account with credentials for one more installation.</summary>
    private object Created(GameAccount game, bool isNew = false, string? verification = null)
    {
        // Each call asks for another installation, so use Updated when the client already has its
        // credentials.
        var installation = _accounts.Install(game);
        var user = _accounts.FindUser(game);
        return new
        {
            install_credentials = new { id = installation.Id, secret = installation.Secret },
            game_account = Tell(game, user, isNew),
            qis_token = Issue(game, user),
            user_account = Tell(user, isNew),
            sso_token = Sso(user),
            verification_method = verification,
        };
    }

    private object Updated(GameAccount game, string? verification = null)
    {
        var user = _accounts.FindUser(game);
        return new
        {
            game_account = Tell(game, user),
            qis_token = Issue(game, user),
            user_account = Tell(user),
            sso_token = Sso(user),
            verification_method = verification,
        };
    }

    /// <summary>
    /// Either account may be missing: a user account is still told when there is no game account.
    /// </summary>
    private static object Told(GameAccount? game, UserAccount? user) =>
        new { game_account = game == null ? null : Tell(game, user), user_account = Tell(user) };

    /// <summary>
    /// Logins of the game account carry its owner as qid, and those of the user account carry the
    /// user's ID. With "STEAM" in the game account and "FB" in the user account, the list holds 37
    /// with the owner, then 1 with the user's ID.
    /// </summary>
    private static object Tell(GameAccount game, UserAccount? user, bool isNew = false) => new
    {
        app_id = AppId(game.App),
        player_id = game.Owner,
        active = true,
        created = isNew,
        type = "SINGLE",
        logins = game.Logins.Keys.Select(kind => new { sn_id = Networks[kind], qid = game.Owner })
            .Concat((user?.Logins.Keys ?? Enumerable.Empty<string>()).Select(kind => new { sn_id = Networks[kind], qid = $"{user!.Id}" })),
    };

    private static object? Tell(UserAccount? user, bool isNew = false)
    {
        if (user == null)
        {
            return null;
        }

        // Inside this method, the name hides the constant Network. A login that is not attached
        // gives null.
        object? Network(string kind) =>
            user.Logins.GetValueOrDefault(kind) is { } login ? new { qid = $"{user.Id}", verified = true, name = login.Name } : null;
        // The name comes from the first login that has one, and stays null if none does. Only the
        // e-mail login reports its stored verification state; the others are told as verified.
        return new
        {
            id = $"{user.Id}",
            created = isNew,
            name = user.Logins.Values.FirstOrDefault(static login => login.Name != null)?.Name,
            email = user.Logins.GetValueOrDefault(Proof.Email) is { } email
                ? new { id = email.Id, verified = email.IsVerified, marketing_opt_in = email.IsOptedIn, attributed = email.IsAttributed }
                : null,
            facebook = user.Logins.GetValueOrDefault("FB") is { } facebook ? new { connected = true, verified = true, name = facebook.Name } : null,
            siwa = Network("SIWA"),
            google = Network("GOOGLE"),
        };
    }

    /// <summary>By which logins somebody is known; by more than the app itself, he may change what belongs to the person.</summary>
    private static IEnumerable<string> Contexts(GameAccount game, UserAccount? user) => game.Logins.Keys.Concat(
        (user?.Logins ?? []).Select(static login =>
            login.Key != Proof.Email ? login.Key : login.Value.IsVerified ? "EMAIL_AUTHCODE" : "EMAIL_UNVERIFIED"));

    /// <summary>
    /// Opens a session as a side effect. The lifetime is used for both the session and expires_at,
    /// so change them together: issued at 1000, the token expires at 1000 + 86400 = 87400.
    /// </summary>
    private object Issue(GameAccount game, UserAccount? user) => new
    {
        token = World.Sessions.Open(game.Id, Network, TokenLifetime),
        issued_at = Seconds(World.Now),
        expires_at = Seconds(World.Now + TokenLifetime),
        auth_context = Contexts(game, user),
    };

    /// <summary>
    /// The issue time is the stored one, not the current time, because the token is kept in the
    /// user account and told again unchanged.
    /// </summary>
    private static object? Sso(UserAccount? user) =>
        user == null ? null : new { token = user.SsoToken, issued_at = Seconds(user.Since), auth_context = new[] { "SSO" } };

    /// <summary>
    /// Fractions are dropped: 90.9 seconds after the Unix epoch becomes "90".
    /// </summary>
    private static string Seconds(DateTimeOffset time) => $"{time.ToUnixTimeSeconds()}";
}
