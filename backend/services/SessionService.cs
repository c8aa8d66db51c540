namespace Backend;

/// <summary>Returns the session that belongs to a token.</summary>
internal sealed class SessionService : GatewayService
{
    public SessionService(World world)
        : base(world) => On("GET", "", Read);

    private Answer Read(Call call)
    {
        var session = SessionOf(call.Request);
        return Answer.Json(new { playerId = session.Player, networkId = session.Network, expiration = session.Expires.ToUnixTimeSeconds() });
    }
}
