using System.Text.Json;
using System.Text.Json.Nodes;

namespace Backend;

/// <summary>
/// Lets developers control the world: its faults, clock, database and tokens. Without developer access, the service has no operations.
/// </summary>
internal sealed class ControlService : Service
{
    public ControlService(BackendState world)
        : base(world)
    {
        if (!world.HasControls)
        {
            return;
        }

        On("GET", "faults", _ => Response.Json(world.Faults.All));
        On("POST", "faults", call => Run(() => world.Faults.Add(call.Read<Fault>())));
        On("DELETE", "faults", _ => Run(world.Faults.Clear));

        On("GET", "clock", _ => Response.Json(new { now = world.Now }));
        On("PUT", "clock", call => Run(() => world.Now = call.Read<ClockRequest>().Now));

        // Creates a new player if the request does not name one.
        On("POST", "tokens", call =>
        {
            var request = call.Read<TokenRequest>();
            var player = request.Player ?? BackendState.NewNumber();
            return Response.Json(new { player, token = world.Sessions.Open(player, request.Network, TimeSpan.FromSeconds(request.Seconds)) });
        });

        // The stored data: the number of records of each player, and all records by kind and ID.
        On("GET", "players", _ => Response.Json(world.Database.Count("owner")));
        On("POST", "players/{player}/expire", call => Run(() => world.Sessions.Expire(call["player"])));
        On("DELETE", "players/{player}", call => Run(() => world.Forget(call["player"])));
        On("DELETE", "players", _ => Run(world.ForgetEverything));
        On("GET", "records", _ => Response.Json(world.Database.Count("kind")));
        On("GET", "records/{kind}", call => Response.Json(world.Database.Query(
            "select id, owner, value from records where kind = ?1 order by number",
            static row => new { id = row.GetString(0), owner = row.GetString(1), value = JsonNode.Parse(row.GetString(2)) },
            call["kind"])));
        On("PUT", "records/{kind}/{id}", call => Run(() =>
        {
            var records = world.Records<JsonNode>(call["kind"]);
            records.Set(call["id"], call.Read<JsonNode>(), call.Query("owner") ?? "");
        }));
        On("DELETE", "records/{kind}/{id}", call => Response.Json(world.Records<JsonNode>(call["kind"]).Remove(call["id"])));
    }

    protected override JsonSerializerOptions Form => JsonForms.CamelCase;

    public override Response Refuse(ServiceException refusal) => Response.Text(refusal.Message, refusal.Status);

    public override string? OwnerOf(Request request) => null;

    private static Response Run(Action action)
    {
        action();
        return Response.Json(true);
    }

    private sealed record ClockRequest(DateTimeOffset Now);

    private sealed record TokenRequest(long? Player = null, int Network = 47, double Seconds = 86_400);
}
