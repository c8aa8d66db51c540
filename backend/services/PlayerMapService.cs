namespace Backend;

/// <summary>Returns the publisher's IDs of the studio's players.</summary>
internal sealed class PlayerMapService : OpenGatewayService
{
    private const string PublisherNetwork = "18";

    public PlayerMapService(BackendState state)
        : base(state)
    {
        var players = new StudioPlayers(state);
        AddOperation("POST", "map", call =>
        {
            var request = call.ReadBody<MapRequest>();
            return request.FromNetwork == StudioPlayers.NetworkId
                ? Response.Json(request.Uids.Distinct().ToDictionary(
                    static id => id, id => new Dictionary<string, string> { [PublisherNetwork] = $"{players.GetOrCreate(id)}" }))
                : throw ServiceException.Malformed($"The network {request.FromNetwork} is unknown.");
        });
    }

    private sealed record MapRequest(int FromNetwork, string[] Uids);
}
