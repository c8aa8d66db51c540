namespace Backend;

/// <summary>Returns the details of a token's session: the player, the network and the expiry time.</summary>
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
