namespace Backend;

/// <summary>How a player gets an account, gets it back and keeps it.</summary>
internal sealed partial class IdentityService
{
    private object Create(Call call, IdentityBody body)
    {
        var game = _accounts.CreateGame(call["app"]);
        if (body.Login == null)
        {
            Challenge(call, body, null);
            _accounts.Save(game);
            return Created(game, true);
        }

        var proof = _proofs.Check(LoginOf(body));
        var owner = _accounts.Find(game.App, proof).Game;
        Challenge(call, body, owner);
        if (owner != null)
        {
            throw IdentityError.Taken("qis.account.exists", owner);
        }

        Attach(call, game, proof, body.MarketingOptIn);
        return Created(game, true, Verify(call, game, proof));
    }

    private object Recover(Call call, IdentityBody body)
    {
        var game = Present(call, _accounts.Find(call["app"], _proofs.CheckOwner(LoginOf(body))).Game);
        Challenge(call, body, game);
        return Created(game);
    }

    /// <summary>Only an account without any login; who has one shall use it.</summary>
    private object RecoverInstallation(Call call, IdentityBody body)
    {
        var game = Present(call, Installed(body) ?? throw IdentityError.BadInstall());
        return game is { User: null, Logins.Count: 0 } ? Created(game) : throw Challenged(game);
    }

    /// <summary>An expired token can be exchanged, one that was taken back cannot.</summary>
    private object Refresh(Call call, IdentityBody body)
    {
        var game = Present(call, Installed(body) ?? throw IdentityError.BadInstall());
        if (PlayerOf(body.Token) != game.Id || IsOdd(FaultKind.TokenRefused, call, game))
        {
            throw new IdentityError("qis.token.invalid", "The token is not good for this account.");
        }

        Challenge(call, body, game);
        return Updated(game);
    }

    private object Info(Call call, IdentityBody body)
    {
        var (user, game) = _accounts.Find(call["app"], _proofs.CheckOwner(LoginOf(body)));
        return user == null ? Told(Present(call, game), null) : Told(game, user);
    }

    private object FindAll(Call call, IdentityBody body)
    {
        if (!IsFromApp(call.Request))
        {
            SessionOf(call.Request);
        }

        return (body.Logins ?? throw IdentityError.Missing("logins")).Select(login =>
        {
            var (user, game) = _accounts.Find(call["app"], Proofs.Claim(login));
            return game == null ? null : Tell(game, user);
        }).ToArray();
    }

    private object Invalidate(Call call, IdentityBody body)
    {
        var game = Player(call, body);
        World.Sessions.End(game.Owner);
        if (_accounts.FindUser(game) is { } user)
        {
            _accounts.Save(user with { SsoToken = World.NewId(), Since = World.Now });
        }

        return Updated(game);
    }

    /// <summary>For those who help players, and therefore only in a world for developers.</summary>
    private object Impersonate(Call call, IdentityBody body)
    {
        Player(call);
        if (!World.HasControls)
        {
            throw new IdentityError("qis.auth.accessDenied", "Players may not do this.");
        }

        var game = (long.TryParse(body.Qid, out var id) ? _accounts.FindGame(id) : null) ?? throw IdentityError.NotFound();
        var lifetime = TimeSpan.FromHours(2);
        return new
        {
            account = new { app_id = AppId(game.App), id = game.Owner },
            token = new { token = World.Sessions.Open(game.Id, Network, lifetime), expires_at = Seconds(World.Now + lifetime) },
        };
    }

    private long? PlayerOf(string? token)
    {
        try
        {
            return World.Sessions.Read(token).Player;
        }
        catch (Refusal)
        {
            return null;
        }
    }
}
