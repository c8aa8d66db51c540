namespace Backend;

/// <summary>Stores which external logins belong to a player of the studio.</summary>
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

    private Response ListLogins(ServiceRequest call)
    {
        var request = ReadRequest(call);
        return CreateResponse(request, _links.FindByOwner(request.UserId).Select(static link => new { type = link.Type, id = link.Id }));
    }

    private Response SaveLogin(ServiceRequest call)
    {
        var request = ReadRequest(call);
        if (string.IsNullOrEmpty(request.AuthType) || string.IsNullOrEmpty(request.AuthId))
        {
            throw ServiceException.Malformed("The type or the ID of the login is missing.");
        }

        _links.Set($"{request.UserId}/{request.AuthType}", new Link(request.AuthType, request.AuthId), request.UserId);
        return CreateResponse(request);
    }

    private LoginRequest ReadRequest(ServiceRequest call)
    {
        var request = call.ReadBody<LoginRequest>();
        CheckSignature(
            request.Header,
            State.Secret("logins-secret"),
            $"{request.RequestTimestamp}",
            request.AppId,
            request.AppVersion,
            request.UserId,
            request.Platform,
            request.SdkVersion);
        return request;
    }

    /// <summary>Creates a response that is signed with the timestamp of its request.</summary>
    private Response CreateResponse(LoginRequest request, object? authentications = null) => Response.Json(new
    {
        status = "ok",
        responseTimestamp = Timestamp,
        header = Sign(State.Secret("logins-secret"), $"{request.RequestTimestamp}"),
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
