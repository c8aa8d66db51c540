/*
 * Lists and saves the logins that players have linked to their game. Both operations first pass
 * through ReadSignedBody, which reads the request and checks its signature, so no record is
 * touched before that check. Links are stored one per player and login type, with the player as
 * owner, and listed by that owner.
 */
namespace Backend;

/// <summary>Stores the accounts on other services, such as social networks, that the studio's players have linked to their game.</summary>
internal sealed class LoginLinksService : StudioService
{
    private readonly Records<Link> _links;

    public LoginLinksService(BackendState state)
        : base(state)
    {
        _links = state.Records<Link>("login links");
        AddOperation("POST", "get-user-authentications", ListLogins);
        AddOperation("POST", "save-user-authentication", SaveLogin);
    }

    private Response ListLogins(ServiceRequest request)
    {
        var body = ReadSignedBody(request);
        return CreateResponse(body, _links.FindByOwner(body.UserId).Select(static link => new { type = link.Type, id = link.Id }));
    }

    private Response SaveLogin(ServiceRequest request)
    {
        var body = ReadSignedBody(request);
        // The type and the ID are optional in the request because listing does not need them, so
        // saving has to check them itself.
        if (string.IsNullOrEmpty(body.AuthType) || string.IsNullOrEmpty(body.AuthId))
        {
            throw ServiceException.Malformed("The type or the ID of the login is missing.");
        }

        // The ID combines player and type, so "42/mail" is the one record for that player's "mail"
        // login. The owner must be set as well, because ListLogins searches by owner.
        _links.Set($"{body.UserId}/{body.AuthType}", new Link(body.AuthType, body.AuthId), body.UserId);
        return CreateResponse(body);
    }

    private LoginRequest ReadSignedBody(ServiceRequest request)
    {
        var body = request.ReadBody<LoginRequest>();
        // The client signs these values in this order, so a change here would reject its requests.
        CheckSignature(
            body.Header,
            State.GetSecret("logins-secret"),
            $"{body.RequestTimestamp}",
            body.AppId,
            body.AppVersion,
            body.UserId,
            body.Platform,
            body.SdkVersion);
        return body;
    }

    /// <summary>Creates a successful response. Its signature covers the timestamp of the request.</summary>
    private Response CreateResponse(LoginRequest body, object? authentications = null) => Response.Json(new
    {
        status = "ok",
        responseTimestamp = Timestamp,
        header = Sign(State.GetSecret("logins-secret"), $"{body.RequestTimestamp}"),
        authentications,
    });

    private sealed record LoginRequest(
        long RequestTimestamp,
        string AppId,
        string AppVersion,
        string UserId,
        string Platform,
        string SdkVersion,
        string? Header = null,
        string? AuthType = null,
        string? AuthId = null);

    private sealed record Link(string Type, string Id);
}
