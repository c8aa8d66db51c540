namespace Backend;

/// <summary>Tells under which ids the publisher knows the players of the studio.</summary>
internal sealed class PlayerMapService : OpenGatewayService
{
    private const string PublisherNetwork = "18";

    public PlayerMapService(World world)
        : base(world)
    {
        var players = new StudioPlayers(world);
        On("POST", "map", call =>
        {
            var wish = call.Read<Wish>();
            return wish.FromNetwork == StudioPlayers.Network
                ? Answer.Json(wish.Uids.Distinct().ToDictionary(
                    static id => id, id => new Dictionary<string, string> { [PublisherNetwork] = $"{players.Of(id)}" }))
                : throw Refusal.Malformed($"The network {wish.FromNetwork} is unknown.");
        });
    }

    private sealed record Wish(int FromNetwork, string[] Uids);
}
