/*
 * Runs two flows that depend on a stored PendingSignIn. Web sign-in starts from a token that names
 * the player, and completes by verifying a login, then finding or creating the game account.
 * Linking starts from the signed-in account, which later attaches the login stored in the pending
 * sign-in, or cancels it. Linking must be started first, because the later calls look it up by
 * session ID.
 */
namespace Backend;

/// <content>Signs players in on a web page, or with a code that they enter on another device.</content>
internal sealed partial class IdentityService
{
    private object StartWebSignIn(ServiceRequest request, IdentityBody body)
    {
        var token = body.QisToken ?? body.PreAuthToken ?? throw IdentityException.MissingValue("qis_token");
        if (FindPlayerByToken(token) is not { } player)
        {
            // The qis_token wins if both tokens are sent, so the category names the one that was
            // looked up.
            var category = body.QisToken == null ? "qis.preauthtoken.invalid" : "qis.token.invalid";
            throw new IdentityException(category, "The token is unknown.");
        }

        var signIn = _pendingSignIns.Start($"{player}");
        return new
        {
            url = $"https://accounts.quenza.example/sign-in/{signIn.Page}",
            session_id = signIn.Id,
            auth_code = signIn.Code,
        };
    }

    private object CompleteWebSignIn(ServiceRequest request, IdentityBody body)
    {
        // Verification comes before any account is created, because changes are kept even if the
        // operation fails.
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
        var signIn = _pendingSignIns.Start(GetSignedInAccount(request).Owner);
        return new { linking_code = signIn.Code, session_id = signIn.Id };
    }

    private object CompleteLinking(ServiceRequest request, IdentityBody body)
    {
        var gameAccount = GetSignedInAccount(request);
        // GetIdentity runs before Attach, so a canceled, unfinished or expired sign-in throws
        // before anything is attached. A stored Proof still counts after the deadline.
        Attach(request, gameAccount, _pendingSignIns.GetIdentity(GetLinkingSignIn(gameAccount, body)));
        return CreateAccountResponse(gameAccount);
    }

    private object? CancelLinking(ServiceRequest request, IdentityBody body)
    {
        // Overwrites the record under the same ID. GetIdentity checks IsCanceled first, so
        // completing fails afterwards even if the player has already signed in.
        _pendingSignIns.Save(GetLinkingSignIn(GetSignedInAccount(request), body) with { IsCanceled = true });
        return null;
    }

    private PendingSignIn GetLinkingSignIn(GameAccount gameAccount, IdentityBody body)
    {
        // The session ID arrives as the login's ID. A missing login gives null, which Get rejects
        // with the same category as a foreign session.
        var signIn = _pendingSignIns.Get(body.Login?.Id);
        if (signIn.Owner != gameAccount.Owner)
        {
            throw new IdentityException("qis.session.notValid", "The code belongs to another account.");
        }

        return signIn;
    }
}
