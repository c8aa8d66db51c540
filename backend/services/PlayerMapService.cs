/*
 * Registers one operation, which takes a list of studio player IDs and returns the publisher's ID
 * for each, creating the ones that do not exist yet.
 */
namespace Backend;

/// <summary>Maps the studio's player IDs to the publisher's.</summary>
internal sealed class PlayerMapService : PublicGatewayService
{
    private const string PublisherNetwork = "18";

    public PlayerMapService(BackendState state)
        : base(state)
    {
        var players = new StudioPlayers(state);
        AddOperation("POST", "map", request =>
        {
            var body = request.ReadBody<MapRequest>();
            // Checked first, so that a request for another network creates no players.
            if (body.FromNetwork != StudioPlayers.NetworkId)
            {
                throw ServiceException.Malformed($"The network {body.FromNetwork} is unknown.");
            }

            // ToDictionary throws on duplicate keys, hence Distinct: "a", "b", "a" gives two
            // entries.
            return Response.Json(body.Uids.Distinct().ToDictionary(
                static userId => userId,
                userId => new Dictionary<string, string> { [PublisherNetwork] = $"{players.GetOrCreate(userId)}" }));
        });
    }

    private sealed record MapRequest(int FromNetwork, string[] Uids);
}
