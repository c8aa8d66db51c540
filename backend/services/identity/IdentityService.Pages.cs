namespace Backend;

/// <content>Signs players in on a web page, or with a code that they enter on another device.</content>
internal sealed partial class IdentityService
{
    private object StartWebSignIn(ServiceRequest request, IdentityBody body)
    {
        var token = body.QisToken ?? body.PreAuthToken ?? throw IdentityException.MissingValue("qis_token");
        if (FindPlayerByToken(token) is not { } player)
        {
            var category = body.QisToken == null ? "qis.preauthtoken.invalid" : "qis.token.invalid";
            throw new IdentityException(category, "The token is unknown.");
        }

        var handshake = _handshakes.Start($"{player}");
        return new
        {
            url = $"https://accounts.quenza.example/sign-in/{handshake.Page}",
            session_id = handshake.Id,
            auth_code = handshake.Code,
        };
    }

    private object CompleteWebSignIn(ServiceRequest request, IdentityBody body)
    {
        var identity = _credentials.VerifyOwner(GetLogin(body));
        if (_accounts.FindByIdentity(request["app"], identity).GameAccount is { } gameAccount)
        {
            return CreateInstallationResponse(gameAccount);
        }

        gameAccount = _accounts.CreateGameAccount(request["app"]);
        Attach(request, gameAccount, identity);
        return CreateInstallationResponse(gameAccount, isNew: true);
    }

    private object StartLinking(ServiceRequest request, IdentityBody body)
    {
        var handshake = _handshakes.Start(GetSignedInAccount(request).Owner);
        return new { linking_code = handshake.Code, session_id = handshake.Id };
    }

    private object CompleteLinking(ServiceRequest request, IdentityBody body)
    {
        var gameAccount = GetSignedInAccount(request);
        Attach(request, gameAccount, _handshakes.GetIdentity(GetLinkingHandshake(gameAccount, body)));
        return CreateAccountResponse(gameAccount);
    }

    private object? CancelLinking(ServiceRequest request, IdentityBody body)
    {
        _handshakes.Save(GetLinkingHandshake(GetSignedInAccount(request), body) with { IsCanceled = true });
        return null;
    }

    private Handshake GetLinkingHandshake(GameAccount gameAccount, IdentityBody body)
    {
        var handshake = _handshakes.Get(body.Login?.Id);
        if (handshake.Owner != gameAccount.Owner)
        {
            throw new IdentityException("qis.session.notValid", "The code belongs to another account.");
        }

        return handshake;
    }
}
