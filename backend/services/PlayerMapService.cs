namespace Backend;

/// <summary>Returns the publisher's IDs of the studio's players.</summary>
internal sealed class PlayerMapService : OpenGatewayService
{
    private const string PublisherNetwork = "18";

    public PlayerMapService(BackendState world)
        : base(world)
    {
        var players = new StudioPlayers(world);
        On("POST", "map", call =>
        {
            var request = call.Read<MapRequest>();
            return request.FromNetwork == StudioPlayers.Network
                ? Response.Json(request.Uids.Distinct().ToDictionary(
                    static id => id, id => new Dictionary<string, string> { [PublisherNetwork] = $"{players.Of(id)}" }))
                : throw ServiceException.Malformed($"The network {request.FromNetwork} is unknown.");
        });
    }

    private sealed record MapRequest(int FromNetwork, string[] Uids);
}
