namespace Backend;

/// <summary>Returns the session that belongs to a token.</summary>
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
