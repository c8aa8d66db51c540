namespace Backend;

/// <summary>Returns the publisher's IDs of the studio's players.</summary>
internal sealed class PlayerMapService : OpenGatewayService
{
    private const string PublisherNetwork = "18";

    public PlayerMapService(BackendState state)
        : base(state)
    {
        var players = new StudioPlayers(state);
        AddOperation("POST", "map", request =>
        {
            var body = request.ReadBody<MapRequest>();
            return body.FromNetwork == StudioPlayers.NetworkId
                ? Response.Json(body.Uids.Distinct().ToDictionary(
                    static id => id, id => new Dictionary<string, string> { [PublisherNetwork] = $"{players.GetOrCreate(id)}" }))
                : throw ServiceException.Malformed($"The network {body.FromNetwork} is unknown.");
        });
    }

    private sealed record MapRequest(int FromNetwork, string[] Uids);
}
