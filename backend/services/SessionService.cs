namespace Backend;

/// <summary>A service that returns the player, the network and the end of the session to which the request's token belongs.</summary>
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
