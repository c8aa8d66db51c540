namespace Backend;

/// <summary>The way here from the studio's older player ids, and back.</summary>
internal sealed partial class IdentityService
{
    private const int LegacyNetwork = 50;

    private object Migrate(Call call, IdentityBody body) =>
        Migrate(call, body, _proofs.Check(body.AuthLogin ?? throw IdentityError.Missing("auth_login")));

    private object RecoverAndMigrate(Call call, IdentityBody body)
    {
        var proof = _proofs.Check(LoginOf(body));
        return proof.Kind == Proof.Legacy ? Migrate(call, body, proof) : Recover(call, body);
    }

    /// <summary>Who was signed in with an older id keeps his player id. Who has come before finds what he left.</summary>
    private object Migrate(Call call, IdentityBody body, Proof proof)
    {
        var game = _accounts.Find(call["app"], proof).Game;
        Challenge(call, body, game);
        if (game != null)
        {
            return Created(game);
        }

        long? player = call.Request.Header("Authorization") == null ? null : SessionOf(call.Request).Player;
        if (player is { } id && _accounts.FindGame(id) != null)
        {
            throw new IdentityError("qis.migration.qidmismatch", "The player has come with another id before.");
        }

        game = _accounts.CreateGame(call["app"], player);
        foreach (var login in OtherLogins(game.App, body).Prepend(proof))
        {
            Join(game, _accounts.FindUser(game), login);
        }

        return Created(game, true);
    }

    /// <summary>The logins that come along, none of which may be known here.</summary>
    private List<Proof> OtherLogins(string app, IdentityBody body)
    {
        var proofs = new List<Proof>();
        foreach (var login in body.ExternalLogins ?? [])
        {
            try
            {
                proofs.Add(_proofs.CheckOwner(login));
            }
            catch (IdentityError) when (login.Type == "FB" && body.PartialFacebookMigrationEnabled)
            {
                continue;
            }

            var (user, owner) = _accounts.Find(app, proofs[^1]);
            if (user != null || owner != null)
            {
                throw IdentityError.Taken("qis.account.extLoginAttachedToDifferentAccount", owner);
            }
        }

        return proofs;
    }

    private object Rollback(Call call, IdentityBody body)
    {
        var game = Player(call);
        if (PlayerOf(body.Token) != game.Id)
        {
            throw new IdentityError("qis.token.invalid", "The token is not good for this account.");
        }

        if (game.Logins.GetValueOrDefault(Proof.Legacy) is not { } legacy)
        {
            throw new IdentityError("qis.rollback.failed", "The player did not come from anywhere.");
        }

        _accounts.Remove(game);
        World.Sessions.End(game.Owner);
        return new
        {
            token = World.Sessions.Open(game.Id, LegacyNetwork, TokenLifetime),
            userId = legacy.Id[(legacy.Id.IndexOf('/', StringComparison.Ordinal) + 1)..],
            qid = game.Id,
            password = body.Password ?? World.NewId(),
        };
    }
}
