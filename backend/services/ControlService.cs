using System.Text.Json;
using System.Text.Json.Nodes;

namespace Backend;

/// <summary>The levers of the world, for developers: faults, clock, memory, tokens. Where they are not open, nobody answers here.</summary>
internal sealed class ControlService : Service
{
    public ControlService(World world)
        : base(world)
    {
        if (!world.HasControls)
        {
            return;
        }

        On("GET", "faults", _ => Answer.Json(world.Faults.All));
        On("POST", "faults", call => Done(() => world.Faults.Add(call.Read<Fault>())));
        On("DELETE", "faults", _ => Done(world.Faults.Clear));

        On("GET", "clock", _ => Answer.Json(new { now = world.Now }));
        On("PUT", "clock", call => Done(() => world.Now = call.Read<Moment>().Now));

        // A new player unless one is named.
        On("POST", "tokens", call =>
        {
            var wish = call.Read<TokenWish>();
            var player = wish.Player ?? World.NewNumber();
            return Answer.Json(new { player, token = world.Sessions.Open(player, wish.Network, TimeSpan.FromSeconds(wish.Seconds)) });
        });

        // What is kept: of which player how much, and each record by its kind and id.
        On("GET", "players", _ => Answer.Json(world.Database.Count("owner")));
        On("POST", "players/{player}/expire", call => Done(() => world.Sessions.Expire(call["player"])));
        On("DELETE", "players/{player}", call => Done(() => world.Forget(call["player"])));
        On("DELETE", "players", _ => Done(world.ForgetEverything));
        On("GET", "records", _ => Answer.Json(world.Database.Count("kind")));
        On("GET", "records/{kind}", call => Answer.Json(world.Database.Query(
            "select id, owner, value from records where kind = ?1 order by number",
            static row => new { id = row.GetString(0), owner = row.GetString(1), value = JsonNode.Parse(row.GetString(2)) },
            call["kind"])));
        On("PUT", "records/{kind}/{id}", call => Done(() => world.Records<JsonNode>(call["kind"]).Set(call["id"], call.Read<JsonNode>(), call.Query("owner") ?? "")));
        On("DELETE", "records/{kind}/{id}", call => Answer.Json(world.Records<JsonNode>(call["kind"]).Remove(call["id"])));
    }

    protected override JsonSerializerOptions Form => JsonForms.CamelCase;

    public override Answer Refuse(Refusal refusal) => Answer.Text(refusal.Message, refusal.Status);

    public override string? OwnerOf(Request request) => null;

    private static Answer Done(Action work)
    {
        work();
        return Answer.Json(true);
    }

    private sealed record Moment(DateTimeOffset Now);

    private sealed record TokenWish(long? Player = null, int Network = 47, double Seconds = 86_400);
}
