namespace Backend;

/// <summary>Signing in on a page, or with a code that is typed on another device.</summary>
internal sealed partial class IdentityService
{
    private object OpenPage(Call call, IdentityBody body)
    {
        var token = body.QisToken ?? body.PreAuthToken ?? throw IdentityError.Missing("qis_token");
        var player = PlayerOf(token)
            ?? throw new IdentityError(body.QisToken == null ? "qis.preauthtoken.invalid" : "qis.token.invalid", "Nobody has this token.");
        var handshake = _handshakes.Begin($"{player}");
        return new { url = $"https://accounts.quenza.example/sign-in/{handshake.Page}", session_id = handshake.Id, auth_code = handshake.Code };
    }

    private object LeavePage(Call call, IdentityBody body)
    {
        var proof = _proofs.CheckOwner(LoginOf(body));
        if (_accounts.Find(call["app"], proof).Game is { } game)
        {
            return Created(game);
        }

        game = _accounts.CreateGame(call["app"]);
        Attach(call, game, proof);
        return Created(game, true);
    }

    private object BeginLinking(Call call, IdentityBody body)
    {
        var handshake = _handshakes.Begin(Player(call).Owner);
        return new { linking_code = handshake.Code, session_id = handshake.Id };
    }

    private object CompleteLinking(Call call, IdentityBody body)
    {
        var game = Player(call);
        Attach(call, game, _handshakes.Complete(Linking(game, body)));
        return Updated(game);
    }

    private object? CancelLinking(Call call, IdentityBody body)
    {
        _handshakes.Save(Linking(Player(call), body) with { IsCanceled = true });
        return null;
    }

    private Handshake Linking(GameAccount game, IdentityBody body)
    {
        var handshake = _handshakes.Find(body.Login?.Id);
        return handshake.Owner == game.Owner ? handshake : throw new IdentityError("qis.session.notValid", "The code is somebody else's.");
    }
}
