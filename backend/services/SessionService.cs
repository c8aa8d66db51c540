namespace Backend;

/// <summary>Describes the session of a token: its player, its network and the time when it expires.</summary>
internal sealed class SessionService : GatewayService
{
    public SessionService(BackendState state)
        : base(state) => AddOperation("GET", "", DescribeSession);

    private Response DescribeSession(ServiceRequest request)
    {
        var session = GetSession(request.HttpRequest);
        return Response.Json(new
        {
            playerId = session.Player,
            networkId = session.Network,
            expiration = session.Expires.ToUnixTimeSeconds(),
        });
    }
}
