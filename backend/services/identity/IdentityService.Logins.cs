namespace Backend;

/// <summary>Which logins an account has.</summary>
internal sealed partial class IdentityService
{
    private object Attach(Call call, IdentityBody body)
    {
        var game = Player(call, body);
        var proof = _proofs.Check(LoginOf(body));
        Challenge(call, body, game);
        Attach(call, game, proof, body.MarketingOptIn);
        return Updated(game, Verify(call, game, proof));
    }

    /// <summary>Adds a login to an account and keeps both, unless somebody else has it.</summary>
    private void Attach(Call call, GameAccount game, Proof proof, bool? isOptedIn = null)
    {
        if (proof.Kind == Proof.Game)
        {
            throw new IdentityError("qis.invalid.auth.type", "An installation is no login that others could have.");
        }

        var (user, owner) = _accounts.Find(game.App, proof);
        if (user == null && owner == null && IsOdd(FaultKind.Taken, call, game))
        {
            owner = _accounts.CreateGame(game.App);
            Join(owner, null, proof);
        }

        var own = _accounts.FindUser(game);
        var isOtherUser = user != null && user.Id != own?.Id && (own != null || !proof.IsVerified);
        if (isOtherUser || (owner != null && owner.Id != game.Id))
        {
            throw IdentityError.Taken(
                own == null ? "qis.account.extLoginAttachedToDifferentAccount" : "qis.qua.loginAttachedToDifferentUserAccount", owner);
        }

        var present = (proof.IsPersonal ? own?.Logins : game.Logins)?.GetValueOrDefault(proof.Kind);
        if (present != null && (present.Id != proof.Id || present.IsVerified || !proof.IsVerified))
        {
            throw new IdentityError(
                proof.Kind switch
                {
                    Proof.Email => "qis.userAccount.emailAlreadyAttached",
                    "FB" => "qis.userAccount.facebookAlreadyAttached",
                    "SIWA" => "qis.userAccount.siwaAlreadyAttached",
                    _ => "qis.account.sameProviderExtLoginAlreadyAttached",
                },
                "The account has such a login already.");
        }

        Join(game, own ?? user, proof, isOptedIn);
    }

    private void Join(GameAccount game, UserAccount? user, Proof proof, bool? isOptedIn = null)
    {
        if (proof.IsPersonal)
        {
            user ??= _accounts.CreateUser(game);
            var login = user.Logins.GetValueOrDefault(proof.Kind) ?? new Attached(proof.Id, proof.Name) { IsVerified = false };
            user.Logins[proof.Kind] = login with { IsVerified = login.IsVerified || proof.IsVerified, IsOptedIn = isOptedIn ?? login.IsOptedIn };
            _accounts.Save(user);
        }
        else if (proof.Kind != Proof.User)
        {
            game.Logins[proof.Kind] = new Attached(proof.Id, proof.Name);
        }

        game.User = user?.Id;
        _accounts.Save(game);
    }

    private object Detach(Call call, IdentityBody body)
    {
        var game = Player(call, body);
        if (call["account"] != game.Owner)
        {
            throw new IdentityError("qis.auth.accessDenied", "This is not your account.");
        }

        var type = body.LoginType ?? throw IdentityError.Missing("login_type");
        var kind = type.StartsWith("EMAIL_", StringComparison.Ordinal) ? Proof.Email : type;
        var user = _accounts.FindUser(game);
        if (user?.Logins.Remove(kind) != true && !game.Logins.Remove(kind))
        {
            throw new IdentityError(
                kind switch
                {
                    Proof.Email => "qis.userAccount.noEmailAttached",
                    "FB" => "qis.userAccount.noFacebookAttached",
                    "SIWA" => "qis.userAccount.noSiwaAttached",
                    _ => "qis.userAccount.noOtherAuthAttached",
                },
                "The account has no such login.");
        }

        if (user is { Logins.Count: 0 })
        {
            // Nothing says any more who this person is.
            _accounts.Remove(user);
            game.User = null;
        }
        else if (user != null)
        {
            _accounts.Save(user);
        }

        _accounts.Save(game);
        return Updated(game);
    }
}
